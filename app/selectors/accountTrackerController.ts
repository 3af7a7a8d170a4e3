import type { AccountsByChainId } from '@nembra/asset-views';
import type { Hex } from '@nembra/primitives';
import type { RootState } from '~/store/types';
import { selectSelectedInternalAccountFormattedAddress } from './accountsController';
import { getAccountTrackerControllerAccountsByChainId } from './assets/views';
import { keepEqualResult } from './createDeepEqualSelector';
import { selectEvmChainId } from './networkController';

const NO_ACCOUNTS: AccountsByChainId[Hex] = Object.freeze({});

/** Native balances in wei, by chain and checksummed account address. */
export const selectAccountsByChainId = keepEqualResult(getAccountTrackerControllerAccountsByChainId);

export const selectAccounts = keepEqualResult(
  (state: RootState) => selectAccountsByChainId(state)[selectEvmChainId(state)] ?? NO_ACCOUNTS,
);

export const selectAccountsLength = (state: RootState) => Object.keys(selectAccounts(state)).length;

export function selectAccountBalanceByChainId(state: RootState, chainId: Hex = selectEvmChainId(state)) {
  const address = selectSelectedInternalAccountFormattedAddress(state);
  return address ? selectAccountsByChainId(state)[chainId]?.[address] : undefined;
}
