import { WalletViewSelectorsIDs } from '~/components/UI/Tokens/testIds';

export const RefreshTestId = 'refreshControl';
export const SpinnerTestId = 'collectible-contracts-spinner';

export const NftDetectionModalSelectorsIDs = {
  CANCEL_BUTTON: 'cancel',
  ALLOW_BUTTON: 'allow',
  CONTAINER: 'nft-detection-modal',
} as const;

export const NftTestIds = {
  FULL_VIEW: 'nfts-full-view',
  GRID_ITEM: (tokenId: string) => `nft-grid-item-${tokenId}`,
  EMPTY_STATE: 'collectibles-empty-state',
  /** Used in the empty state and above the grid. */
  IMPORT_BUTTON: WalletViewSelectorsIDs.IMPORT_NFT_BUTTON,
  NETWORK_FILTER: 'nfts-network-filter',
  BANNER: 'collectible-detection-banner',
  BANNER_BUTTON: 'collectible-detection-banner-button',
  DETAILS: 'nft-details',
  FULL_IMAGE: 'nft-details-full-image',
  FAVORITE_BUTTON: 'nft-favorite',
  OPTIONS_BUTTON: 'nft-options',
  MARKET_OPTION: 'nft-options-market',
  REMOVE_OPTION: 'nft-options-remove',
  SEND_BUTTON: 'nft-send',
  TOKEN_ID: 'nft-token-id',
  FULL_TOKEN_ID: 'nft-full-token-id',
  MEDIA_CONFIRM: 'nft-media-confirm',
  ADD_ADDRESS: 'add-collectible-address',
  ADD_ADDRESS_ERROR: 'add-collectible-address-error',
  ADD_TOKEN_ID: 'add-collectible-token-id',
  ADD_TOKEN_ID_ERROR: 'add-collectible-token-id-error',
  ADD_NETWORK: 'add-collectible-network',
  ADD_FAILURE: 'add-collectible-failure',
  ADD_BUTTON: 'add-collectible-button',
} as const;
