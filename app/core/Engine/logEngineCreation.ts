/*
 * Writes one log entry for an Engine from the state it is given, reducing each state to a boolean
 * before it reaches the logger.
 */
import { AppLogger } from '~/util/logger';
import type { PersistedState } from './types';

/** Logs which states an Engine was built from, never what they contain. */
export function logEngineCreation(
  initialState: PersistedState | undefined,
  keyringStateFromBackup: PersistedState['KeyringController'],
): void {
  // An empty object counts as no state, so `{}` and `undefined` log the same message.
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
