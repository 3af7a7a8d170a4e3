import { useSelector } from 'react-redux';
import { useLatestBalance } from '~/hooks/useLatestBalance';
import { selectBridgeBalanceRefreshKey, selectSourceToken } from '~/selectors/bridge';
import { BridgeQuoteDataProvider } from '../quote/BridgeQuoteDataProvider';
import { BridgeMarketViewContent } from './BridgeMarketViewContent';

/** The balance of the token to sell, read from its chain. */
export function useLatestSourceBalance() {
  const { address, decimals, chainId, balance } = useSelector(selectSourceToken) ?? {};
  const refreshKey = useSelector(selectBridgeBalanceRefreshKey);
  return useLatestBalance({ address, decimals, chainId, balance, refreshKey });
}

export function BridgeMarketView() {
  const latestSourceBalance = useLatestSourceBalance();
  return (
    <BridgeQuoteDataProvider latestSourceAtomicBalance={latestSourceBalance?.atomicBalance}>
      <BridgeMarketViewContent latestSourceBalance={latestSourceBalance} />
    </BridgeQuoteDataProvider>
  );
}
