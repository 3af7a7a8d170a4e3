/** vault-lost: the file of the keys is damaged and has no backup. disk-full: something had to be written first. */
export type StartupFailure = 'vault-lost' | 'disk-full' | 'other';

export type UserState = {
  /** This install has had a wallet. */
  existingUser: boolean;
  /** The wallet is being erased. An app that was ended meanwhile goes on with it at its next start. */
  isErasing: boolean;
  passwordSet: boolean;
  seedphraseBackedUp: boolean;
  userLoggedIn: boolean;
  /** The running wallet may be used. Not kept. */
  appServicesReady: boolean;
  /** Why the wallet could not be started; the user may ask for another attempt. Not kept. */
  startupFailure: StartupFailure | null;
  /** `os` follows the phone. */
  appTheme: 'os' | 'light' | 'dark';
  protectWalletModalVisible: boolean;
  protectWalletModalSeen: boolean;
  isConnectionRemoved: boolean;
  kusdConversionEducationSeen: boolean;
  moneyOnboardingSeen: boolean;
  /** Completed steps by stepper. */
  onboardingSteppers: Record<string, number>;
};
