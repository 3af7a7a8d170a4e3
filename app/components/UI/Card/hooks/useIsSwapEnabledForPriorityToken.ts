import { cardNetworkInfos } from '@nembra/card-controller';
import { isSameAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { selectIsCardAuthenticated } from '~/selectors/cardController';

/** Whether a swap can bring more of the token that the card spends, to the account that holds it. */
export function useIsSwapEnabledForPriorityToken(walletAddress: string | undefined): boolean {
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const selectByScope = useSelector(selectSelectedInternalAccountByScope);
  const accounts = useSelector(selectInternalAccounts);
  if (!isAuthenticated) return true;
  if (!walletAddress) return false;
  const evmAccount = selectByScope('eip155:0');
  return (
    (evmAccount !== undefined && isSameAddress(evmAccount.address, walletAddress)) ||
    selectByScope(cardNetworkInfos.solana.caipChainId)?.address === walletAddress ||
    accounts.some(({ address }) => isSameAddress(address, walletAddress))
  );
}
