import { correctedNow } from '@nembra/controller-host';
import {
  ensureError,
  PERPS_TRANSACTIONS_HISTORY_CONSTANTS,
  type PerpsFundingRecord,
  type PerpsOrderFill,
  type PerpsUserHistoryItem,
} from '@nembra/perps-controller';
import { useCallback, useEffect, useRef, useState } from 'react';
import { getPerpsController, getStreamManagerInstance } from '~/core/Perps';
import { DevLogger } from '~/util/logger';
import { useTraderKey } from '../frame/useLeaveOnSwitch';
import { usePerpsConnectionState } from '../hooks/usePerpsConnectionState';
import {
  removeDuplicates,
  sumFilledSizes,
  transformFundingToTransactions,
  transformOrdersToTransactions,
  transformUserHistoryToTransactions,
} from './transforms';
import type { PerpsTransaction } from './types';

const { DEFAULT_FUNDING_HISTORY_DAYS, FUNDING_HISTORY_PAGE_WINDOW_DAYS } = PERPS_TRANSACTIONS_HISTORY_CONSTANTS;
const DAY_MS = 86_400_000;
const WINDOW_MS = FUNDING_HISTORY_PAGE_WINDOW_DAYS * DAY_MS;
const ALL_MS = DEFAULT_FUNDING_HISTORY_DAYS * DAY_MS;

type Loaded = {
  scope: string;
  transactions: readonly PerpsTransaction[];
  fills: readonly PerpsOrderFill[];
  /** Deposits and withdrawals. Absent until the exchange has sent them. */
  ledger?: readonly PerpsUserHistoryItem[];
};

const NOTHING: Omit<Loaded, 'scope'> = { transactions: [], fills: [] };
const readScope = () => getStreamManagerInstance().getAccountScope() ?? '';

/** The account's history at the exchange: trades as fills, everything else as rows. */
export function usePerpsTransactionHistory(accountId?: string) {
  const [loaded, setLoaded] = useState<Loaded>();
  const [isLoading, setLoading] = useState(true);
  const [error, setError] = useState<string | null>(null);
  const [hasFundingMore, setHasFundingMore] = useState(false);
  const [isFetchingMoreFunding, setFetchingMore] = useState(false);
  const cursor = useRef<number>(undefined);
  const generation = useRef(0);
  const latestReload = useRef(0);
  const isPaging = useRef(false);

  const refetch = useCallback(
    async ({ force = false }: { force?: boolean } = {}) => {
      const own = ++latestReload.current;
      const scope = readScope();
      // The account may be switched or a newer reload started before the answer arrives.
      const isCurrent = () => own === latestReload.current && scope === readScope();
      setLoading(true);
      setError(null);
      try {
        const controller = getPerpsController();
        if (!controller) throw new Error('PerpsController not available');
        const provider = controller.getActiveProviderOrNull();
        if (!provider) return;
        const options = { forceRefresh: force };
        const account = accountId ? { accountId } : {};
        const [fills, orders, funding, history] = await Promise.all([
          controller.getOrderFills({ ...account, aggregateByTime: false }, options),
          controller.getOrders(account, options),
          controller.getFunding(account, options),
          provider.getUserHistory({ ...account, mustBeComplete: true }).catch(() => undefined),
        ]);
        if (!isCurrent()) return;
        const typeOf = new Map(orders.map(({ orderId, detailedOrderType }) => [orderId, detailedOrderType]));
        const named = fills.map((fill) => ({ ...fill, detailedOrderType: typeOf.get(fill.orderId) }));
        setLoaded((before) => {
          // If deposits cannot be read now, the known ones stay.
          const ledger = history ?? (before?.scope === scope ? before.ledger : undefined);
          const transactions = removeDuplicates([
            ...transformOrdersToTransactions(orders, sumFilledSizes(fills)),
            ...transformFundingToTransactions(funding),
            ...transformUserHistoryToTransactions(ledger ?? []),
          ]);
          return { scope, transactions, fills: named, ledger };
        });
        cursor.current = correctedNow() - WINDOW_MS;
        generation.current++;
        // Funding is only paid on positions.
        setHasFundingMore(fills.length > 0);
      } catch (failure) {
        if (!isCurrent()) return;
        const message = ensureError(failure).message || 'Failed to fetch transaction history';
        DevLogger.log('Error fetching transaction history:', message);
        setError(message);
      } finally {
        if (own === latestReload.current) setLoading(false);
      }
    },
    [accountId],
  );

  const loadMoreFunding = useCallback(async () => {
    const provider = getPerpsController()?.getActiveProviderOrNull();
    const endTime = cursor.current;
    if (!hasFundingMore || isPaging.current || !provider || endTime === undefined) return;
    const oldest = correctedNow() - ALL_MS;
    const ofReload = generation.current;
    const scope = readScope();
    isPaging.current = true;
    setFetchingMore(true);
    try {
      let older: PerpsFundingRecord[] = [];
      let end = endTime;
      // A month without a position is not the end of the history, and a list asks again only once it has grown.
      while (older.length === 0 && end > oldest) {
        const startTime = Math.max(end - WINDOW_MS, oldest);
        older = await provider.getFunding({ ...(accountId && { accountId }), startTime, endTime: end });
        if (ofReload !== generation.current || scope !== readScope()) return;
        const data = { count: older.length, newCursor: startTime };
        DevLogger.log('[PERPS-FUNDING] loadMoreFunding: older records loaded', data);
        end = startTime;
        cursor.current = end;
      }
      if (end <= oldest) setHasFundingMore(false);
      if (older.length === 0) return;
      const rows = transformFundingToTransactions(older);
      setLoaded((now) => now && { ...now, transactions: removeDuplicates([...now.transactions, ...rows]) });
    } catch (failure) {
      const { message } = ensureError(failure);
      DevLogger.log('[PERPS-FUNDING] loadMoreFunding error:', message);
      if (ofReload !== generation.current || scope !== readScope()) return;
      setHasFundingMore(false);
      // Without it, the list would look complete.
      setError(message);
    } finally {
      isPaging.current = false;
      setFetchingMore(false);
    }
  }, [accountId, hasFundingMore]);

  // Nothing can be read before the connection is open, and each account has its own history.
  const { isInitialized } = usePerpsConnectionState();
  const trader = useTraderKey();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the function reads the account itself.
  useEffect(() => void refetch(), [refetch, isInitialized, trader]);

  const { transactions, fills, ledger } = loaded?.scope === readScope() ? loaded : NOTHING;
  return {
    transactions,
    fills,
    isMoneyKnown: ledger !== undefined,
    isLoading: isLoading || !isInitialized,
    error,
    refetch,
    loadMoreFunding,
    hasFundingMore,
    isFetchingMoreFunding,
  };
}
