import { createAccounts } from './accounts';
import { createAnalytics } from './analytics';
import type { Backend, Surroundings } from './backend';
import { createChainList } from './chain-list';
import { createFlags } from './flags';
import { createGas } from './gas';
import { createGeolocation } from './geolocation';
import { createIcons } from './icons';
import { createPrices } from './prices';
import { createSecurityAlerts } from './security-alerts';
import { createSimulation } from './simulation';
import { createTokens } from './tokens';
import { createVorn } from './vorn';

/** Every stand-in back end, under the first step of its path. */
export const backends: Record<string, (surroundings: Surroundings) => Backend> = {
  accounts: createAccounts,
  analytics: createAnalytics,
  'chain-list': createChainList,
  flags: createFlags,
  gas: createGas,
  geolocation: createGeolocation,
  icons: createIcons,
  prices: createPrices,
  'security-alerts': createSecurityAlerts,
  simulation: createSimulation,
  vorn: createVorn,
  tokens: createTokens,
};
