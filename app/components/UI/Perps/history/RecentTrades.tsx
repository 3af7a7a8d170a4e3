import { SectionDivider, SectionHeader, TextButton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { usePerpsNavigation } from '../frame/usePerpsNavigation';
import { usePerpsLiveFills } from '../hooks/usePerpsLiveAccount';
import { PerpsTransactionsSelectorsIDs as ids } from '../testIds';
import { navigateToPerpsTransactionDetails } from './navigateToPerpsTransactionDetails';
import { PerpsTransactionItem } from './PerpsTransactionItem';
import { transformFillsToTransactions } from './transforms';
import type { PerpsTransaction } from './types';

const MOST = 3;

/** The account's latest trades, in one market or in all. */
export function useRecentTrades(symbol?: string): { trades: readonly PerpsTransaction[]; isLoading: boolean } {
  const { fills, isInitialLoading } = usePerpsLiveFills({ throttleMs: 1_000 });
  const trades = useMemo(() => {
    const shown = symbol ? fills.filter((fill) => fill.symbol === symbol) : fills;
    return transformFillsToTransactions(shown)
      .sort((one, other) => other.timestamp - one.timestamp)
      .slice(0, MOST);
  }, [fills, symbol]);
  return { trades, isLoading: isInitialLoading };
}

export function PerpsTradeRows({ trades }: { trades: readonly PerpsTransaction[] }) {
  const navigation = useNavigation<NavigationReference>();
  return trades.map((trade) => (
    <PerpsTransactionItem
      key={trade.id}
      transaction={trade}
      onPress={(transaction) => navigateToPerpsTransactionDetails(navigation, transaction)}
    />
  ));
}

/** The account's trades in a market, with a title. Renders nothing without trades. */
export function PerpsMarketTradesList({ symbol }: { symbol: string }) {
  const { navigateToTransactions } = usePerpsNavigation();
  const { trades } = useRecentTrades(symbol);
  if (trades.length === 0) return null;
  return (
    <>
      <SectionDivider />
      <SectionHeader
        title={strings('perps.transactions.in_market')}
        endAccessory={<TextButton onPress={navigateToTransactions}>{strings('perps.home.see_all')}</TextButton>}
        testID={ids.MARKET_TRADES}
      />
      <PerpsTradeRows trades={trades} />
    </>
  );
}
