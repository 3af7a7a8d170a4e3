/*
 * Finds the selected account for the chain's scope and formats its address.
 */
import type { CaipChainId } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { getFormattedAddressFromInternalAccount } from '~/selectors/accountsController';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';

/** The full address that receives purchases on a chain. */
export function useRampAccountAddress(chainId: CaipChainId | undefined): string | null {
  const selectAccount = useSelector(selectSelectedInternalAccountByScope);
  const account = chainId ? selectAccount(chainId) : undefined;
  // A missing chain id and a chain without a matching account both give null, so callers need a
  // single check.
  return account?.address ? getFormattedAddressFromInternalAccount(account) : null;
}
