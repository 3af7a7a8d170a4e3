export const MoneyHomeViewTestIds = {
  CONTAINER: 'money-home-view-container',
  SCROLL_VIEW: 'money-home-view-scroll-view',
  BALANCE_UNAVAILABLE_BANNER: 'money-home-view-balance-unavailable-banner',
} as const;

export const MoneyHeaderTestIds = {
  CONTAINER: 'money-header-container',
  TITLE: 'money-header-title',
  MENU_BUTTON: 'money-header-menu-button',
} as const;

export const MoneyBalanceSummaryTestIds = {
  CONTAINER: 'money-balance-summary-container',
  BALANCE: 'money-balance-summary-balance',
  BALANCE_PRESSABLE: 'money-balance-summary-balance-pressable',
  BALANCE_NO_ACCOUNT: 'money-balance-summary-balance-no-account',
  BALANCE_UNAVAILABLE: 'money-balance-summary-balance-unavailable',
  APY: 'money-balance-summary-apy',
  APY_INFO_BUTTON: 'money-balance-summary-apy-info-button',
} as const;

export const MoneyActionButtonRowTestIds = {
  CONTAINER: 'money-action-button-row-container',
  ADD_BUTTON: 'money-action-button-row-add',
  TRANSFER_BUTTON: 'money-action-button-row-transfer',
  CARD_BUTTON: 'money-action-button-row-card',
} as const;

export const MoneyAssetOverviewBalanceCtaTestIds = {
  CONTAINER: 'money-asset-overview-balance-cta',
  EARNINGS_AMOUNT: 'money-asset-overview-balance-cta-earnings-amount',
  EARNINGS_TOOLTIP_BUTTON: 'money-asset-overview-balance-cta-earnings-tooltip-button',
  START_EARNING_BUTTON: 'money-asset-overview-balance-cta-start-earning-button',
} as const;

export const MoneyBalanceCardTestIds = {
  EMPTY_CONTAINER: 'money-balance-card-empty-container',
  FUNDED_CONTAINER: 'money-balance-card-funded-container',
  ERROR_CONTAINER: 'money-balance-card-error-container',
  UNAVAILABLE_CONTAINER: 'money-balance-card-unavailable-container',
  LABEL: 'money-balance-card-label',
  CURRENCY_SUFFIX: 'money-balance-card-currency-suffix',
  INFO_BUTTON: 'money-balance-card-info-button',
  BALANCE: 'money-balance-card-balance',
  BALANCE_SKELETON: 'money-balance-card-balance-skeleton',
  BALANCE_ERROR: 'money-balance-card-balance-error',
  BALANCE_RETRY: 'money-balance-card-balance-retry',
  BALANCE_UNAVAILABLE: 'money-balance-card-balance-unavailable',
  APY_TAG: 'money-balance-card-apy-tag',
  APY_TAG_SKELETON: 'money-balance-card-apy-tag-skeleton',
  ADD_BUTTON: 'money-balance-card-add-button',
  GET_STARTED_BUTTON: 'money-balance-card-get-started-button',
} as const;

export const MoneyEarningsTestIds = {
  CONTAINER: 'money-earnings-container',
  LAST_30_DAYS: 'money-earnings-last-30-days',
  LAST_30_DAYS_VALUE: 'money-earnings-last-30-days-value',
  LAST_30_DAYS_SKELETON: 'money-earnings-last-30-days-skeleton',
  MONTHLY_LABEL: 'money-earnings-monthly-label',
  SINCE_INCEPTION: 'money-earnings-since-inception',
  SINCE_INCEPTION_VALUE: 'money-earnings-since-inception-value',
  SINCE_INCEPTION_SKELETON: 'money-earnings-since-inception-skeleton',
  LIFETIME_LABEL: 'money-earnings-lifetime-label',
} as const;

export const MoneyNextBestActionParallaxTestIds = {
  CONTAINER: 'money-next-best-action-parallax-container',
  RIVE: 'money-next-best-action-parallax-rive',
  BACKGROUND: 'money-next-best-action-parallax-background',
  STATIC_IMAGE: 'money-next-best-action-parallax-static-image',
} as const;

