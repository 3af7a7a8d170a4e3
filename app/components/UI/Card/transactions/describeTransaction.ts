import { type CardTransaction, CardTransactionStatus, CardTransactionType } from '@nembra/card-controller';
import { strings, type TextKey } from '~/locales/i18n';
import { formatCardAmount } from '~/util/card';

const STATUSES: Record<CardTransactionStatus, TextKey> = {
  [CardTransactionStatus.Pending]: 'card.transactions.statuses.pending',
  [CardTransactionStatus.Completed]: 'card.transactions.statuses.completed',
  [CardTransactionStatus.Failed]: 'card.transactions.statuses.failed',
  [CardTransactionStatus.Reversed]: 'card.transactions.statuses.reversed',
};
const TYPES: Record<CardTransactionType, TextKey> = {
  [CardTransactionType.Purchase]: 'card.transactions.types.purchase',
  [CardTransactionType.Withdrawal]: 'card.transactions.types.withdrawal',
  [CardTransactionType.Refund]: 'card.transactions.types.refund',
};

export const getTransactionName = ({ merchant, description, type }: CardTransaction): string =>
  merchant?.name || description || strings(TYPES[type]);
export const getTransactionStatus = ({ status }: CardTransaction): string => strings(STATUSES[status]);

/** Formats an amount with its sign. A declined payment has none. */
export function formatSignedAmount({ billingAmount, isDebit, status }: CardTransaction): string {
  return formatCardAmount(billingAmount, status === CardTransactionStatus.Failed ? undefined : isDebit);
}
