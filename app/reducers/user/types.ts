export type UserState = {
  /** This install has had a wallet. */
  existingUser: boolean;
  passwordSet: boolean;
  seedphraseBackedUp: boolean;
  userLoggedIn: boolean;
  /** The running wallet may be used. Not kept. */
  appServicesReady: boolean;
  /** The wallet could not be started; the user may ask for another attempt. Not kept. */
  startupFailed: boolean;
  /** `os` follows the phone. */
  appTheme: 'os' | 'light' | 'dark';
  protectWalletModalVisible: boolean;
  isConnectionRemoved: boolean;
  kusdConversionEducationSeen: boolean;
  moneyOnboardingSeen: boolean;
  /** Completed steps by stepper. */
  onboardingSteppers: Record<string, number>;
};
