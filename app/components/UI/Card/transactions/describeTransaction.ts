/*
 * Turns the fields of a payment into the texts that the list row and the details screen share. The
 * functions hold no state; masking is passed in by the caller or left to it.
 */
import { type CardTransaction, CardTransactionStatus, CardTransactionType } from '@nembra/card-controller';
import { formatTokenQuantity } from '@nembra/primitives';
import { locale, strings, type TextKey } from '~/locales/i18n';
import { formatCardAmount } from '~/util/card';
import { isMoneyAccountEntry } from '~/util/money';

/**
 * The Record type makes the compiler demand a text for every status, so a new one cannot be
 * forgotten.
 */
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

/**
 * Uses "||" and not "??", so an empty merchant name also falls through to the description and then
 * to the type.
 */
export const getTransactionName = ({ merchant, description, type }: CardTransaction): string =>
  merchant?.name || description || strings(TYPES[type]);
export const getTransactionStatus = ({ status }: CardTransaction): string => strings(STATUSES[status]);

/** What a purchase was paid from. The money account has no amount here, because users do not know the token of its shares. */
export function describeSource(
  { amount, chainId, currency }: CardTransaction['fundingSources'][number],
  mask: (text: string) => string,
): string {
  // A source without a chain cannot be matched to the money account and is shown as an ordinary
  // token.
  const isMoneyAccount = chainId !== undefined && isMoneyAccountEntry({ caipChainId: chainId, symbol: currency });
  if (isMoneyAccount) return strings('card.money_account');
  // Only the quantity is masked; the token stays readable, with "usdc" shown as "USDC".
  return `${mask(formatTokenQuantity(amount, locale))} ${currency.toUpperCase()}`;
}

/** Formats an amount with its sign. A declined payment has none. */
export function formatSignedAmount({ billingAmount, isDebit, status }: CardTransaction): string {
  // Undefined differs from false here: false marks a payment to the user, undefined leaves the
  // direction out.
  return formatCardAmount(billingAmount, status === CardTransactionStatus.Failed ? undefined : isDebit);
}