export const MoneyHowItWorksTestIds = {
  CONTAINER: 'money-how-it-works-container',
  DESCRIPTION: 'money-how-it-works-description',
  APY: 'money-how-it-works-apy',
} as const;

export const MoneyPotentialEarningsTestIds = {
  CONTAINER: 'money-potential-earnings-container',
  TEXT: 'money-potential-earnings-text',
  TOTAL: 'money-potential-earnings-total',
  PROJECTED: 'money-potential-earnings-projected',
  VIEW_ALL_BUTTON: 'money-potential-earnings-view-all-button',
  INFO_BUTTON: 'money-potential-earnings-info-button',
} as const;

export const MoneyWhatYouGetTestIds = {
  CONTAINER: 'money-what-you-get-container',
  LEARN_MORE_BUTTON: 'money-what-you-get-learn-more-button',
} as const;

export const MoneyHowItWorksViewTestIds = {
  CONTAINER: 'money-how-it-works-view-container',
  BACK_BUTTON: 'money-how-it-works-view-back',
  TITLE: 'money-how-it-works-view-title',
  SCROLL_VIEW: 'money-how-it-works-view-scroll',
  SECTION_TITLE: 'money-how-it-works-view-section-title',
  DESCRIPTION_1: 'money-how-it-works-view-description-1',
  DESCRIPTION_2: 'money-how-it-works-view-description-2',
  DESCRIPTION_3: 'money-how-it-works-view-description-3',
  FAQ_TITLE: 'money-how-it-works-view-faq-title',
  FAQ_ITEM: (index: number) => `money-how-it-works-view-faq-item-${index}`,
  FAQ_LINK: 'money-how-it-works-view-faq-link',
  DISCLOSURES_TITLE: 'money-how-it-works-view-disclosures-title',
  DISCLOSURES_BODY: 'money-how-it-works-view-disclosures-body',
} as const;

export const MoneyAddMoneySheetTestIds = {
  CONTAINER: 'money-add-money-sheet-container',
  CRYPTO_OPTION: 'money-add-money-sheet-crypto',
  MOVE_KUSD_OPTION: 'money-add-money-sheet-move-kusd',
  CARD_OPTION: 'money-add-money-sheet-card',
  RECEIVE_OPTION: 'money-add-money-sheet-receive',
  NO_OPTIONS: 'money-add-money-sheet-no-options',
} as const;

export const MoneyMoreSheetTestIds = {
  CONTAINER: 'money-more-sheet-container',
  HOW_IT_WORKS_OPTION: 'money-more-sheet-how-it-works',
  WHAT_YOU_GET_OPTION: 'money-more-sheet-what-you-get',
  CONTACT_SUPPORT_OPTION: 'money-more-sheet-contact-support',
  UNLINK_CARD_OPTION: 'money-more-sheet-unlink-card',
} as const;

export const MoneyTransferSheetTestIds = {
  CONTAINER: 'money-transfer-sheet-container',
  BETWEEN_ACCOUNTS_OPTION: 'money-transfer-sheet-between-accounts',
  PERPS_ACCOUNT_OPTION: 'money-transfer-sheet-perps-account',
  PREDICTIONS_ACCOUNT_OPTION: 'money-transfer-sheet-predictions-account',
  SEND_EXTERNAL_ROW: 'money-transfer-sheet-send-external',
  WITHDRAW_TO_BANK_ROW: 'money-transfer-sheet-withdraw-to-bank',
} as const;

export const MoneyApyInfoSheetTestIds = { CONTAINER: 'money-apy-info-sheet-container' } as const;

export const MoneyEarningsInfoSheetTestIds = {
  CONTAINER: 'money-earnings-info-sheet-container',
  BODY: 'money-earnings-info-sheet-body',
} as const;

export const MoneyBalanceInfoSheetTestIds = {
  CONTAINER: 'money-balance-info-sheet-container',
  TITLE: 'money-balance-info-sheet-title',
  BODY: 'money-balance-info-sheet-body',
} as const;

