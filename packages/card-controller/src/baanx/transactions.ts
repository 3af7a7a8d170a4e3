/*
 * Reads the card's transactions page by page and maps them to the app's own records. The page
 * state travels in the cursor and not in this module: it holds the next page number and the ids of
 * the first page, by which a repeated first page is recognised. listTransactions decodes the
 * cursor, requests the page, removes repeated entries and maps the rest with mapBaanxTransaction.
 * The end of the list is a page without a nextCursor.
 */
import { detail, isRecord, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { CardProviderError, CardProviderErrorCode, mapApiError } from '../errors';
import { networkToCaipChainId } from '../networks';
import {
  CardMerchantCategory,
  CardProviderIds,
  type CardTokenSet,
  type CardTransaction,
  type CardTransactionPage,
  type CardTransactionQuery,
  CardTransactionStatus,
  CardTransactionType,
} from '../records';
import { decodeCardCursor, encodeCardCursor } from '../transactionCursor';
import type { BaanxService } from './BaanxService';

const text = detail(v.nullable(v.string()));

/**
 * The id, the date and the billing amount are required, while the other details may be absent. The
 * date is checked here so that the later Date.parse cannot give NaN. Amounts stay text, which
 * avoids rounding.
 */
const TransactionSchema = v.object({
  id: v.string(),
  sign: text,
  status: text,
  dateTime: v.pipe(
    v.string(),
    v.check((date) => !Number.isNaN(Date.parse(date))),
  ),
  amountInTransactionCurrency: v.string(),
  transactionCurrency: v.string(),
  amountInOriginalCurrency: text,
  originalCurrency: text,
  feesInTransactionCurrency: text,
  billingConversionRate: text,
  merchantNameLocation: text,
  merchantId: text,
  merchantType: text,
  mcc: detail(v.nullable(v.union([v.string(), v.number()]))),
  mccCategory: text,
  transactionId: text,
  panLast4: text,
  declineReason: text,
  fundingSources: v.fallback(
    v.nullish(
      usableEntries(
        v.object({
          txHash: v.string(),
          address: v.string(),
          network: v.string(),
          amount: v.string(),
          currency: v.string(),
          fees: text,
          swapFee: text,
        }),
      ),
    ),
    [],
  ),
});

/**
 * The cursor comes back from the caller, so a negative or fractional page number is refused. Pages
 * count from 0.
 */
const CursorSchema = v.object({ pg: v.pipe(v.number(), v.integer(), v.minValue(0)), i: v.array(v.string()) });

const { Completed, Failed, Pending, Reversed } = CardTransactionStatus;
/**
 * Keys are upper-case, as the lookup raises the issuer's text first. A status that is not listed
 * becomes Pending in mapBaanxTransaction.
 */
const STATUSES: Record<string, CardTransactionStatus | undefined> = {
  PENDING: Pending,
  AUTHORIZED: Pending,
  COMPLETED: Completed,
  CONFIRMED: Completed,
  SETTLED: Completed,
  DECLINED: Failed,
  FAILED: Failed,
  REVERSED: Reversed,
  REFUNDED: Reversed,
};

/**
 * A category that is not listed gives undefined, and the transaction is still shown.
 */
const CATEGORIES: Record<string, CardMerchantCategory | undefined> = {
  SUBSCRIPTIONS: CardMerchantCategory.Subscriptions,
  FOOD: CardMerchantCategory.Food,
  TRAVEL: CardMerchantCategory.Travel,
  ENTERTAINMENT: CardMerchantCategory.Entertainment,
  HEALTH: CardMerchantCategory.Health,
  ATM: CardMerchantCategory.Atm,
  UTILITIES: CardMerchantCategory.Utilities,
  MISC: CardMerchantCategory.Misc,
};

/** A page of the card's transactions, newest first. */
export async function listTransactions(
  service: BaanxService,
  { cursor, fromDate, toDate }: CardTransactionQuery,
  tokens: CardTokenSet,
): Promise<CardTransactionPage> {
  try {
    const { pg: page, i: firstPageIds } = readCursor(cursor);
    const query = new URLSearchParams({ page: String(page) });
    // The range is sent only if both ends are known; a single date is ignored.
    if (fromDate !== undefined && toDate !== undefined) {
      query.set('dateFrom', toDateOnly(fromDate));
      query.set('dateTo', toDateOnly(toDate));
    }
    const answer = await service.requestAs(tokens, `/v1/card/transactions?${query}`);
    const entries: unknown[] = Array.isArray(answer) ? answer : [];
    // The ids come from the raw entries, before the schema is applied, so an entry that cannot be
    // mapped still counts when pages are compared.
    const ids = entries.flatMap((entry) => (isRecord(entry) && typeof entry.id === 'string' ? [entry.id] : []));
    // The issuer may return the first page again after the last one.
    const known = page > 0 ? ids.filter((id) => firstPageIds.includes(id)) : [];
    // More than half of the ids must be known before the page counts as a repetition. Of 10 ids, 6
    // known ones end the list, while 5 do not and are merely filtered out below. An answer that is
    // not an array ends the list as well.
    if (entries.length === 0 || known.length > ids.length / 2) return { items: [] };
    // New purchases move entries from the previous page onto this one; leave out what was listed already.
    const items = v
      .parse(usableEntries(TransactionSchema), entries)
      .filter(({ id }) => !known.includes(id))
      .map(mapBaanxTransaction);
    // The first page's ids are carried on unchanged, because it is that page which may return. The
    // cursor therefore does not grow with the number of pages.
    const next = { pg: page + 1, i: page === 0 ? ids : firstPageIds };
    // A cursor is returned even if the filter left no items, so an empty list alone does not mean
    // the end.
    return { items, nextCursor: encodeCardCursor(CardProviderIds.Baanx, next) };
  } catch (error) {
    throw mapApiError(error, 'listTransactions');
  }
}

/**
 * Without a cursor reading starts at the first page. A cursor that fails the check throws and does
 * not silently start again from the top.
 */
function readCursor(cursor: string | undefined): v.InferOutput<typeof CursorSchema> {
  if (!cursor) return { pg: 0, i: [] };
  const payload = v.safeParse(CursorSchema, decodeCardCursor(cursor, CardProviderIds.Baanx));
  if (payload.success) return payload.output;
  throw new CardProviderError(CardProviderErrorCode.Unknown, 'Invalid transaction pagination cursor');
}

/**
 * The day is taken in UTC: 23:30 at UTC-5 already counts as the next day.
 */
const toDateOnly = (time: number) => new Date(time).toISOString().slice(0, 10);

export function mapBaanxTransaction(transaction: v.InferOutput<typeof TransactionSchema>): CardTransaction {
  const { transactionCurrency, originalCurrency, amountInOriginalCurrency, merchantNameLocation, mcc } = transaction;
  // Any sign other than exactly "DEBIT", a missing one included, makes the entry a refund.
  const isDebit = transaction.sign === 'DEBIT';
  const category = CATEGORIES[transaction.mccCategory?.toUpperCase() ?? ''];
  // Either the category or the merchant type is enough to mark a withdrawal. This affects debits
  // only; a credit stays a refund.
  const isWithdrawal =
    category === CardMerchantCategory.Atm || Boolean(transaction.merchantType?.toUpperCase().includes('ATM'));
  const fee = transaction.feesInTransactionCurrency;
  const merchant = parseMerchantNameLocation(merchantNameLocation ?? '');
  const declineReason = transaction.declineReason?.trim();
  const spent = isWithdrawal ? CardTransactionType.Withdrawal : CardTransactionType.Purchase;
  // Optional parts are spread in so that their keys are absent when there is nothing to show. The
  // original amount appears only for a purchase in another currency. A fee of "0.00" is non-empty
  // text but counts as zero and is left out. Without a merchant name the whole merchant is
  // omitted, and the raw line remains as the description.
  return {
    id: transaction.id,
    providerId: CardProviderIds.Baanx,
    timestamp: Date.parse(transaction.dateTime),
    status: STATUSES[transaction.status?.toUpperCase() ?? ''] ?? Pending,
    type: isDebit ? spent : CardTransactionType.Refund,
    isDebit,
    billingAmount: { value: transaction.amountInTransactionCurrency, currency: transactionCurrency },
    ...(originalCurrency &&
      amountInOriginalCurrency &&
      originalCurrency !== transactionCurrency && {
        originalAmount: { value: amountInOriginalCurrency, currency: originalCurrency },
      }),
    ...(fee && Number(fee) !== 0 && { feeAmount: { value: fee, currency: transactionCurrency } }),
    conversionRate: transaction.billingConversionRate ?? undefined,
    ...(merchant.name && {
      merchant: {
        ...merchant,
        id: transaction.merchantId ?? undefined,
        mcc: mcc === undefined || mcc === null ? undefined : String(mcc),
        category,
      },
    }),
    description: merchantNameLocation ?? '',
    reference: transaction.transactionId ?? '',
    cardLastFour: transaction.panLast4 ?? '',
    ...(declineReason && { declineReason: { message: declineReason } }),
    fundingSources: (transaction.fundingSources ?? []).map(({ address, fees, swapFee, ...source }) => ({
      ...source,
      walletAddress: address,
      chainId: networkToCaipChainId(source.network),
      fees: fees ?? undefined,
      swapFee: swapFee ?? undefined,
    })),
  };
}

/** Card networks put the merchant's name and city into one line, separated by spaces or a comma. */
function parseMerchantNameLocation(line: string): { name: string; city: string } {
  // Two spaces separate, a single one does not: "COFFEE BAR    BERLIN,DE" gives the name "COFFEE
  // BAR" and the city "BERLIN". Longer runs of spaces leave blank parts, which the filter removes,
  // and a third part is ignored. An empty line gives two empty strings.
  const [name = '', city = ''] = line
    .split(/ {2}|,/)
    .map((part) => part.trim())
    .filter(Boolean);
  return { name, city };
}
