import {
  HeaderStandard,
  Screen,
  Spinner,
  TabEmptyState,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { ARBITRUM_MAINNET_CHAIN_ID, PERPS_TRANSACTIONS_HISTORY_CONSTANTS } from '@nembra/perps-controller';
import { isSameAddress } from '@nembra/primitives';
import { TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useMemo, useState } from 'react';
import { RefreshControl, View } from 'react-native';
import { useSelector } from 'react-redux';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { ACTIVITY_DETAIL_EVENTS, TransactionDetailLocation } from '~/components/UI/Activity';
import { MonetizedPrimitive } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPerpsNetwork } from '~/selectors/perpsController';
import { selectTransactions } from '~/selectors/transactionController';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { formatDateSection, handlePerpsError } from '~/util/perps';
import { usePerpsLiveFills } from '../hooks/usePerpsLiveAccount';
import { PerpsRowPlaceholder } from '../markets/PerpsRowPlaceholder';
import { PerpsTransactionsSelectorsIDs as ids } from '../testIds';
import { navigateToPerpsTransactionDetails } from './navigateToPerpsTransactionDetails';
import { PerpsTransactionItem } from './PerpsTransactionItem';
import {
  mergeOrderFills,
  transformFillsToTransactions,
  transformWithdrawalRequestsToTransactions,
  walletPerpsWithdrawalsToRequests,
} from './transforms';
import type { PerpsTransaction } from './types';
import { usePerpsTransactionHistory } from './usePerpsTransactionHistory';

const PERPS_BALANCE_CHAIN_ID = `eip155:${ARBITRUM_MAINNET_CHAIN_ID}`;
const { FLASH_LIST_DRAW_DISTANCE, FLASH_LIST_SCROLL_EVENT_THROTTLE } = PERPS_TRANSACTIONS_HISTORY_CONSTANTS;

const TABS = ['trades', 'orders', 'funding', 'money'] as const;
type Tab = (typeof TABS)[number];

const TYPES: Record<Tab, readonly string[]> = {
  trades: ['trade'],
  orders: ['order'],
  funding: ['funding'],
  money: ['deposit', 'withdrawal'],
};

type Row = { key: string; day: string } | { key: string; transaction: PerpsTransaction };

/** Sorts newest first and adds a header for each day. */
function groupByDay(transactions: readonly PerpsTransaction[]): Row[] {
  const sorted = [...transactions].sort((one, other) => other.timestamp - one.timestamp);
  let last = '';
  return sorted.flatMap((transaction): Row[] => {
    const day = formatDateSection(transaction.timestamp);
    const row = { key: `${transaction.id}-${transaction.timestamp}`, transaction };
    if (day === last) return [row];
    last = day;
    return [{ key: `day-${day}-${transaction.timestamp}`, day }, row];
  });
}

function trackOpened({ type, depositWithdrawal }: PerpsTransaction): void {
  const properties = {
    transaction_type: `perps_${type}`,
    transaction_status: depositWithdrawal?.status ?? 'confirmed',
    location: TransactionDetailLocation.Home,
    chain_id_source: PERPS_BALANCE_CHAIN_ID,
    chain_id_destination: PERPS_BALANCE_CHAIN_ID,
    monetized_primitive: MonetizedPrimitive.Perps,
  };
  const event = AnalyticsEventBuilder.createEventBuilder(ACTIVITY_DETAIL_EVENTS.OPENED).addProperties(properties);
  analytics.trackEvent(event.build());
}

const NOT_SENT: readonly TransactionStatus[] = [TransactionStatus.unapproved, TransactionStatus.rejected];

/**
 * Withdrawals that arrive as another token. The exchange records them as transfers to another account, so they are read
 * from the wallet's transactions.
 */
function useExchangedWithdrawals(): PerpsTransaction[] {
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const isMainnet = useSelector(selectPerpsNetwork) === 'mainnet';
  const transactions = useSelector(selectTransactions);
  return useMemo(() => {
    const own = transactions.filter(
      ({ status, txParams, type }) =>
        type === TransactionType.perpsWithdraw &&
        isMainnet &&
        isSameAddress(txParams.from, address ?? '') &&
        !NOT_SENT.includes(status),
    );
    return transformWithdrawalRequestsToTransactions(walletPerpsWithdrawalsToRequests(own));
  }, [transactions, address, isMainnet]);
}