export const MoneyLinkCardSheetTestIds = {
  CONTAINER: 'money-link-card-sheet-container',
  ILLUSTRATION: 'money-link-card-sheet-illustration',
  TITLE: 'money-link-card-sheet-title',
  DESCRIPTION: 'money-link-card-sheet-description',
  CTA_BUTTON: 'money-link-card-sheet-cta-button',
  CLOSE_BUTTON: 'money-link-card-sheet-close-button',
} as const;

export const MoneyUnlinkCardSheetTestIds = {
  CONTAINER: 'money-unlink-card-sheet-container',
  CLOSE_BUTTON: 'money-unlink-card-sheet-close-button',
  TITLE: 'money-unlink-card-sheet-title',
  DESCRIPTION: 'money-unlink-card-sheet-description',
  KEEP_LINKED_BUTTON: 'money-unlink-card-sheet-keep-linked-button',
  UNLINK_ACCOUNT_BUTTON: 'money-unlink-card-sheet-unlink-account-button',
} as const;

export const MoneyCardFlipAnimationTestIds = {
  CONTAINER: 'money-card-flip-animation-container',
  RIVE: 'money-card-flip-animation-rive',
  STATIC_IMAGE: 'money-card-flip-animation-static-image',
} as const;

export const MoneyEarnCryptoInfoSheetTestIds = {
  CONTAINER: 'money-earn-crypto-info-sheet-container',
  TITLE: 'money-earn-crypto-info-sheet-title',
  BODY: 'money-earn-crypto-info-sheet-body',
  MONEY_HOME_BUTTON: 'money-earn-crypto-info-sheet-money-home-button',
} as const;

export const MoneyGeoBlockSheetTestIds = {
  SHEET: 'money-geo-block-sheet-sheet',
  TITLE: 'money-geo-block-sheet-title',
  BODY: 'money-geo-block-sheet-body',
  CLOSE_BUTTON: 'money-geo-block-sheet-close-button',
  CONTINUE_BUTTON: 'money-geo-block-sheet-continue-button',
} as const;

export const MoneyActivityItemTestIds = {
  ROW: 'money-activity-item-row',
  ICON: 'money-activity-item-icon',
  PENDING_SPINNER: 'money-activity-item-pending-spinner',
  PRIMARY_AMOUNT: 'money-activity-item-primary-amount',
  FIAT_AMOUNT: 'money-activity-item-fiat-amount',
} as const;

export const MoneyActivityListTestIds = {
  CONTAINER: 'money-activity-list-container',
  VIEW_ALL_BUTTON: 'money-activity-list-view-all',
} as const;

export const MoneyActivityLoadingTestIds = { CONTAINER: 'money-activity-loading' } as const;

export const MoneyActivityViewTestIds = {
  CONTAINER: 'money-activity-view-container',
  BACK_BUTTON: 'money-activity-view-back',
  TITLE: 'money-activity-view-title',
  FILTER_ALL: 'money-activity-view-filter-all',
  FILTER_DEPOSITS: 'money-activity-view-filter-deposits',
  FILTER_TRANSFERS: 'money-activity-view-filter-transfers',
  FILTER_PURCHASES: 'money-activity-view-filter-purchases',
  DATE_HEADER: 'money-activity-view-date-header',
  PENDING_HEADER: 'money-activity-view-pending-header',
  EMPTY_LIST: 'money-activity-view-empty-list',
  EMPTY_LIST_MESSAGE: 'money-activity-view-empty-list-message',
  LOAD_MORE_SPINNER: 'money-activity-view-load-more-spinner',
  LOAD_ERROR: 'money-activity-view-load-error',
  RETRY_BUTTON: 'money-activity-view-retry-button',
  LIST: 'money-activity-view-list',
} as const;

export const MoneyOnboardingViewTestIds = {
  RIVE_ANIMATION: 'money-onboarding-rive-animation',
  OVERLAY_TITLE: 'money-onboarding-overlay-title',
  OVERLAY_CONTENT: 'money-onboarding-overlay-content',
  OVERLAY_FOOTER: 'money-onboarding-overlay-footer',
} as const;

