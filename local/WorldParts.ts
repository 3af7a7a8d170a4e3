import type { BackendHost } from './BackendHost';
import type { Clock } from './Clock';
import type { Chains } from './chain/Chains';
import type { Recorder } from './recorder';

/** What one running world is made of. */
export type WorldParts = {
  url: string;
  appUrl?: string;
  clock: Clock;
  chains: Chains;
  backends: BackendHost;
  recorder: Recorder;
};
