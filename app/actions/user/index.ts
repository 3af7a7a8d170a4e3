import type { StartupFailure, UserState } from '~/reducers/user/types';

export const UserActionType = {
  LOGIN: 'LOGIN',
  LOGOUT: 'LOGOUT',
  LOCKED_APP: 'LOCKED_APP',
  CHECK_FOR_DEEPLINK: 'CHECK_FOR_DEEPLINK',
  ON_PERSISTED_DATA_LOADED: 'ON_PERSISTED_DATA_LOADED',
  SET_EXISTING_USER: 'SET_EXISTING_USER',
  SET_IS_ERASING: 'SET_IS_ERASING',
  PASSWORD_SET: 'PASSWORD_SET',
  PASSWORD_UNSET: 'PASSWORD_UNSET',
  SEEDPHRASE_BACKED_UP: 'SEEDPHRASE_BACKED_UP',
  SET_APP_SERVICES_READY: 'SET_APP_SERVICES_READY',
  STARTUP_FAILED: 'STARTUP_FAILED',
  RETRY_STARTUP: 'RETRY_STARTUP',
  SET_APP_THEME: 'SET_APP_THEME',
  PROTECT_WALLET_MODAL_VISIBLE: 'PROTECT_WALLET_MODAL_VISIBLE',
  PROTECT_WALLET_MODAL_NOT_VISIBLE: 'PROTECT_WALLET_MODAL_NOT_VISIBLE',
  SET_IS_CONNECTION_REMOVED: 'SET_IS_CONNECTION_REMOVED',
  SET_KUSD_CONVERSION_EDUCATION_SEEN: 'SET_KUSD_CONVERSION_EDUCATION_SEEN',
  SET_MONEY_ONBOARDING_SEEN: 'SET_MONEY_ONBOARDING_SEEN',
  SET_ONBOARDING_STEPPER_STEP: 'SET_ONBOARDING_STEPPER_STEP',
} as const;

export const logIn = () => ({ type: UserActionType.LOGIN }) as const;
export const logOut = () => ({ type: UserActionType.LOGOUT }) as const;
/** Dispatched after the keyring was locked. The lock screen follows. */
export const lockedApp = () => ({ type: UserActionType.LOCKED_APP }) as const;
/** Asks the saga to check for a waiting link. */
export const checkForDeeplink = () => ({ type: UserActionType.CHECK_FOR_DEEPLINK }) as const;
export const onPersistedDataLoaded = () => ({ type: UserActionType.ON_PERSISTED_DATA_LOADED }) as const;

export const setExistingUser = (existingUser: boolean) =>
  ({ type: UserActionType.SET_EXISTING_USER, existingUser }) as const;
export const setIsErasing = (isErasing: boolean) => ({ type: UserActionType.SET_IS_ERASING, isErasing }) as const;
export const passwordSet = () => ({ type: UserActionType.PASSWORD_SET }) as const;
export const passwordUnset = () => ({ type: UserActionType.PASSWORD_UNSET }) as const;
export const seedphraseBackedUp = () => ({ type: UserActionType.SEEDPHRASE_BACKED_UP }) as const;
/** Dispatched when the Engine is ready. */
export const setAppServicesReady = () => ({ type: UserActionType.SET_APP_SERVICES_READY }) as const;
export const startupFailed = (failure: StartupFailure) => ({ type: UserActionType.STARTUP_FAILED, failure }) as const;
/** Retries the start. With `wasErased`, it leads to the import of the wallet. */
export const retryStartup = ({ wasErased = false } = {}) =>
  ({ type: UserActionType.RETRY_STARTUP, wasErased }) as const;
export const setAppTheme = (appTheme: UserState['appTheme']) =>
  ({ type: UserActionType.SET_APP_THEME, appTheme }) as const;
export const protectWalletModalVisible = () => ({ type: UserActionType.PROTECT_WALLET_MODAL_VISIBLE }) as const;
export const protectWalletModalNotVisible = () => ({ type: UserActionType.PROTECT_WALLET_MODAL_NOT_VISIBLE }) as const;
export const setIsConnectionRemoved = (isConnectionRemoved: boolean) =>
  ({ type: UserActionType.SET_IS_CONNECTION_REMOVED, isConnectionRemoved }) as const;
export const setKusdConversionEducationSeen = (seen: boolean) =>
  ({ type: UserActionType.SET_KUSD_CONVERSION_EDUCATION_SEEN, seen }) as const;
export const setMoneyOnboardingSeen = (seen: boolean) =>
  ({ type: UserActionType.SET_MONEY_ONBOARDING_SEEN, seen }) as const;
/** Stores the number of completed steps of a stepper. */
export const setOnboardingStepperStep = (stepperId: string, step: number) =>
  ({ type: UserActionType.SET_ONBOARDING_STEPPER_STEP, stepperId, step }) as const;
