import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { AddCustomCollectible } from './add/AddCustomCollectible';
import { ShowIpfsSheet, ShowNftDisplayMediaSheet } from './details/MediaSheets';
import { NftDetails } from './details/NftDetails';
import { NftDetailsFullImage } from './details/NftDetailsFullImage';
import { ShowTokenIdSheet } from './details/ShowTokenIdSheet';
import { NftAutoDetectionModal } from './detection/NftAutoDetectionModal';
import { NftFullView } from './NftFullView';

export const NFT_SCREENS: ScreenTable = {
  [RouteNames.WALLET.NFTS_FULL_VIEW]: { getComponent: () => NftFullView },
  [RouteNames.NFT_DETAILS]: { getComponent: () => NftDetails },
  [RouteNames.NFT_DETAILS_FULL_IMAGE]: { getComponent: () => NftDetailsFullImage },
  [RouteNames.ADD_CUSTOM_COLLECTIBLE]: { getComponent: () => AddCustomCollectible },
};

/** Sheets that can open above any screen. */
export const NFT_SHEETS: ScreenTable = {
  [RouteNames.SHEET.NFT_AUTO_DETECTION]: { getComponent: () => NftAutoDetectionModal },
  [RouteNames.SHEET.SHOW_IPFS]: { getComponent: () => ShowIpfsSheet },
  [RouteNames.SHEET.SHOW_NFT_DISPLAY_MEDIA]: { getComponent: () => ShowNftDisplayMediaSheet },
  [RouteNames.SHEET.SHOW_TOKEN_ID]: { getComponent: () => ShowTokenIdSheet },
};
