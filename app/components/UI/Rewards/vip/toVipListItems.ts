/*
 * Flattens transactions and day headers into one array, as a recycled list needs, by comparing
 * each day label with the one before.
 */
import type { VipTransaction } from '@nembra/rewards-controller';
import { formatRewardsDateLabel } from '../utils/formatUtils';

export type VipListItem =
  { kind: 'date-header'; label: string } | { kind: 'transaction'; transaction: VipTransaction; index: number };

/** Returns the transactions, with a header before the first one of each day. */
export function toVipListItems(transactions: readonly VipTransaction[]): VipListItem[] {
  // Undefined at first, so the first transaction gets a header too. Labels A, A, B give header A,
  // 0, 1, header B, 2.
  let lastLabel: string | undefined;
  return transactions.flatMap((transaction, index) => {
    const label = formatRewardsDateLabel(new Date(transaction.timestamp));
    const isNewDay = label !== lastLabel;
    lastLabel = label;
    const item: VipListItem = { kind: 'transaction', transaction, index };
    return isNewDay ? [{ kind: 'date-header', label }, item] : [item];
  });
}
