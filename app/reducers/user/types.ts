export const AppThemeKey = { os: 'os', light: 'light', dark: 'dark' } as const;
export type AppThemeKey = (typeof AppThemeKey)[keyof typeof AppThemeKey];

export type UserState = {
  /** This install has had a wallet. */
  existingUser: boolean;
  passwordSet: boolean;
  seedphraseBackedUp: boolean;
  userLoggedIn: boolean;
  /** The running wallet may be used. Not kept. */
  appServicesReady: boolean;
  appTheme: AppThemeKey;
  protectWalletModalVisible: boolean;
  isConnectionRemoved: boolean;
  kusdConversionEducationSeen: boolean;
  moneyOnboardingSeen: boolean;
  /** Completed steps by stepper. */
  onboardingSteppers: Record<string, number>;
};