/** The account's whole history at the exchange. */
export function PerpsTransactionsView() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference & { goBack(): void }>();
  const [tab, setTab] = useState<Tab>('trades');
  const history = usePerpsTransactionHistory();
  const { fills: liveFills } = usePerpsLiveFills({ throttleMs: 1_000 });
  const { error, fills, hasFundingMore, isFetchingMoreFunding, isLoading, loadMoreFunding, refetch, transactions } =
    history;
  const isUnknown = error !== null || (tab === 'money' && !history.isMoneyKnown);
  const trades = useMemo(() => transformFillsToTransactions(mergeOrderFills(fills, liveFills)), [fills, liveFills]);
  const exchanged = useExchangedWithdrawals();
  const rows = useMemo(
    () => groupByDay([...trades, ...transactions, ...exchanged].filter(({ type }) => TYPES[tab].includes(type))),
    [trades, transactions, exchanged, tab],
  );
  // An empty list has no end that could be reached.
  const lacksFunding = tab === 'funding' && rows.length === 0 && hasFundingMore;
  const mustLoadFunding = lacksFunding && !isLoading && !isFetchingMoreFunding;
  useEffect(() => {
    if (mustLoadFunding) void loadMoreFunding();
  }, [mustLoadFunding, loadMoreFunding]);
  const open = (transaction: PerpsTransaction) => {
    trackOpened(transaction);
    navigateToPerpsTransactionDetails(navigation, transaction);
  };
  const failure =
    isUnknown && !isLoading ? (
      <TabEmptyState
        testID={ids.ERROR}
        twClassName="self-center py-12"
        description={handlePerpsError({ error })}
        actionButtonText={strings('perps.connection.retry')}
        onAction={() => void refetch({ force: true })}
      />
    ) : null;

  return (
    <Screen
      testID={ids.CONTAINER}
      isScrollable={false}
      hasGutter={false}
      header={<HeaderStandard title={strings('perps.transactions.title')} onBack={() => navigation.goBack()} />}
    >
      <TabsBar
        tabs={TABS.map((key) => ({
          key,
          label: strings(`perps.transactions.tabs.${key}`),
          testID: `${ids.TAB}${key}`,
        }))}
        activeIndex={TABS.indexOf(tab)}
        onTabPress={(index) => setTab(TABS[index] ?? tab)}
      />
      <RecycledList
        key={tab}
        data={rows}
        keyExtractor={({ key }) => key}
        getItemType={(row) => ('day' in row ? 'day' : 'transaction')}
        drawDistance={FLASH_LIST_DRAW_DISTANCE}
        scrollEventThrottle={FLASH_LIST_SCROLL_EVENT_THROTTLE}
        renderItem={({ item }) => (
          <View style={tw('px-6')}>
            {'day' in item ? (
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pb-1 pt-4">
                {item.day}
              </Text>
            ) : (
              <PerpsTransactionItem
                transaction={item.transaction}
                onPress={item.transaction.depositWithdrawal ? undefined : open}
              />
            )}
          </View>
        )}
        refreshControl={<RefreshControl refreshing={false} onRefresh={() => void refetch({ force: true })} />}
        // Shown above the list too: without the exchange's data, the list is incomplete.
        ListHeaderComponent={failure}
        onEndReached={tab === 'funding' ? () => void loadMoreFunding() : undefined}
        ListFooterComponent={
          isFetchingMoreFunding ? (
            <View style={tw('items-center py-4')}>
              <Spinner />
            </View>
          ) : null
        }
        ListEmptyComponent={
          failure ? null : (
            <View style={tw('px-6 pt-4')}>
              {isLoading || lacksFunding ? (
                <PerpsRowPlaceholder count={5} />
              ) : (
                <TabEmptyState description={strings(`perps.transactions.empty.${tab}`)} />
              )}
            </View>
          )
        }
      />
    </Screen>
  );
}
