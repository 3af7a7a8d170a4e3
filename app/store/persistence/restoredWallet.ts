import { isRecord } from '@nembra/primitives';
export const RESTORE_PERSISTED_WALLET_USER_STATE = 'RESTORE_PERSISTED_WALLET_USER_STATE';

/** The stored state has a wallet of which the user's own settings know nothing. */
export const restorePersistedWalletUserState = () => ({ type: RESTORE_PERSISTED_WALLET_USER_STATE }) as const;

/** Tells whether the persisted states, or what is left of them, hold a wallet. */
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
