/*
 * Holds the fixed vocabulary of the money screens' analytics, along with the web pages that belong
 * to them. The values are declared as constants, so exact types can be derived from them, as
 * redirects.ts does. That code also searches the screen, sheet and URL values at run time to
 * classify where a press leads, so a new target must be added to one of these three sets to be
 * recognised.
 */
import { buildSettings } from '~/platform/build-settings';

// Analytics reports use these values: add new ones, never change old ones.

/** The purpose of a pressed button. */
export const MONEY_BUTTON_INTENTS = {
  ADD_MONEY: 'add_money',
  DISMISS: 'dismiss',
  GET_STARTED: 'get_started',
  GO_TO_MONEY_HOME: 'go_to_money_home',
  GO_TO_MONEY_ONBOARDING: 'go_to_money_onboarding',
  TRANSFER_MONEY: 'transfer_money',
  LEARN_MORE: 'learn_more',
  OPEN_MORE_MENU: 'open_more_menu',
  VIEW_ALL: 'view_all',
  FILTER: 'filter',
  CARD_HOME: 'card_home',
  CARD_FEES: 'card_fees',
} as const;

export const MONEY_BUTTON_TYPES = { TEXT: 'text', ICON: 'icon' } as const;

export const MONEY_ONBOARDING_STEP_ACTIONS = {
  VIEWED: 'viewed',
  SKIPPED: 'skipped',
  EXITED: 'exited',
  COMPLETED: 'completed',
  DEPOSIT_INITIATED: 'deposit_initiated',
  GET_CARD: 'get_card',
  LINK_CARD: 'link_card',
} as const;

/**
 * These name the tooltips themselves. A sheet with the explanation has its own name in
 * BOTTOM_SHEET_NAMES: apy here, apy_info_sheet there.
 */
export const MONEY_TOOLTIP_NAMES = {
  MONEY_BALANCE: 'money_balance',
  MONTHLY_EARNINGS: 'monthly_earnings',
  LIFETIME_EARNINGS: 'lifetime_earnings',
  EARN_ON_YOUR_CRYPTO: 'earn_on_your_crypto',
  APY: 'apy',
} as const;

export const MONEY_TOOLTIP_TYPES = { INFO: 'info' } as const;

/** Pages outside the wallet. */
export const MONEY_URLS = {
  MONEY_LANDING: `${buildSettings.supportUrl}/money-account`,
  KUSD_PRICE: `${buildSettings.supportUrl}/kusd`,
  NEMBRA_SUPPORT: buildSettings.supportUrl,
  CARD_FEES: `${buildSettings.cardWebUrl}/fees`,
} as const;

/**
 * The first set that resolveRedirectTargetType searches: a target equal to one of these values is
 * reported as a screen. The value card_home is also a button intent, but intents are not searched,
 * so the two do not collide.
 */
export const SCREEN_NAMES = {
  MONEY_HOME: 'money_home',
  MONEY_ACTIVITY: 'money_activity',
  MONEY_ACTIVITY_DETAILS: 'money_activity_details',
  MONEY_HOW_IT_WORKS: 'money_how_it_works',
  MONEY_ONBOARDING: 'money_onboarding',
  MONEY_POTENTIAL_EARNINGS: 'money_potential_earnings',
  MONEY_DEPOSIT: 'money_deposit',
  MONEY_WITHDRAW: 'money_withdraw',
  CARD_HOME: 'card_home',
  CARD_ORDER: 'card_order',
  WALLET_HOME: 'wallet_home',
  TOKEN_DETAILS: 'token_details',
} as const;

/**
 * Each value ends in _sheet and no screen name does. Keep it so: a sheet that shared its value
 * with a screen would be reported as a screen, because screens are searched first.
 */
export const BOTTOM_SHEET_NAMES = {
  ADD_MONEY_SHEET: 'add_money_sheet',
  TRANSFER_MONEY_SHEET: 'transfer_money_sheet',
  MORE_SHEET: 'more_sheet',
  APY_INFO_SHEET: 'apy_info_sheet',
  BALANCE_INFO_SHEET: 'balance_info_sheet',
  EARNINGS_INFO_SHEET: 'earnings_info_sheet',
  EARN_CRYPTO_INFO_SHEET: 'earn_crypto_info_sheet',
  GEO_BLOCK_SHEET: 'geo_block_sheet',
  CARD_LINK_SHEET: 'card_link_sheet',
  CARD_AUTH_SHEET: 'card_auth_sheet',
} as const;

/**
 * These values are not searched when a redirect target is classified, so passing one as a target
 * normally logs an error. Two are also screen names, money_how_it_works and
 * money_potential_earnings, and resolve to a screen.
 */
export const COMPONENT_NAMES = {
  MONEY_BALANCE_CARD: 'money_balance_card',
  MONEY_BALANCE_SUMMARY: 'money_balance_summary',
  MONEY_BALANCE_PROJECTION: 'money_balance_projection',
  MONEY_ACTION_BUTTON_ROW: 'money_action_button_row',
  MONEY_HEADER: 'money_header',
  MONEY_EARNINGS: 'money_earnings',
  MONEY_ONBOARDING_CARD: 'money_onboarding_card',
  MONEY_NEXT_BEST_ACTION: 'money_next_best_action',
  MONEY_CONDENSED_INFO_CARDS: 'money_condensed_info_cards',
  MONEY_HOW_IT_WORKS: 'money_how_it_works',
  MONEY_POTENTIAL_EARNINGS: 'money_potential_earnings',
  MONEY_WHAT_YOU_GET: 'money_what_you_get',
  MONEY_ACTIVITY_LIST: 'money_activity_list',
  MONEY_ASSET_OVERVIEW_BALANCE_CTA: 'money_asset_overview_balance_cta',
  MONEY_ASSET_OVERVIEW_FOOTER_CTA: 'money_asset_overview_footer_cta',
  MONEY_EARN_BANNER: 'money_earn_banner',
  MONEY_TAB: 'money_tab',
  MONEY_ADD_MONEY_SHEET_CRYPTO: 'money_add_money_sheet_crypto',
  MONEY_ADD_MONEY_SHEET_CARD: 'money_add_money_sheet_card',
  MONEY_ADD_MONEY_SHEET_MOVE_KUSD: 'money_add_money_sheet_move_kusd',
  FAQ_ITEM: 'faq_item',
} as const;

/**
 * The possible values of redirect_target_type. TARGETS in redirects.ts pairs each with its set of
 * names, so a new kind needs an entry there as well.
 */
export const REDIRECT_TARGETS_TYPES = {
  SCREEN: 'screen',
  BOTTOM_SHEET: 'bottom_sheet',
  EXTERNAL_BROWSER: 'external_browser',
} as const;
