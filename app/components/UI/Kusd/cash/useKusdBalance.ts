import { isSameHex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectKusdHoldings } from '~/selectors/kusd';

/** The selected account's kUSD on all chains together. */
export function useKusdBalance() {
  const holdings = useSelector(selectKusdHoldings);
  return {
    holdings,
    hasKusdBalanceOnAnyChain: holdings.length > 0,
    hasKusdBalanceOnChain: (chainId: string) => holdings.some((holding) => isSameHex(holding.chainId, chainId)),
    /** In the user's currency. */
    fiatBalanceAggregated: holdings.reduce((sum, { fiat }) => sum + fiat, 0),
  };
}
