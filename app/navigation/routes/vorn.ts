import type { AreaRoutes } from './AreaRoutes';

const names = {
  ECOSYSTEM: 'Ecosystem',
  VORN_ANNOUNCEMENTS: 'VornAnnouncements',
  VORN_EARNINGS_DETAIL: 'VornEarningsDetail',
  VORN_PROMOTION: 'VornPromotion',
  VORN_SWAP: 'VornSwap',
  VORN_WALLET_REGISTRATION: 'VornWalletRegistration',
  YIELD: 'Yield',
  SHEET: { VORN_ANNOUNCEMENTS: 'SheetVornAnnouncements' },
} as const;

type Params = {
  /** `category` is a kind of earnings, "daily_pool" or "points". */
  [names.VORN_EARNINGS_DETAIL]: { category: string };
  [names.VORN_SWAP]: { direction?: 'exchange' | 'redemption' } | undefined;
};

export const vornRouteNames: AreaRoutes<typeof names, Params> = { names };
