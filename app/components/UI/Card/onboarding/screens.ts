import type { ScreenTable } from '~/util/navigation/createStack';

/** The application for a card. They join the stack of the card's other screens. */
export const CARD_ONBOARDING_SCREENS: ScreenTable = {};
export const CARD_ONBOARDING_MODALS: ScreenTable = {};
