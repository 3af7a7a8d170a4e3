import type { AreaRoutes } from './AreaRoutes';

const names = {
  SHEET: {
    SHOW_NFT_DISPLAY_MEDIA: 'SheetShowNftDisplayMedia',
  },
  WALLET: {
    NFTS_FULL_VIEW: 'WalletNftsFullView',
  },
} as const;

export const nftsRouteNames: AreaRoutes<typeof names> = { names };
