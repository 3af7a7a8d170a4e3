import type { AreaRoutes } from './AreaRoutes';
import type { NestedTarget } from './index';

const names = {
  MODAL: {
    DELETE_WALLET: 'ModalDeleteWallet',
  },
  ONBOARDING: {
    ROOT_NAV: 'OnboardingRootNav',
    NAV: 'OnboardingNav',
    ONBOARDING: 'Onboarding',
    HOME_NAV: 'OnboardingHomeNav',
    LOGIN: 'OnboardingLogin',
    REHYDRATE: 'OnboardingRehydrate',
    ONBOARDING_OAUTH_REHYDRATE: 'OnboardingOauthRehydrate',
    IMPORT_FROM_SECRET_RECOVERY_PHRASE: 'OnboardingImportFromSecretRecoveryPhrase',
    INTEREST_QUESTIONNAIRE: 'OnboardingInterestQuestionnaire',
    SUCCESS_FLOW: 'OnboardingSuccessFlow',
    SUCCESS: 'OnboardingSuccess',
    DEFAULT_SETTINGS: 'OnboardingDefaultSettings',
    WALLET_CREATION_ERROR: 'OnboardingWalletCreationError',
  },
  SHEET: {
    ADD_DEVICE_VERIFICATION_CODE: 'SheetAddDeviceVerificationCode',
    ONBOARDING_SHEET: 'SheetOnboardingSheet',
    SEEDPHRASE_MODAL: 'SheetSeedphraseModal',
    SKIP_ACCOUNT_SECURITY_MODAL: 'SheetSkipAccountSecurityModal',
  },
  VAULT_RECOVERY: {
    ROOT: 'VaultRecoveryRoot',
    MIGRATION_ERROR: 'VaultRecoveryMigrationError',
    RESTORE_WALLET: 'VaultRecoveryRestoreWallet',
    WALLET_RESTORED: 'VaultRecoveryWalletRestored',
    WALLET_RESET_NEEDED: 'VaultRecoveryWalletResetNeeded',
  },
} as const;

const literals = [
  'AccountAlreadyExists',
  'AccountBackupStep1',
  'AccountBackupStep1B',
  'AccountNotFound',
  'AddDeviceToWallet',
  'ChoosePassword',
  'ManualBackupStep1',
  'ManualBackupStep2',
  'ManualBackupStep3',
  'OptinMetrics',
  'SetPasswordFlow',
] as const;

type Params = {
  [names.MODAL.DELETE_WALLET]: { isResetWallet?: boolean; device?: { label: string; unlock: () => void } } | undefined;
  [names.ONBOARDING.ROOT_NAV]: NestedTarget | undefined;
  [names.ONBOARDING.ONBOARDING]:
    | { onboardingType?: string; existing?: string; delete?: boolean; showErrorReportSentToast?: boolean }
    | undefined;
  [names.ONBOARDING.LOGIN]: { locked?: boolean } | undefined;
  [names.ONBOARDING.REHYDRATE]: { isSeedlessPasswordOutdated?: boolean; failure?: unknown } | undefined;
  /** Never pass the recovery phrase as a parameter: the screen reads it from the sync. */
  [names.ONBOARDING.IMPORT_FROM_SECRET_RECOVERY_PHRASE]: { initialStep?: number; qrSyncImport?: boolean } | undefined;
  [names.VAULT_RECOVERY.MIGRATION_ERROR]: { isDamage?: boolean } | undefined;
  [names.VAULT_RECOVERY.RESTORE_WALLET]: { previousScreen?: string } | undefined;
};

export const onboardingRouteNames: AreaRoutes<typeof names, Params, typeof literals> = { names, literals };
