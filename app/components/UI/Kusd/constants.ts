// These values are sent to analytics: never change them.

const CTA_PREFIX = 'kusd_conversion';

/**
 * The three CTA types are built from CTA_PREFIX, so PRIMARY is 'kusd_conversion_primary_cta', and
 * a change to the prefix would alter all three values. The hyphens of 'mobile-token-list-page' are
 * part of the value, unlike the underscores elsewhere.
 */
export const KUSD_EVENTS_CONSTANTS = {
  EVENT_PROVIDERS: { TORVANE: 'torvane' },
  EVENT_LOCATIONS: {
    HOME_SCREEN: 'home',
    HOME_CASH_SECTION: 'home_section',
    TOKEN_LIST_ITEM: 'token_list_item',
    ASSET_OVERVIEW: 'asset_overview',
    CONVERSION_EDUCATION_SCREEN: 'conversion_education_screen',
    CUSTOM_AMOUNT_SCREEN: 'custom_amount_screen',
    BUY_SCREEN: 'buy_screen',
    QUICK_CONVERT_MAX_BOTTOM_SHEET_CONFIRMATION_SCREEN: 'quick_convert_max_bottom_sheet_confirmation_screen',
    CUSTOM_AMOUNT_NAVBAR: 'custom_amount_navbar',
    PERCENTAGE_ROW: 'percentage_row',
    MOBILE_TOKEN_LIST_PAGE: 'mobile-token-list-page',
  },
  KUSD_CTA_TYPES: {
    PRIMARY: `${CTA_PREFIX}_primary_cta`,
    SECONDARY: `${CTA_PREFIX}_secondary_cta`,
    TERTIARY: `${CTA_PREFIX}_tertiary_cta`,
  },
  BUTTON_TYPES: { PRIMARY: 'primary', SECONDARY: 'secondary' },
} as const;

/**
 * A separate set whose EVENT_LOCATIONS shares its name with the one above but none of its values,
 * so the two aren't interchangeable.
 */
export const MONEY_HUB_EVENTS_CONSTANTS = {
  EVENT_LOCATIONS: { MONEY_HUB: 'money_hub', ASSET_DETAIL: 'asset_detail' },
  MONEY_HUB_STATES: { FILLED: 'filled', EMPTY: 'empty' },
} as const;
