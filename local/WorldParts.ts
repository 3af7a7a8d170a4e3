import type { BackendHost } from './BackendHost';
import type { Clock } from './Clock';
import type { Chains } from './chain/Chains';
import type { Recorder } from './recorder';

/** The parts of a running set of local back ends. */
export type WorldParts = {
  url: string;
  appUrl?: string;
  clock: Clock;
  chains: Chains;
  backends: BackendHost;
  recorder: Recorder;
};
