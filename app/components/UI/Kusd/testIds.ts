export const EARN_TEST_IDS = {
  KUSD: {
    ASSET_LIST_CONVERSION_CTA: 'kusd-conversion-asset-list-conversion-cta',
    ASSET_OVERVIEW_CONVERSION_CTA: 'kusd-conversion-asset-overview-cta',
    ASSET_OVERVIEW_CONVERSION_CTA_CLOSE_BUTTON: 'kusd-conversion-asset-overview-cta-close-button',
    CONVERSION_EDUCATION_VIEW: {
      CONTAINER: 'kusd-conversion-education-view-container',
      BACKGROUND_IMAGE: 'kusd-conversion-education-view-background-image',
      PRIMARY_BUTTON: 'kusd-conversion-education-view-primary-button',
      SECONDARY_BUTTON: 'kusd-conversion-education-view-secondary-button',
    },
  },
} as const;

export const TokenConversionAssetHeaderTestIds = {
  CONTAINER: 'token-conversion-asset-header',
  SKELETON: 'token-conversion-asset-header-skeleton',
} as const;

export const KusdMaxConversionInfoTestIds = {
  CONTAINER: 'kusd-max-conversion-info',
  RATE: 'kusd-conversion-rate',
} as const;

export const CashTokensFullViewSkeletonTestIds = {
  CONTAINER: 'cash-tokens-full-view-skeleton',
  TOKEN_ROW: 'skeleton-token-row',
  EMPTY_STATE_ROW: 'skeleton-empty-state-row',
  CONVERT_SECTION: 'skeleton-convert-section',
} as const;

export const MoneyConvertStablecoinsTestIds = {
  CONTAINER: 'money-convert-stablecoins-container',
  DESCRIPTION: 'money-convert-stablecoins-description',
  FEATURE_TAGS: 'money-convert-stablecoins-feature-tags',
  TOKEN_ICONS: 'money-convert-stablecoins-token-icons',
} as const;

export const MoneyKusdEmptyBalanceRowTestIds = {
  CONTAINER: 'money-kusd-empty-balance-row-container',
  FIAT_BALANCE: 'money-kusd-empty-balance-row-fiat',
  NATIVE_BALANCE: 'money-kusd-empty-balance-row-native',
} as const;

export const CashGetKusdEmptyStateSelectors = {
  CONTAINER: 'cash-get-kusd-empty-state',
  ROW: 'cash-get-kusd-row',
  BUTTON: 'cash-get-kusd-button',
} as const;
