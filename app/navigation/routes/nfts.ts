import type { Nft } from '@nembra/nft-controller';
import type { AreaRoutes } from './AreaRoutes';

const names = {
  ADD_CUSTOM_COLLECTIBLE: 'AddCustomCollectible',
  NFT_DETAILS: 'NftDetails',
  NFT_DETAILS_FULL_IMAGE: 'NftDetailsFullImage',
  SHEET: {
    NFT_AUTO_DETECTION: 'SheetNftAutoDetection',
    SHOW_NFT_DISPLAY_MEDIA: 'SheetShowNftDisplayMedia',
    SHOW_TOKEN_ID: 'SheetShowTokenId',
  },
  WALLET: {
    NFTS_FULL_VIEW: 'WalletNftsFullView',
  },
} as const;

type Params = {
  NftDetails: { collectible: Nft };
  NftDetailsFullImage: { collectible: Nft };
  SheetShowTokenId: { tokenId: string };
};

export const nftsRouteNames: AreaRoutes<typeof names, Params> = { names };
