export const homepageSectionTitleTestId = (name: string) => `homepage-section-title-${name}`;

export const HomepageActionButtonsGridTestIds = {
  CONTAINER: 'homepage-action-buttons-grid',
  BUY_BUTTON: 'homepage-action-buttons-grid-buy',
  SELL_BUTTON: 'homepage-action-buttons-grid-sell',
  SEND_BUTTON: 'homepage-action-buttons-grid-send',
  RECEIVE_BUTTON: 'homepage-action-buttons-grid-receive',
  SWAP_BUTTON: 'homepage-action-buttons-grid-swap',
  PERPS_BUTTON: 'homepage-action-buttons-grid-perps',
  PREDICT_BUTTON: 'homepage-action-buttons-grid-predict',
  TRADERS_BUTTON: 'homepage-action-buttons-grid-traders',
  BATCH_SWAP_BUTTON: 'homepage-action-buttons-grid-batch-swap',
} as const;

const ofSlice = (element: string) => (slice: string) => `homepage-balance-breakdown-${element}-${slice}`;

export const HomepageBalanceBreakdownTestIds = {
  CONTAINER: 'homepage-balance-breakdown',
  HERO: 'homepage-balance-breakdown-hero',
  HERO_CONTENT: 'homepage-balance-breakdown-hero-content',
  HERO_DELTA_AMOUNT: 'homepage-balance-breakdown-hero-delta-amount',
  HERO_DELTA_PERCENT: 'homepage-balance-breakdown-hero-delta-percent',
  HERO_PERIOD: 'homepage-balance-breakdown-hero-period',
  HERO_CAVEAT: 'homepage-balance-breakdown-hero-caveat',
  HERO_SCOPE: 'homepage-balance-breakdown-hero-scope',
  HERO_SKELETON: 'homepage-balance-breakdown-hero-skeleton',
  ROWS: 'homepage-balance-breakdown-rows',
  ROW: ofSlice('row'),
  ICON: ofSlice('icon'),
  DOT: ofSlice('dot'),
  PERCENTAGE: ofSlice('percentage'),
  VALUE: ofSlice('value'),
  ARROW: ofSlice('arrow'),
  SKELETON: ofSlice('skeleton'),
  APY: 'homepage-balance-breakdown-money-apy',
  APY_SKELETON: 'homepage-balance-breakdown-money-apy-skeleton',
  ALLOCATION_TITLE: 'homepage-balance-breakdown-allocation-title',
  ALLOCATION_BAR: 'homepage-balance-breakdown-allocation-bar',
  ALLOCATION_SEGMENT: ofSlice('allocation-segment'),
  ALLOCATION_PRIVATE: 'homepage-balance-breakdown-allocation-private',
} as const;

export const BALANCE_BREAKDOWN_SECTION_TEST_ID = 'homepage-balance-breakdown-section';
export const BALANCE_EMPTY_STATE_TEST_ID = 'balance-empty-state';

export const HomepageMoreSelectorsIDs = {
  HOMEPAGE_MORE_SECTION: 'homepage-more-section',
  ALL_ACTIONS_BUTTON: 'homepage-more-all-actions-button',
  HOMEPAGE_MORE_CONTACT_SUPPORT_BUTTON: 'homepage-more-contact-support-button',
  IMPORT_TOKEN_BUTTON: 'import-token-button',
  IMPORT_NFT_BUTTON: 'import-collectible-button',
} as const;
