import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { selectChainId, selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { refreshTokens } from './util/refreshTokens';

/** Refreshes the selected account's balances and prices. */
export function useRefreshTokens(): () => Promise<void> {
  const evmNetworkConfigurationsByChainId = useSelector(selectEvmNetworkConfigurationsByChainId);
  const chainId = useSelector(selectChainId);
  const isSolanaSelected = chainId.startsWith('solana:');
  const selectedAccountId = useSelector((state: RootState) =>
    isSolanaSelected ? selectSelectedInternalAccountByScope(state)(chainId)?.id : undefined,
  );
  return useCallback(
    () => refreshTokens({ isSolanaSelected, evmNetworkConfigurationsByChainId, selectedAccountId }),
    [isSolanaSelected, evmNetworkConfigurationsByChainId, selectedAccountId],
  );
}

/** The same refresh, for callers that need only the home's balances. */
export function useBalanceRefresh(): { refreshBalance: () => Promise<void> } {
  return { refreshBalance: useRefreshTokens() };
}
