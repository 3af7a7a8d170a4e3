import type { VipTransaction } from '@nembra/rewards-controller';
import { formatRewardsDateLabel } from '../utils/formatUtils';

export type VipListItem =
  { kind: 'date-header'; label: string } | { kind: 'transaction'; transaction: VipTransaction; index: number };

/** The transactions, with the day above the first of each. */
export function toVipListItems(transactions: readonly VipTransaction[]): VipListItem[] {
  let lastLabel: string | undefined;
  return transactions.flatMap((transaction, index) => {
    const label = formatRewardsDateLabel(new Date(transaction.timestamp));
    const isNewDay = label !== lastLabel;
    lastLabel = label;
    const item: VipListItem = { kind: 'transaction', transaction, index };
    return isNewDay ? [{ kind: 'date-header', label }, item] : [item];
  });
}
