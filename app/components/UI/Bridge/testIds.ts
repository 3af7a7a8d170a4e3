export const BridgeViewSelectorsIDs = {
  CONTAINER: 'bridge-view',
  SOURCE_CARD: 'bridge-source-card',
  DEST_CARD: 'bridge-dest-card',
  SOURCE_TOKEN: 'bridge-source-token',
  DEST_TOKEN: 'bridge-dest-token',
  SOURCE_AMOUNT: 'bridge-source-amount',
  DEST_AMOUNT: 'bridge-dest-amount',
  FIAT_TOGGLE: 'bridge-fiat-toggle',
  FLIP_BUTTON: 'bridge-flip-button',
  SELL_SEVERAL: 'bridge-sell-several',
  QUOTE_DETAILS: 'bridge-quote-details',
  QUOTE_DETAILS_SKELETON: 'bridge-quote-details-skeleton',
  RATE: 'bridge-quote-rate',
  TOTAL_FEES: 'bridge-view-total-fees',
  SLIPPAGE_BUTTON: 'bridge-slippage-button',
  MINIMUM_RECEIVED: 'bridge-minimum-received',
  RECIPIENT: 'bridge-recipient',
  CONFIRM_BUTTON: 'bridge-confirm-button',
  NO_QUOTES_BANNER: 'bridge-no-quotes-banner',
  MISSING_PRICE_BANNER: 'bridge-missing-price-banner',
} as const;

export const SwapsBannersSelectorsIDs = {
  CONTAINER: 'swaps-banners',
  QUOTE_ERROR: BridgeViewSelectorsIDs.NO_QUOTES_BANNER,
  MISSING_QUOTE_PRICE: BridgeViewSelectorsIDs.MISSING_PRICE_BANNER,
  MISSING_QUOTE_AND_ASSETS_PRICE: 'swaps-banners-missing-quote-and-assets-price',
  TOKEN_WARNING: 'swaps-banners-token-warning',
  INSUFFICIENT_NATIVE_RESERVE: 'swaps-banners-insufficient-native-reserve',
  HARDWARE_WALLET_UNSUPPORTED: 'swaps-banners-hardware-wallet-unsupported',
  HARDWARE_WALLET_ORDER_TYPE_UNSUPPORTED: 'swaps-banners-hardware-wallet-order-type-unsupported',
  BLOCKAID_ERROR: 'swaps-banners-blockaid-error',
} as const;

export const HighRateAlertModalSelectorsIDs = {
  SHEET: 'high-rate-alert-modal-sheet',
  CLOSE_BUTTON: 'high-rate-alert-modal-close-button',
  SWAP_INSTEAD_BUTTON: 'high-rate-alert-modal-swap-instead-button',
} as const;

export const BridgeWarningSheetSelectorsIDs = {
  TOKEN_WARNING: 'bridge-token-warning-sheet',
  MISSING_PRICE: 'bridge-missing-price-sheet',
  PRICE_IMPACT: 'bridge-price-impact-sheet',
  CONTINUE_BUTTON: 'bridge-warning-continue',
  CANCEL_BUTTON: 'bridge-warning-cancel',
} as const;

export const PostTradeBottomSheetTestIds = {
  CLOSE_BUTTON: 'post-trade-bottom-sheet-close-button',
  VIEW_ACTIVITY_BUTTON: 'post-trade-bottom-sheet-view-activity-button',
  TRY_AGAIN_BUTTON: 'post-trade-bottom-sheet-try-again-button',
  SUGGESTIONS_SECTION: 'post-trade-bottom-sheet-suggestions-section',
  SUGGESTIONS_LIST: 'post-trade-bottom-sheet-suggestions-list',
  SUGGESTION_PILL: 'post-trade-bottom-sheet-suggestion-pill',
} as const;

export const getPostTradeSuggestionPillTestId = (key: string): string =>
  `${PostTradeBottomSheetTestIds.SUGGESTION_PILL}-${key}`;

export const BridgeTokenSelectorSelectorsIDs = {
  CONTAINER: 'bridge-token-selector',
  SEARCH_INPUT: 'bridge-token-selector-search',
  EMPTY_STATE: 'bridge-token-selector-empty-state',
  ALL_NETWORKS: 'bridge-network-pill-all',
  MORE_NETWORKS: 'bridge-network-pill-more',
  networkPill: (chainId: string) => `bridge-network-pill-${chainId}`,
  network: (chainId: string) => `bridge-network-${chainId}`,
  token: (symbol: string, chainId: string) => `bridge-token-${symbol}-${chainId}`,
  info: (symbol: string, chainId: string) => `bridge-token-info-${symbol}-${chainId}`,
} as const;

export const BridgeTabsSelectorsIDs = { TABS: 'bridge-tabs' } as const;

export const BlockExplorersModalSelectorsIDs = { SHEET: 'block-explorers-modal-sheet' } as const;
