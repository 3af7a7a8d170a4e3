import { type AccountsControllerState, getDefaultAccountsControllerState } from '@nembra/accounts-controller';
import { type InternalAccount, toFormattedAddress } from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';

const NO_ACCOUNTS_STATE: AccountsControllerState = getDefaultAccountsControllerState();

const selectAccountsControllerState = (state: RootState) =>
  state.engine.backgroundState.AccountsController ?? NO_ACCOUNTS_STATE;

/** All accounts by id, including the money account. */
export const selectInternalAccountsById = (state: RootState) =>
  selectAccountsControllerState(state).internalAccounts.accounts;

export const selectInternalAccounts = createSelector([selectInternalAccountsById], (accounts) =>
  Object.values(accounts),
);

export function selectSelectedInternalAccount(state: RootState): InternalAccount | undefined {
  const { accounts, selectedAccount } = selectAccountsControllerState(state).internalAccounts;
  return accounts[selectedAccount];
}

export const selectSelectedInternalAccountAddress = (state: RootState) => selectSelectedInternalAccount(state)?.address;

/** The selected account's address, formatted for display. */
export const selectSelectedInternalAccountFormattedAddress = createSelector(
  [selectSelectedInternalAccount],
  (account) => account && getFormattedAddressFromInternalAccount(account),
);

export function getFormattedAddressFromInternalAccount({ address }: Pick<InternalAccount, 'address'>): string {
  return toFormattedAddress(address);
}
