import { createAnalytics } from './analytics';
import type { Backend, Surroundings } from './backend';
import { createChainList } from './chain-list';
import { createFlags } from './flags';
import { createGas } from './gas';
import { createGeolocation } from './geolocation';
import { createSecurityAlerts } from './security-alerts';
import { createSimulation } from './simulation';
import { createVorn } from './vorn';

/** Every stand-in back end, under the first step of its path. */
export const backends: Record<string, (surroundings: Surroundings) => Backend> = {
  analytics: createAnalytics,
  'chain-list': createChainList,
  flags: createFlags,
  gas: createGas,
  geolocation: createGeolocation,
  'security-alerts': createSecurityAlerts,
  simulation: createSimulation,
  vorn: createVorn,
};
