/*
 * Decides which transaction notifications are withheld while a screen already shows a trade. The
 * count of visible screens comes first: at 0 nothing is withheld. Otherwise a transaction matches
 * by an id remembered from a finished submission or, while a submission runs, by its type. The
 * state belongs to the module, so all callers share it.
 */
import { ORIGIN_NEMBRA } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { registerNotificationSkipPredicate } from '~/core/NotificationManager';
import { isHardwareAccount } from '~/util/address';

const MOST_TRACKED = 50;
const BRIDGE_TYPES: readonly (string | undefined)[] = [
  TransactionType.bridgeApproval,
  TransactionType.bridge,
  TransactionType.swap,
  TransactionType.swapApproval,
];

let visibleSurfaceCount = 0;
/**
 * A count and not a flag, because submissions can overlap and the first to end must not lift the
 * suppression of the others.
 */
let suppressionDepth = 0;
let isRegistered = false;
const trackedIds = new Set<string>();

type SomeTransaction = Pick<TransactionMeta, 'id' | 'origin' | 'type'>;

/** Whether a transaction is one of the wallet's own swaps or bridges, or the approval for it. */
export const getIsBridgeTransaction = ({ origin, type }: Pick<TransactionMeta, 'origin' | 'type'>): boolean =>
  origin === ORIGIN_NEMBRA && BRIDGE_TYPES.includes(type);

export const isHardwareBridgeTransaction = (transaction: TransactionMeta): boolean =>
  getIsBridgeTransaction(transaction) && isHardwareAccount(transaction.txParams.from);

/** Call this when a screen shows the progress of a trade. The usual notifications about it are withheld meanwhile. */
export function showPostTradeNotificationSurface(): void {
  ensureNotificationSkipPredicateRegistered();
  visibleSurfaceCount += 1;
}

export function hidePostTradeNotificationSurface(): void {
  // Stops at 0. At -1, the next screen would only bring the count back to 0 and nothing would be
  // withheld.
  visibleSurfaceCount = Math.max(0, visibleSurfaceCount - 1);
}

export async function withPostTradeNotificationSuppression<Result>(submit: () => Promise<Result>): Promise<Result> {
  ensureNotificationSkipPredicateRegistered();
  suppressionDepth += 1;
  try {
    const result = await submit();
    const id = (result as { id?: unknown } | undefined)?.id;
    // The id is remembered before `finally` lowers the depth, so there is no gap between matching
    // by type and matching by id.
    if (typeof id === 'string') trackPostTradeTransaction(id);
    return result;
  } finally {
    suppressionDepth = Math.max(0, suppressionDepth - 1);
  }
}

export function isPostTradeNotificationTransaction(transaction: SomeTransaction): boolean {
  if (visibleSurfaceCount === 0) return false;
  if (trackedIds.has(transaction.id)) return true;
  // A running submission has not returned its id yet, so the type must do. A batch matches
  // whatever its origin.
  return suppressionDepth > 0 && (getIsBridgeTransaction(transaction) || transaction.type === TransactionType.batch);
}

function trackPostTradeTransaction(id: string): void {
  // A set iterates in insertion order, so adding an id again moves it to the end and the first one
  // is the oldest.
  trackedIds.delete(id);
  trackedIds.add(id);
  const [oldest] = trackedIds;
  if (trackedIds.size > MOST_TRACKED && oldest !== undefined) trackedIds.delete(oldest);
}

function ensureNotificationSkipPredicateRegistered(): void {
  if (isRegistered) return;
  isRegistered = true;
  registerNotificationSkipPredicate(isPostTradeNotificationTransaction);
}
