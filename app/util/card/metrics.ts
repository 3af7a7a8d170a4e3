/*
 * Supplies the fixed strings that name the card's buttons, screens and linking failures, and a
 * helper that puts the card provider into a set of analytics properties. The objects exist at run
 * time only as plain strings, while `as const` makes them read-only for the compiler.
 */
import type { CardProviderId } from '@nembra/card-controller';
import type { AnalyticsProperties } from '~/util/analytics';

/** The buttons of the card's screens, for analytics. Never change a value: stored reports use it. */
export const CardActions = {
  ADD_TO_WALLET_BUTTON: 'add_to_wallet_button',
  AUTHENTICATION_LOGIN_BUTTON: 'authentication_login_button',
  CONFIRM_EMAIL_BUTTON: 'confirm_email_button',
  CONFIRM_PHONE_NUMBER_BUTTON: 'confirm_phone_number_button',
  ENABLE_TOKEN_CONFIRM_BUTTON: 'enable_token_confirm_button',
  FUNDING_APPROVAL_RETRY: 'funding_approval_retry',
  HIDE_CARD_DETAILS_BUTTON: 'hide_card_details_button',
  MONEY_ACCOUNT_ONBOARDING_CARD_PRIMARY_BUTTON: 'money_account_onboarding_card_primary_button',
  MONEY_ACCOUNT_ONBOARDING_CARD_SKIP_BUTTON: 'money_account_onboarding_card_skip_button',
  MONEY_HOME_LINK_CARD_BUTTON: 'money_home_link_card_button',
  MONEY_HOME_MANAGE_CARD_BUTTON: 'money_home_manage_card_button',
  MONEY_HOME_METAL_CARD_BUTTON: 'money_home_metal_card_button',
  MONEY_HOME_VIRTUAL_CARD_BUTTON: 'money_home_virtual_card_button',
  MONEY_LINK_CARD_SHEET_CLOSE_BUTTON: 'money_link_card_sheet_close_button',
  MONEY_LINK_CARD_SHEET_CONFIRM_BUTTON: 'money_link_card_sheet_confirm_button',
  ORDER_COMPLETED_SET_UP_CARD: 'order_completed_set_up_card',
  OTP_AUTHENTICATION_CONFIRM_BUTTON: 'otp_authentication_confirm_button',
  PERSONAL_DETAILS_BUTTON: 'personal_details_button',
  SET_PHONE_NUMBER_BUTTON: 'set_phone_number_button',
  VERIFY_ACCOUNT_BUTTON: 'verify_account_button',
  VERIFY_IDENTITY_BUTTON: 'verify_identity_button',
} as const;

/**
 * `as const` keeps each value's literal type. Without it the values would widen to string, and a
 * union of the permitted names could no longer be derived from the object.
 */
export const CardScreens = {
  ENABLE_TOKEN: 'enable_token',
  MONEY_HOME: 'money_home',
  MONEY_LINK_CARD_SHEET: 'money_link_card_sheet',
  SPENDING_LIMIT: 'spending_limit',
} as const;

export const CardLinkingFailureReason = { RESIDENCY_BLOCKED: 'residency_blocked' } as const;

/**
 * The provider is spread in last, so it replaces a card_provider that the properties already hold.
 * A null provider is kept as null, not left out: null with { screen: 'money_home' } gives {
 * screen: 'money_home', card_provider: null }. The result is a new object, so the caller's stays
 * unchanged.
 */
export const withCardProvider = (
  providerId: CardProviderId | null,
  properties: AnalyticsProperties = {},
): AnalyticsProperties => ({ ...properties, card_provider: providerId });
