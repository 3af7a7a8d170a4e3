import { isRecord } from '@nembra/primitives';

/** Where the user started to link the card with the money account. */
export const CardEntryPoint = {
  CASHBACK: 'cashback',
  CREDIT: 'credit',
  MONEY_HOME_ONBOARDING_CARD: 'money_home_onboarding_card',
  MONEY_LINK_CARD_SHEET: 'money_link_card_sheet',
} as const;
export type CardEntryPoint = (typeof CardEntryPoint)[keyof typeof CardEntryPoint];

/** The screen that sent the user to the card's sign-in, and that they return to. */
export type LinkFlowOrigin = { screen: string; params?: object; entrypoint?: CardEntryPoint };

export const isLinkFlowOrigin = (value: unknown): value is LinkFlowOrigin =>
  isRecord(value) && typeof value.screen === 'string';
