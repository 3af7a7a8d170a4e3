/*
 * Tracks whether a wallet exists, how its start and its erasure stand, and which hints the user
 * has seen. Handlers receive the action and, where they need it, the current state, and return
 * just the fields that change. Erasing involves two fields, `isErasing` and `existingUser`, which
 * separate actions set.
 */
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { UserState } from './types';

export const userInitialState: UserState = {
  existingUser: false,
  isErasing: false,
  passwordSet: false,
  seedphraseBackedUp: false,
  userLoggedIn: false,
  appServicesReady: false,
  startupFailure: null,
  appTheme: 'os',
  protectWalletModalVisible: false,
  protectWalletModalSeen: false,
  isConnectionRemoved: false,
  kusdConversionEducationSeen: false,
  moneyOnboardingSeen: false,
  onboardingSteppers: {},
};

export const userReducer = createSliceReducer<UserState, CreatedActions<typeof import('~/actions/user')>>(
  userInitialState,
  {
    LOGIN: () => ({ userLoggedIn: true }),
    LOGOUT: () => ({ userLoggedIn: false }),
    // Reset these fields for the next wallet: its recovery phrase is new and has no backup yet.
    SET_EXISTING_USER: (
      { existingUser },
      { isErasing, seedphraseBackedUp, protectWalletModalSeen, onboardingSteppers },
    ) => ({
      existingUser,
      isErasing: isErasing && !existingUser,
      onboardingSteppers: existingUser ? onboardingSteppers : {},
      seedphraseBackedUp: existingUser && seedphraseBackedUp,
      protectWalletModalSeen: existingUser && protectWalletModalSeen,
    }),
    // Setting `existingUser` to false leaves a true `isErasing` as it is, so the end of an erasure
    // needs this action with false. Setting `existingUser` to true clears it as well.
    SET_IS_ERASING: ({ isErasing }) => ({ isErasing }),
    PASSWORD_SET: () => ({ passwordSet: true }),
    PASSWORD_UNSET: () => ({ passwordSet: false }),
    SEEDPHRASE_BACKED_UP: () => ({ seedphraseBackedUp: true }),
    // No handler in this slice sets the field back to false.
    SET_APP_SERVICES_READY: () => ({ appServicesReady: true }),
    STARTUP_FAILED: ({ failure }) => ({ startupFailure: failure }),
    RETRY_STARTUP: () => ({ startupFailure: null }),
    SET_APP_THEME: ({ appTheme }) => ({ appTheme }),
    // Showing the modal counts as having seen it. Hiding it keeps that mark, which lasts until
    // `existingUser` becomes false.
    PROTECT_WALLET_MODAL_VISIBLE: () => ({ protectWalletModalVisible: true, protectWalletModalSeen: true }),
    PROTECT_WALLET_MODAL_NOT_VISIBLE: () => ({ protectWalletModalVisible: false }),
    SET_IS_CONNECTION_REMOVED: ({ isConnectionRemoved }) => ({ isConnectionRemoved }),
    SET_KUSD_CONVERSION_EDUCATION_SEEN: ({ seen }) => ({ kusdConversionEducationSeen: seen }),
    SET_MONEY_ONBOARDING_SEEN: ({ seen }) => ({ moneyOnboardingSeen: seen }),
    // Copies the other steppers, so their progress stays. The step is taken as given: 1 after 3
    // stores 1.
    SET_ONBOARDING_STEPPER_STEP: ({ stepperId, step }, { onboardingSteppers }) => ({
      onboardingSteppers: { ...onboardingSteppers, [stepperId]: step },
    }),
  },
);
