import { isRecord } from '@nembra/primitives';

/** From where somebody came to link the card with the money account. */
export const CardEntryPoint = {
  CASHBACK: 'cashback',
  CREDIT: 'credit',
  MONEY_HOME_ONBOARDING_CARD: 'money_home_onboarding_card',
  MONEY_LINK_CARD_SHEET: 'money_link_card_sheet',
} as const;
export type CardEntryPoint = (typeof CardEntryPoint)[keyof typeof CardEntryPoint];

/** The screen from which somebody was sent to sign in to the card, and to which they come back. */
export type LinkFlowOrigin = { screen: string; params?: object; entrypoint?: CardEntryPoint };

export const isLinkFlowOrigin = (value: unknown): value is LinkFlowOrigin =>
  isRecord(value) && typeof value.screen === 'string';
