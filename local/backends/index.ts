import { createAnalytics } from './analytics';
import type { Backend, Surroundings } from './backend';
import { createChainList } from './chain-list';
import { createFlags } from './flags';
import { createGeolocation } from './geolocation';

/** Every stand-in back end, under the first step of its path. */
export const backends: Record<string, (surroundings: Surroundings) => Backend> = {
  analytics: createAnalytics,
  'chain-list': createChainList,
  flags: createFlags,
  geolocation: createGeolocation,
};
