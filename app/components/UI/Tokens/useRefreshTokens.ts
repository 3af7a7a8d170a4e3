import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { refreshTokens } from './util/refreshTokens';

/** Refreshes the selected account's balances and prices. */
export function useRefreshTokens(): () => Promise<void> {
  const configurations = useSelector(selectEvmNetworkConfigurationsByChainId);
  return useCallback(() => refreshTokens(configurations), [configurations]);
}

/** The same refresh, for callers that need only the home's balances. */
export function useBalanceRefresh(): { refreshBalance: () => Promise<void> } {
  return { refreshBalance: useRefreshTokens() };
}
