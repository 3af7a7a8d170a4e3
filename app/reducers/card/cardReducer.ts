/*
 * Tracks a card application, a pending link to a money account and whether the card's arrival has
 * been seen. The application and the arrival flag can each be reset alone, or everything at once.
 */
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { CardState } from './types';

/**
 * Also the result of RESET_CARD_ONBOARDING, so a field added here is cleared with the application.
 */
const noApplication = { onboardingId: null, contactVerificationId: null, onboardingCountry: null };

const initialState: CardState = { ...noApplication, pendingMoneyAccountCardLink: null, isArrivalSeen: false };

export const cardReducer = createSliceReducer<CardState, CreatedActions<typeof import('~/actions/card')>>(
  initialState,
  {
    SET_CARD_ONBOARDING_ID: ({ onboardingId }) => ({ onboardingId }),
    SET_CARD_CONTACT_VERIFICATION_ID: ({ contactVerificationId }) => ({ contactVerificationId }),
    SET_CARD_ONBOARDING_COUNTRY: ({ country }) => ({ onboardingCountry: country }),
    RESET_CARD_ONBOARDING: () => noApplication,
    SET_PENDING_MONEY_ACCOUNT_CARD_LINK: ({ entrypoint }) => ({ pendingMoneyAccountCardLink: entrypoint }),
    MARK_CARD_ARRIVAL_SEEN: () => ({ isArrivalSeen: true }),
    RESET_CARD_ARRIVAL: () => ({ isArrivalSeen: false }),
    RESET_CARD_STATE: () => initialState,
  },
);
