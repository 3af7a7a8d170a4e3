/**
 * vault-lost: the vault's file is damaged and has no backup. social-vault-lost: the same, but the social login has one.
 * disk-full: the start had to write data and could not.
 */
export type StartupFailure = 'vault-lost' | 'social-vault-lost' | 'disk-full' | 'other';

export type UserState = {
  /** Whether there is a wallet. False again once it is erased. */
  existingUser: boolean;
  /** True while the wallet is being erased. If the app ends meanwhile, the next start continues. */
  isErasing: boolean;
  passwordSet: boolean;
  seedphraseBackedUp: boolean;
  userLoggedIn: boolean;
  /** Whether the Engine's services can be used. Not persisted. */
  appServicesReady: boolean;
  /** Why the wallet could not start; the user can try again. Not persisted. */
  startupFailure: StartupFailure | null;
  /** `os` follows the phone's theme. */
  appTheme: 'os' | 'light' | 'dark';
  protectWalletModalVisible: boolean;
  protectWalletModalSeen: boolean;
  isConnectionRemoved: boolean;
  kusdConversionEducationSeen: boolean;
  moneyOnboardingSeen: boolean;
  /** Completed steps by stepper. */
  onboardingSteppers: Record<string, number>;
};
