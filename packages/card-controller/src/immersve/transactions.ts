/*
 * Checks a transaction as the issuer sends it and maps it to the card record that is the same for
 * each issuer. The schema comes first, because the mapper relies on what it guarantees: a
 * transaction date that parses and amounts made of whole digits. Optional fields that are absent
 * are left out of the record or become an empty string.
 */
import { detail } from '@nembra/primitives';
import * as v from 'valibot';
import { minorUnitsToDecimal } from '../minorUnits';
import { CardProviderIds, type CardTransaction, CardTransactionStatus, CardTransactionType } from '../records';

const text = detail(v.nullable(v.string()));
/**
 * Numbers become strings before the check, so 1250 and '1250' both pass, while 12.5 fails because
 * of its point.
 */
const minorUnits = v.pipe(v.union([v.string(), v.number()]), v.transform(String), v.regex(/^-?\d{1,30}$/));

export const ImmersveTransactionSchema = v.object({
  id: v.string(),
  status: text,
  paymentType: text,
  creditDebitIndicator: text,
  transactionDate: v.pipe(
    v.string(),
    v.check((date) => !Number.isNaN(Date.parse(date))),
  ),
  processedDate: text,
  amount: minorUnits,
  currency: v.string(),
  acquirerAmount: detail(v.nullable(minorUnits)),
  acquirerCurrency: text,
  feeAmount: detail(v.nullable(minorUnits)),
  cardAcceptor: detail(v.nullable(v.object({ name: text, city: text, countryCode: text }))),
  description: text,
  reference: text,
  panLast6: text,
  failureReason: text,
});

const { Completed, Failed, Pending, Reversed } = CardTransactionStatus;
/**
 * Keys are lower case because the status is lowered before the lookup; a new key must be too.
 */
const STATUSES: Record<string, CardTransactionStatus | undefined> = {
  pending: Pending,
  authorized: Pending,
  completed: Completed,
  cleared: Completed,
  settled: Completed,
  declined: Failed,
  failed: Failed,
  reversed: Reversed,
};

const TYPES: Record<string, CardTransactionType | undefined> = {
  refund: CardTransactionType.Refund,
  atm: CardTransactionType.Withdrawal,
  withdrawal: CardTransactionType.Withdrawal,
};

export function mapImmersveTransaction(transaction: v.InferOutput<typeof ImmersveTransactionSchema>): CardTransaction {
  const { currency, acquirerAmount, acquirerCurrency, feeAmount, cardAcceptor, failureReason } = transaction;
  // A missing date is parsed as an empty string, which gives NaN, and processedAt is then left
  // out.
  const processedAt = Date.parse(transaction.processedDate ?? '');
  const toAmount = (amount: string, unit: string) => ({ value: minorUnitsToDecimal(amount, unit), currency: unit });
  // A failure reason outweighs the status, so a 'completed' transaction with one is Failed. An
  // unknown status falls back to Pending and an unknown payment type to Purchase. The original
  // amount appears only if the merchant's currency differs from the billing currency, in which the
  // fee is also given.
  return {
    id: transaction.id,
    providerId: CardProviderIds.Immersve,
    timestamp: Date.parse(transaction.transactionDate),
    ...(!Number.isNaN(processedAt) && { processedAt }),
    status: failureReason ? Failed : (STATUSES[transaction.status?.toLowerCase() ?? ''] ?? Pending),
    type: TYPES[transaction.paymentType?.toLowerCase() ?? ''] ?? CardTransactionType.Purchase,
    isDebit: transaction.creditDebitIndicator !== 'credit',
    billingAmount: toAmount(transaction.amount, currency),
    ...(acquirerCurrency &&
      acquirerAmount &&
      acquirerCurrency !== currency && { originalAmount: toAmount(acquirerAmount, acquirerCurrency) }),
    ...(feeAmount && feeAmount !== '0' && { feeAmount: toAmount(feeAmount, currency) }),
    ...(cardAcceptor?.name && {
      merchant: {
        name: cardAcceptor.name,
        city: cardAcceptor.city ?? '',
        countryCode: cardAcceptor.countryCode ?? undefined,
      },
    }),
    description: transaction.description ?? '',
    reference: transaction.reference ?? '',
    cardLastFour: transaction.panLast6?.slice(-4) ?? '',
    ...(failureReason && { declineReason: { code: failureReason } }),
    fundingSources: [],
  };
}
