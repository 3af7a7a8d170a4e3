/**
 * Identifiers by which tests find the elements of the yield view, the promotion view and the
 * earnings detail screen. Fixed elements have a plain string, while repeated ones build theirs
 * from a symbol, key or level, so that component and test arrive at the same id.
 */
export const YieldViewTestIds = {
  CONTAINER: 'yield-view',
  TOTAL_EARNINGS: 'yield-total-earnings',
  DATA_UNAVAILABLE: 'yield-data-unavailable',
  // Lowercased, so 'VORN' and 'vorn' both give 'yield-balance-vorn'. CATEGORY below keeps the case
  // of its key.
  BALANCE: (symbol: string) => `yield-balance-${symbol.toLowerCase()}`,
  CATEGORY: (key: string) => `yield-category-${key}`,
  CURRENT_CATEGORY: 'yield-current-category',
  EMPTY_STATE: 'yield-empty-state',
  INVITER_WALLET: 'yield-inviter-wallet',
  COPY_INVITER_WALLET: 'yield-copy-inviter-wallet',
  DOWNLOAD_LINK: 'yield-download-link',
  PROMOTION_RULES: 'yield-promotion-rules',
  PROMOTION_TOGGLE: 'yield-promotion-toggle',
  PROMOTION_COMPACT: 'yield-promotion-compact',
  PROMOTION_LEVELS_LINK: 'yield-promotion-levels-link',
  PROMOTION_SUMMARY: 'yield-promotion-summary',
  PROMOTION_COMMUNITY: 'yield-promotion-community-volume',
  PROMOTION_DIRECT_VOLUME: 'yield-promotion-direct-volume',
  // A level 'V1' gives 'yield-promotion-v1'; its team and purchase parts add '-team' and
  // '-purchase'.
  PROMOTION_LEVEL: (level: string) => `yield-promotion-${level.toLowerCase()}`,
  PROMOTION_TEAM: (level: string) => `yield-promotion-${level.toLowerCase()}-team`,
  PROMOTION_PURCHASE: (level: string) => `yield-promotion-${level.toLowerCase()}-purchase`,
} as const;

export const VornPromotionViewTestIds = {
  CONTAINER: 'vorn-promotion-view',
  HEADER: 'vorn-promotion-view-header',
  BACK_BUTTON: 'vorn-promotion-view-back-button',
  RULES: 'vorn-promotion-view-rules',
} as const;

export const VornEarningsDetailTestIds = {
  SCREEN: 'vorn-earnings-detail',
  TOTAL: 'vorn-earnings-detail-total',
  ENTRY: 'vorn-ledger-entry-',
  MORE: 'vorn-ledger-more',
} as const;
