export const WatchlistFullScreenViewSelectorsIDs = {
  CONTAINER: 'watchlist-fullscreen-container',
  HEADER: 'watchlist-fullscreen-header',
  BACK_BUTTON: 'watchlist-fullscreen-back-button',
  SEARCH_BUTTON: 'watchlist-fullscreen-search-button',
  EDIT_BUTTON: 'watchlist-fullscreen-edit-button',
  DONE_BUTTON: 'watchlist-fullscreen-done-button',
  TITLE: 'watchlist-fullscreen-title',
  TOKENS_TAB: 'watchlist-fullscreen-tokens-tab',
  TOKEN_LIST: 'watchlist-fullscreen-token-list',
  EDITABLE_ROW: 'watchlist-fullscreen-editable-row',
  DRAG_HANDLE: 'watchlist-fullscreen-drag-handle',
  UNWATCH_STAR: 'watchlist-fullscreen-unwatch-star',
} as const;

export const WatchlistEmptyCTATestIds = {
  CONTAINER: 'watchlist-empty-cta-container',
  GRID: 'watchlist-empty-cta-grid',
  SKELETON: 'watchlist-empty-cta-skeleton',
  ADD_BUTTON: 'watchlist-empty-cta-add-button',
} as const;

export const WatchlistDefaultTokenCardTestIds = {
  CARD: 'watchlist-default-token-card',
  CHECKBOX: 'watchlist-default-token-card-checkbox',
  SYMBOL: 'watchlist-default-token-card-symbol',
  PRICE_CHANGE: 'watchlist-default-token-card-price-change',
} as const;
export const getWatchlistDefaultTokenCardTestId = (id: string) => `${WatchlistDefaultTokenCardTestIds.CARD}-${id}`;

export const WatchlistStarButtonTestIds = { BUTTON: 'watchlist-star-button' } as const;
export const WatchlistSearchRowItemTestIds = { ROW: 'watchlist-search-row' } as const;

export const WatchlistSearchContentTestIds = {
  CONTAINER: 'watchlist-search-content',
  SEARCH_BAR_CONTAINER: 'watchlist-search-bar-container',
  LIST: 'watchlist-search-list',
  SKELETON_OVERLAY: 'watchlist-search-skeleton-overlay',
  EMPTY_STATE: 'watchlist-search-empty-state',
} as const;

export const getTrendingTokenRowItemTestId = (id: string) => `trending-token-row-item-${id}`;
