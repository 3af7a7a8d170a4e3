import { ADD_DEVICE_SCREENS } from '~/components/UI/AddDevice/routes';
import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { AccountBackupStep1 } from './backup/AccountBackupStep1';
import { AccountBackupStep1B } from './backup/AccountBackupStep1B';
import { ManualBackupStep1 } from './backup/ManualBackupStep1';
import { ManualBackupStep2 } from './backup/ManualBackupStep2';
import { SkipAccountSecurityModal } from './backup/SkipAccountSecurityModal';
import { WalletCreationError } from './error/WalletCreationError';
import { ImportFromSecretRecoveryPhrase } from './import/ImportFromSecretRecoveryPhrase';
import { Onboarding } from './landing/Onboarding';
import { OptinMetrics } from './metrics/OptinMetrics';
import { ChoosePassword } from './password/ChoosePassword';
import { OnboardingQuestionnaires } from './questionnaires/OnboardingQuestionnaires';
import { AccountAlreadyExists, AccountNotFound } from './social/AccountStatus';
import { OAuthRehydration } from './social/OAuthRehydration';
import { OnboardingSheet } from './social/OnboardingSheet';
import { DefaultSettings } from './success/DefaultSettings';
import { OnboardingSuccess } from './success/OnboardingSuccess';

const { ONBOARDING, SHEET } = RouteNames;

/** The screens from the landing page to a finished wallet. */
export const OnboardingNav = createStack({
  [ONBOARDING.ONBOARDING]: { getComponent: () => Onboarding },
  ChoosePassword: { getComponent: () => ChoosePassword },
  AccountAlreadyExists: { getComponent: () => AccountAlreadyExists },
  AccountNotFound: { getComponent: () => AccountNotFound },
  [ONBOARDING.ONBOARDING_OAUTH_REHYDRATE]: { getComponent: () => OAuthRehydration },
  [ONBOARDING.INTEREST_QUESTIONNAIRE]: { getComponent: () => OnboardingQuestionnaires },
  ManualBackupStep1: { getComponent: () => ManualBackupStep1 },
  ManualBackupStep2: { getComponent: () => ManualBackupStep2 },
  [ONBOARDING.IMPORT_FROM_SECRET_RECOVERY_PHRASE]: { getComponent: () => ImportFromSecretRecoveryPhrase },
  ...ADD_DEVICE_SCREENS,
  OptinMetrics: { getComponent: () => OptinMetrics },
  [ONBOARDING.WALLET_CREATION_ERROR]: { getComponent: () => WalletCreationError },
});

/** The backup of an existing, signed-in wallet. Screens that create a wallet must not be added here. */
export const SetPasswordFlow = createStack({
  AccountBackupStep1: { getComponent: () => AccountBackupStep1, options: { gestureEnabled: false } },
  AccountBackupStep1B: { getComponent: () => AccountBackupStep1B },
  ManualBackupStep1: { getComponent: () => ManualBackupStep1 },
  ManualBackupStep2: { getComponent: () => ManualBackupStep2 },
});

export const OnboardingSuccessStack = createStack({
  [ONBOARDING.SUCCESS]: { getComponent: () => OnboardingSuccess },
  [ONBOARDING.DEFAULT_SETTINGS]: { getComponent: () => DefaultSettings },
});

export const ONBOARDING_SHEETS: ScreenTable = {
  [SHEET.ONBOARDING_SHEET]: { getComponent: () => OnboardingSheet },
  [SHEET.SKIP_ACCOUNT_SECURITY_MODAL]: { getComponent: () => SkipAccountSecurityModal },
};
