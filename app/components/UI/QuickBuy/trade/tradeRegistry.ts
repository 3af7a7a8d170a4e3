import { hasTransactionType, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import type { PostTradeStatus } from '~/selectors/tradeStatus';

/** What is told of a trade once it has ended. */
export type QuickBuyTradeRecord = {
  mode: 'buy' | 'sell';
  /** The token that the sheet was about. */
  symbol: string;
  /** Where several trades were one, and not all of them may have failed. */
  failedTitle?: string;
  /** Of its transaction. */
  hash?: string;
  startTime: number;
  /** For the event that tells of a quick buy's end. */
  properties?: Record<string, string | number | undefined>;
  /** Where more than the one transaction tells how it has ended. */
  readStatus?(): PostTradeStatus;
};

const MOST_SETTLED = 50;
/** With what allows them: nobody wants to hear of an approval that they were not asked for. */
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

/** Belongs into a `finally`: else every later swap stays without a notice. */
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

/** It has been told of, and its notices stay withheld. */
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

/** Whether the sheet tells of a transaction by itself. */
export function isQuickBuyTransaction(
  transaction: Pick<TransactionMeta, 'id' | 'type' | 'nestedTransactions'>,
): boolean {
  const { id, nestedTransactions = [] } = transaction;
  if (tracked.has(id) || settled.has(id)) return true;
  if (!hasPendingQuickBuySubmission()) return false;
  return [transaction, ...nestedTransactions].some((one) => hasTransactionType(one, QUICK_BUY_TYPES));
}
