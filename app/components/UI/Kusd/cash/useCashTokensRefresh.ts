/*
 * Supplies a refresh flag and its handler: onRefresh raises the flag, refreshes tokens with the
 * EVM network configurations and lowers the flag again.
 */
import { useCallback, useState } from 'react';
import { useSelector } from 'react-redux';
import { performEvmTokenRefresh } from '~/components/UI/Tokens';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { AppLogger } from '~/util/logger';

export function useCashTokensRefresh() {
  const configurations = useSelector(selectEvmNetworkConfigurationsByChainId);
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = useCallback(async () => {
    setRefreshing(true);
    // A failure is logged and not rethrown, so onRefresh still resolves and the flag still falls.
    try {
      await performEvmTokenRefresh(configurations);
    } catch (error) {
      AppLogger.error(error, 'useCashTokensRefresh: refresh failed');
    } finally {
      setRefreshing(false);
    }
  }, [configurations]);
  return { refreshing, onRefresh };
}
