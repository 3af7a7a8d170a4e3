/*
 * Maps the login's route names to their components, in one table for screens and one for sheets.
 * The recovery steps share a stack of their own, which is mounted under VAULT_RECOVERY.ROOT. When
 * a social login prevents an unlock, useUnlock by default replaces the current screen with
 * REHYDRATE.
 */
import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { Login } from './Login';
import { MigrationError } from './recovery/MigrationError';
import { RestoreWallet } from './recovery/RestoreWallet';
import { WalletResetNeeded } from './recovery/WalletResetNeeded';
import { WalletRestored } from './recovery/WalletRestored';
import { ForgotPasswordModal } from './reset/ForgotPasswordModal';
import { Rehydrate } from './social/Rehydrate';

/**
 * MIGRATION_ERROR is not a step of this stack. It stands beside it in LOGIN_SCREENS, so it opens
 * without the root route around it.
 */
const VaultRecoveryFlow = createStack(
  {
    [RouteNames.VAULT_RECOVERY.RESTORE_WALLET]: { getComponent: () => RestoreWallet },
    [RouteNames.VAULT_RECOVERY.WALLET_RESTORED]: { getComponent: () => WalletRestored },
    [RouteNames.VAULT_RECOVERY.WALLET_RESET_NEEDED]: { getComponent: () => WalletResetNeeded },
  },
  { presentation: 'card' },
);

export const LOGIN_SCREENS: ScreenTable = {
  [RouteNames.ONBOARDING.LOGIN]: { getComponent: () => Login, options: { animation: 'fade' } },
  [RouteNames.ONBOARDING.REHYDRATE]: { getComponent: () => Rehydrate, options: { animation: 'fade' } },
  [RouteNames.VAULT_RECOVERY.ROOT]: { getComponent: () => VaultRecoveryFlow },
  [RouteNames.VAULT_RECOVERY.MIGRATION_ERROR]: { getComponent: () => MigrationError },
};

export const LOGIN_SHEETS: ScreenTable = {
  [RouteNames.MODAL.DELETE_WALLET]: { getComponent: () => ForgotPasswordModal },
};
