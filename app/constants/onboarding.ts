/** How a wallet came about. Reports are built on the values of this module: never change one. */
export const AccountType = { Nembra: 'nembra', Imported: 'imported' } as const;
export type AccountType = (typeof AccountType)[keyof typeof AccountType];

export const OnboardingMethod = { Srp: 'srp' } as const;

/** The road that has led to the success screen. */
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

/** The route parameter that names where the user came from, and its values. */
export const PREVIOUS_SCREEN = 'previous_screen';
export const ONBOARDING = 'onboarding';
export const PROTECT = 'protect';

export const OnboardingScreenIds = { CHOOSE_PASSWORD: 'choose_pw', IMPORT_SRP: 'import_srp' } as const;
export type OnboardingScreenId = (typeof OnboardingScreenIds)[keyof typeof OnboardingScreenIds];

export const OnboardingCtaIds = { CREATE_WALLET: 'create_wallet', IMPORT_WALLET: 'import_wallet' } as const;
export type OnboardingCtaId = (typeof OnboardingCtaIds)[keyof typeof OnboardingCtaIds];
