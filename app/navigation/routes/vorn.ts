import type { AreaRoutes } from './AreaRoutes';

const names = {
  ECOSYSTEM: 'Ecosystem',
  VORN_ANNOUNCEMENTS: 'VornAnnouncements',
  VORN_SWAP: 'VornSwap',
  VORN_WALLET_REGISTRATION: 'VornWalletRegistration',
  SHEET: { VORN_ANNOUNCEMENTS: 'SheetVornAnnouncements' },
} as const;

type Params = {
  [names.VORN_SWAP]: { direction?: 'exchange' | 'redemption' } | undefined;
};

export const vornRouteNames: AreaRoutes<typeof names, Params> = { names };
