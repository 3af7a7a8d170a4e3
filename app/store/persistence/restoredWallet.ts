import { isRecord } from '@nembra/primitives';
export const RESTORE_PERSISTED_WALLET_USER_STATE = 'RESTORE_PERSISTED_WALLET_USER_STATE';

/** For a stored wallet whose user's settings are lost. Nothing dispatches it yet. */
export const restorePersistedWalletUserState = () => ({ type: RESTORE_PERSISTED_WALLET_USER_STATE }) as const;

/** Whether the stored states contain a wallet, even if parts of them are missing. */
export function hasRestoredWallet(engineState: unknown): boolean {
  const backgroundState = memberOf(engineState, 'backgroundState');
  const vault = memberOf(memberOf(backgroundState, 'KeyringController'), 'vault');
  const internalAccounts = memberOf(memberOf(backgroundState, 'AccountsController'), 'internalAccounts');
  const accounts = memberOf(internalAccounts, 'accounts');
  return (typeof vault === 'string' && vault !== '') || (isRecord(accounts) && Object.keys(accounts).length > 0);
}

function memberOf(value: unknown, name: string): unknown {
  return isRecord(value) ? value[name] : undefined;
}
