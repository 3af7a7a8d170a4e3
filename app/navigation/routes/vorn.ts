import type { AreaRoutes } from './AreaRoutes';

const names = {
  ECOSYSTEM: 'Ecosystem',
  VORN_SWAP: 'VornSwap',
  VORN_WALLET_REGISTRATION: 'VornWalletRegistration',
} as const;

type Params = {
  [names.VORN_SWAP]: { direction: 'exchange' | 'redemption' };
};

export const vornRouteNames: AreaRoutes<typeof names, Params> = { names };
