import type { ActivityItem, ActivityStatus } from '@nembra/activity-formatting';
import { ARBITRUM_MAINNET_CHAIN_ID, getPerpsDisplaySymbol } from '@nembra/perps-controller';
import { TransactionType } from '@nembra/transaction-controller';
import { useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import type { ActivitySource } from '~/components/UI/Activity';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { selectPerpsNetwork } from '~/selectors/perpsController';
import { selectHasMoved } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { mergeOrderFills, transformFillsToTransactions } from '../history/transforms';
import type { PerpsTransaction } from '../history/types';
import { usePerpsTransactionHistory } from '../history/usePerpsTransactionHistory';
import { usePerpsLiveFills } from '../hooks/usePerpsLiveAccount';

const REFRESH_MS = 1_000;
const CHAIN_ID = `eip155:${Number(ARBITRUM_MAINNET_CHAIN_ID)}` as const;

const ORDER_STATUS: Record<NonNullable<PerpsTransaction['order']>['statusType'], ActivityStatus> = {
  filled: 'success',
  canceled: 'cancelled',
  pending: 'pending',
};

/** The selected account's trades, orders and funding payments for Activity. */
export function usePerpsActivityItems(): ActivitySource {
  const isEnabled = useSelector(selectPerpsEnabledFlag);
  // Testnet trades are not listed, as they move no real money.
  const isMainnet = useSelector(selectPerpsNetwork) === 'mainnet';
  const { error, fills, hasFundingMore, isFetchingMoreFunding, loadMoreFunding, refetch, transactions } =
    usePerpsTransactionHistory();
  const [pageCount, setPageCount] = useState(0);
  const { fills: liveFills } = usePerpsLiveFills({ throttleMs: REFRESH_MS });
  const trades = useMemo(() => transformFillsToTransactions(mergeOrderFills(fills, liveFills)), [fills, liveFills]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new list lets the next page load, even if the last page was empty
  const items = useMemo(
    () =>
      [...trades, ...transactions].flatMap(mapPerpsTransaction).sort((one, other) => other.timestamp - one.timestamp),
    [trades, transactions, pageCount],
  );
  // A failed request is only shown to users who have traded.
  const hasTraded = useSelector(
    (state: RootState) => error !== null && (items.length > 0 || selectHasMoved(state, PERPS_TYPES)),
  );
  if (!isEnabled || !isMainnet) return {};
  return {
    items,
    gap: hasTraded ? 'incomplete' : undefined,
    older: hasFundingMore
      ? {
          example: FUNDING_PAYMENT,
          isLoading: isFetchingMoreFunding,
          hasFailed: false,
          load: () => void loadMoreFunding().then(() => setPageCount((count) => count + 1)),
        }
      : undefined,
    refresh: () => refetch({ force: true }),
  };
}

const PERPS_TYPES = [
  TransactionType.perpsDeposit,
  TransactionType.perpsDepositAndOrder,
  TransactionType.perpsWithdraw,
] as const;

/** An example of the items that load in pages, which are only funding payments. */
const FUNDING_PAYMENT: ActivityItem = {
  type: 'perpsFunding',
  chainId: CHAIN_ID,
  status: 'success',
  timestamp: 0,
  raw: { type: 'perpsTransaction', data: { type: 'funding' } },
  data: {},
};

/** Returns nothing for deposits and withdrawals: Activity lists them from the wallet's own transactions. */
export function mapPerpsTransaction(transaction: PerpsTransaction): ActivityItem[] {
  const { asset, id, kind, order, timestamp, title, type } = transaction;
  if (type === 'deposit' || type === 'withdrawal') return [];
  return [
    {
      type: kind ?? 'perpsFunding',
      chainId: CHAIN_ID,
      status: order ? ORDER_STATUS[order.statusType] : 'success',
      timestamp,
      id: `perps-${id}-${timestamp}`,
      raw: { type: 'perpsTransaction', data: { ...transaction, type } },
      keywords: `${title} ${getPerpsDisplaySymbol(asset)}`,
      data: {},
    },
  ];
}
