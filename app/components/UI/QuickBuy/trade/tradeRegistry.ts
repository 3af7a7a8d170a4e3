import { hasTransactionType, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import type { PostTradeStatus } from '~/selectors/tradeStatus';

/** The data for the toast that reports a trade's result. */
export type QuickBuyTradeRecord = {
  mode: 'buy' | 'sell';
  /** The token that the sheet was for. */
  symbol: string;
  /** The title after a failure of several trades together, of which some may have succeeded. */
  failedTitle?: string;
  /** The transaction's hash. */
  hash?: string;
  startTime: number;
  /** Analytics properties for the event at the end of a quick buy. */
  properties?: Record<string, string | number | undefined>;
  /** Needed if the result depends on more than one transaction. */
  readStatus?(): PostTradeStatus;
};

const MOST_SETTLED = 50;
/** Approvals are included, because the user did not ask for them and needs no notification about them. */
const QUICK_BUY_TYPES = [
  TransactionType.batch,
  TransactionType.swap,
  TransactionType.bridge,
  TransactionType.swapApproval,
  TransactionType.bridgeApproval,
];
const NONE: readonly string[] = [];

const tracked = new Map<string, QuickBuyTradeRecord>();
const settled = new Set<string>();
let pendingSubmissions = 0;

export function beginQuickBuySubmission(): void {
  pendingSubmissions += 1;
}

/** Must be called in a `finally`, or all later swaps would get no notifications. */
export function endQuickBuySubmission(): void {
  pendingSubmissions = Math.max(0, pendingSubmissions - 1);
}

export const hasPendingQuickBuySubmission = (): boolean => pendingSubmissions > 0;

export function trackQuickBuyTrade(id: string, record: QuickBuyTradeRecord): void {
  tracked.set(id, record);
}

export const getTrackedQuickBuyTrade = (id: string): QuickBuyTradeRecord | undefined => tracked.get(id);
export const getTrackedQuickBuyTradeIds = (): readonly string[] => (tracked.size > 0 ? [...tracked.keys()] : NONE);

export function untrackQuickBuyTrade(id: string): void {
  tracked.delete(id);
  settled.delete(id);
}

/** The result has been shown. The usual notifications of this trade stay off. */
export function markQuickBuyTradeSettled(id: string): void {
  tracked.delete(id);
  settled.delete(id);
  settled.add(id);
  const [oldest] = settled;
  if (settled.size > MOST_SETTLED && oldest !== undefined) settled.delete(oldest);
}

export function clearSettledQuickBuyTrades(): void {
  settled.clear();
}

/** Whether the sheet reports this transaction itself. */
export function isQuickBuyTransaction(
  transaction: Pick<TransactionMeta, 'id' | 'type' | 'nestedTransactions'>,
): boolean {
  const { id, nestedTransactions = [] } = transaction;
  if (tracked.has(id) || settled.has(id)) return true;
  if (!hasPendingQuickBuySubmission()) return false;
  return [transaction, ...nestedTransactions].some((one) => hasTransactionType(one, QUICK_BUY_TYPES));
}