export const MoneyPotentialEarningsViewTestIds = {
  CONTAINER: 'money-potential-earnings-view-container',
  SCROLL_VIEW: 'money-potential-earnings-view-scroll',
  BACK_BUTTON: 'money-potential-earnings-view-back-button',
  INFO_BUTTON: 'money-potential-earnings-view-info-button',
  CTA_BUTTON: 'money-potential-earnings-view-cta-button',
  DESCRIPTION: 'money-potential-earnings-view-description',
  TOTAL: 'money-potential-earnings-view-total',
  PROJECTED: 'money-potential-earnings-view-projected',
  TOKEN_ROW: (index: number) => `money-potential-earnings-view-token-row-${index}`,
} as const;

export const PotentialEarningsTokenRowTestIds = {
  BALANCE: 'potential-earnings-token-row-balance',
  PROJECTED: 'potential-earnings-token-row-projected',
} as const;

export const MoneyFirstTimeDepositViewTestIds = { RIVE_ANIMATION: 'money-first-time-deposit-rive-animation' } as const;

export const MoneyNembraCardTestIds = {
  CONTAINER: 'money-nembra-card-container',
  VIRTUAL_CARD_ROW: 'money-nembra-card-virtual-card-row',
  METAL_CARD_ROW: 'money-nembra-card-metal-card-row',
  LINK_CONTAINER: 'money-nembra-card-link-container',
  LINK_SUBTITLE: 'money-nembra-card-link-subtitle',
  LINK_CARD_IMAGE: 'money-nembra-card-link-card-image',
  LINK_BULLET_CASHBACK: 'money-nembra-card-link-bullet-cashback',
  LINK_BULLET_APY: 'money-nembra-card-link-bullet-apy',
  LINK_BUTTON: 'money-nembra-card-link-button',
  MANAGE_CONTAINER: 'money-qx-card-manage-container',
  MANAGE_BALANCE_ROW: 'money-qx-card-manage-balance-row',
  MANAGE_METAL_ROW: 'money-qx-card-manage-metal-row',
  MANAGE_BUTTON: 'money-qx-card-manage-button',
  MANAGE_METAL_GET_NOW: 'money-qx-card-manage-metal-get-now',
  MANAGE_BALANCE: 'money-qx-card-manage-balance',
  VERIFYING_BANNER: 'money-qx-card-verifying-banner',
  LOADING_SPINNER: 'money-qx-card-loading-spinner',
} as const;

export const MoneySectionHeaderTestIds = {
  TITLE: 'money-section-header-title',
  CHEVRON: 'money-section-header-chevron',
  INFO_BUTTON: 'money-section-header-info-button',
} as const;

export const MoneyCardTiltAnimationTestIds = {
  CONTAINER: 'money-card-tilt-animation-container',
  RIVE: 'money-card-tilt-animation-rive',
  STATIC_IMAGE: 'money-card-tilt-animation-static-image',
} as const;

export const MoneyEarnBannerTestIds = {
  CONTAINER: 'money-earn-banner-container',
  TITLE: 'money-earn-banner-title',
  DESCRIPTION: 'money-earn-banner-description',
  CTA: 'money-earn-banner-cta',
  CLOSE_BUTTON: 'money-earn-banner-close-button',
  TOKEN_ICON: 'money-earn-banner-token-icon',
  SOURCE_TOKEN_IMAGE: 'money-earn-banner-source-token-image',
} as const;

export const MoneyDeeplinkModalTestIds = {
  SHEET: 'money-deeplink-modal-sheet',
  TITLE: 'money-deeplink-modal-title',
  DESCRIPTION: 'money-deeplink-modal-description',
  CLOSE_BUTTON: 'money-deeplink-modal-close-button',
  PRIMARY_BUTTON: 'money-deeplink-modal-primary-button',
} as const;

export const MoneySendToViewTestIds = {
  CONTAINER: 'money-send-to-view-container',
  CONTINUE_BUTTON: 'money-send-to-view-continue-button',
  ERROR: 'money-send-to-view-error',
  RESOLVED_ADDRESS: 'money-send-to-view-resolved-address',
} as const;
