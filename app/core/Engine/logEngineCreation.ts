import { AppLogger } from '~/util/logger';
import type { PersistedState } from './types';

/** Notes from what an Engine was built: whether the states were there, never what they hold. */
export function logEngineCreation(
  initialState: PersistedState | undefined,
  keyringStateFromBackup: PersistedState['KeyringController'],
): void {
  if (!initialState || Object.keys(initialState).length === 0) {
    AppLogger.log('Engine initialized with empty state', { keyringStateFromBackup: Boolean(keyringStateFromBackup) });
    return;
  }
  AppLogger.log('Engine initialized with non-empty state', {
    hasAccountsState: Boolean(initialState.AccountsController),
    hasKeyringState: Boolean(initialState.KeyringController),
    keyringStateFromBackup: Boolean(keyringStateFromBackup),
  });
}
