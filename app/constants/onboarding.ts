/** How a wallet was created or restored. Never change a value in this module: analytics reports depend on them. */
export const AccountType = {
  Nembra: 'nembra',
  Imported: 'imported',
  NembraGoogle: 'nembra_google',
  NembraApple: 'nembra_apple',
  NembraTelegram: 'nembra_telegram',
  ImportedGoogle: 'imported_google',
  ImportedApple: 'imported_apple',
  ImportedTelegram: 'imported_telegram',
} as const;
export type AccountType = (typeof AccountType)[keyof typeof AccountType];

/** `isExisting` is true if the social account already had a wallet. */
export const getSocialAccountType = (provider: 'google' | 'apple' | 'telegram', isExisting: boolean): AccountType =>
  isExisting ? `imported_${provider}` : `nembra_${provider}`;

export const OnboardingMethod = { Srp: 'srp' } as const;

/** The flow that has led to the success screen. */
export const ONBOARDING_SUCCESS_FLOW = {
  BACKED_UP_SRP: 'backedUpSRP',
  NO_BACKED_UP_SRP: 'noBackedUpSRP',
  IMPORT_FROM_SEED_PHRASE: 'importFromSeedPhrase',
  SEEDLESS_ONBOARDING: 'seedlessOnboarding',
  SETTINGS_BACKUP: 'settingsBackup',
  REMINDER_BACKUP: 'reminderBackup',
} as const;
export type OnboardingSuccessFlow = (typeof ONBOARDING_SUCCESS_FLOW)[keyof typeof ONBOARDING_SUCCESS_FLOW];

export const WalletCreationErrorCtaType = {
  Retry: 'retry',
  SendErrorReport: 'send_error_report',
  ContactSupport: 'contact_support',
} as const;

/** The two views of the first backup step. */
export const SEED_PHRASE = 'seed_phrase';
export const CONFIRM_PASSWORD = 'confirm_password';

/** The route parameter with the previous screen, and its values. */
export const PREVIOUS_SCREEN = 'previous_screen';
export const ONBOARDING = 'onboarding';
export const PROTECT = 'protect';

export const OnboardingScreenIds = {
  CHOOSE_PASSWORD: 'choose_pw',
  IMPORT_SRP: 'import_srp',
  ACCOUNT_ALREADY_EXISTS: 'account_already_exists',
  ACCOUNT_NOT_FOUND: 'account_not_found',
  SOCIAL_REHYDRATE: 'social_rehydrate',
} as const;
export type OnboardingScreenId = (typeof OnboardingScreenIds)[keyof typeof OnboardingScreenIds];

export const OnboardingCtaIds = {
  CREATE_WALLET: 'create_wallet',
  IMPORT_WALLET: 'import_wallet',
  SOCIAL_LOGIN_GOOGLE: 'social_login_google',
  SOCIAL_LOGIN_APPLE: 'social_login_apple',
  SOCIAL_LOGIN_TELEGRAM: 'social_login_telegram',
} as const;
export type OnboardingCtaId = (typeof OnboardingCtaIds)[keyof typeof OnboardingCtaIds];
