import { createModuleLogger } from '@nembra/controller-host';
import { type Hex, isHex, type Json, toErrorMessage } from '@nembra/primitives';
import { isTerminalOrderStatus, RampsOrderStatus } from '@nembra/ramps-controller';
import { BigNumber } from 'bignumber.js';
import * as v from 'valibot';
import { getFiatMaxRateDriftPercent } from '../../flags';
import { PayError, UnusedPurchaseError } from '../../payments/errors';
import { MoneySchema } from '../../payments/expectation';
import { findMoney, sumMoney } from '../../payments/expectedMoney';
import { followPayment } from '../../payments/followPayment';
import {
  resumeMoneyAccountVaultDeposit,
  submitMoneyAccountVaultDeposit,
} from '../../payments/submitMoneyAccountVaultDeposit';
import { findPayToken } from '../../tokens/getRequiredTokens';
import type {
  PaymentJournal,
  PayStrategyExecuteRequest,
  PayStrategyResult,
  PayStrategyResumeRequest,
  TransactionPayQuote,
  TransactionPayQuoteRequest,
} from '../../types';
import { projectLogger } from '../../utils/log';
import { getTokenInfo, isNativeToken } from '../../utils/tokens';
import { updateTransaction } from '../../utils/transactions';
import { getRelayQuotes, type RelayOriginal } from '../relay/quotes';
import { RelayStrategy } from '../relay/RelayStrategy';
import type { FiatQuote } from './fees';

const log = createModuleLogger(projectLogger, 'fiat-submit');
const logSimple = createModuleLogger(projectLogger, 'fiat-submit-simple');
const ORDER_INTERVAL_MS = 5_000;
/**
 * The coin may be cheaper when it is bought. At most this multiple of the quoted amount is used; the rest stays in the
 * account.
 */
const MOST_OF_OFFER = 1.25;
/** The share of the ordered amount that must arrive for a purchase to count as delivered. */
const LEAST_OF_PURCHASE = 0.95;
/** A bank transfer can take days. */
const LONGEST_ORDER_MS = 14 * 24 * 3_600_000;

const RateSchema = v.object({ input: v.string(), output: v.string() });
const RequestSchema = v.custom<TransactionPayQuoteRequest>(
  (value) => typeof value === 'object' && value !== null && 'sourceTokenAddress' in value,
);
/** The journal of a payment with money, from the seller to the required token. */
const ProgressSchema = v.object({
  provider: v.string(),
  orderId: v.string(),
  request: RequestSchema,
  /** The rate that the user saw. Absent if the required token itself is bought. */
  rate: v.optional(RateSchema),
  /** The account's balance of the coin before. Without it, only a transfer named by the order shows the purchase. */
  bought: v.optional(MoneySchema),
  /** The journal of the conversion that follows the purchase. */
  exchange: v.optional(v.custom<Json>((value) => value !== undefined)),
});
type Progress = v.InferOutput<typeof ProgressSchema>;
type Rate = v.InferOutput<typeof RateSchema>;

type Context = Omit<PayStrategyResumeRequest, 'progress'> & { isSmartTransaction?: boolean };

export async function submitFiatQuotes(context: PayStrategyExecuteRequest<FiatQuote>): Promise<PayStrategyResult> {
  const { journal, messenger, quotes, transaction } = context;
  const [quote] = quotes;
  if (!quote) throw new Error('No quotes to submit');
  const { accountOverride: account = transaction.txParams.from, fiatPayment } =
    messenger.call('TransactionPayController:getState').transactionData[transaction.id] ?? {};
  const { orderId, rampsQuote = quote.original.rampsQuote } = fiatPayment ?? {};
  if (!orderId) throw new Error('Missing order of the purchase');
  const progress: Progress = {
    provider: rampsQuote.provider,
    orderId,
    request: quote.request,
    rate: quote.original.relayQuote && readRate(quote.original.relayQuote),
    bought: quote.original.bought,
  };
  const note = 'Add the order that pays';
  updateTransaction({ transactionId: transaction.id, messenger, note }, (record) => {
    record.nembraPay = { ...record.nembraPay, fiat: { provider: progress.provider, orderId, account } };
  });
  // The seller has the money or will get it: from now on the coin may arrive.
  await journal.note(progress as Json, { isUnderWay: true });
  return completePurchase(progress, context);
}

export async function resumeFiatPayment({
  progress: noted,
  ...context
}: PayStrategyResumeRequest): Promise<PayStrategyResult> {
  const progress = v.parse(ProgressSchema, noted);
  if (progress.exchange === undefined) return completePurchase(progress, context);
  const journal = createExchangeJournal(context.journal, progress);
  const resumed = { ...context, journal, progress: progress.exchange };
  try {
    if (progress.rate) return await new RelayStrategy().resume(resumed);
    const { amountRaw: sourceAmountRaw, fromBlock } = await waitForPurchase(progress, context);
    const moneyAccountAddress = progress.request.from;
    return await resumeMoneyAccountVaultDeposit({ ...resumed, fromBlock, moneyAccountAddress, sourceAmountRaw });
  } catch (error) {
    // The coin is still in the account, and the user has approved the whole payment.
    if (error instanceof PayError && error.code === 'interrupted') return completePurchase(progress, context);
    throw error;
  }
}

/** Waits for the coin and converts it into what the transaction needs. */
async function completePurchase(progress: Progress, context: Context): Promise<PayStrategyResult> {
  const { messenger, transaction } = context;
  const { request } = progress;
  const { amountRaw, fromBlock } = await waitForPurchase(progress, context);
  const journal = createExchangeJournal(context.journal, progress);
  if (!progress.rate) {
    const deposit = { moneyAccountAddress: request.from, sourceAmountRaw: amountRaw, fromBlock };
    return submitMoneyAccountVaultDeposit({ ...context, ...deposit, journal });
  }
  try {
    return await submitSimpleRelay({
      baseRequest: request,
      context: { ...context, journal },
      originalRate: progress.rate,
      sourceAmountRaw: limitToOffer(amountRaw, request.sourceTokenAmount),
    });
  } catch (error) {
    if (error instanceof PayError) throw error;
    const { decimals = 18, symbol = '' } =
      getTokenInfo(messenger, request.sourceTokenAddress, request.sourceChainId) ?? {};
    const bought = new BigNumber(amountRaw).shiftedBy(-decimals).toFixed();
    log('The purchase is not used', { transactionId: transaction.id }, error);
    throw new UnusedPurchaseError(`${bought} ${symbol}`, toErrorMessage(error));
  }
}

/** The conversion writes into the same journal, beside the purchase. */
const createExchangeJournal = (journal: PaymentJournal, progress: Progress): PaymentJournal => ({
  note: (exchange, options) => journal.note({ ...progress, exchange } as Json, { isUnderWay: true, ...options }),
});

/**
 * Waits until the chain shows the bought coin: by the transfer that the order names, or else by the balance since the
 * order.
 */
async function waitForPurchase(
  { bought, orderId, provider, request }: Progress,
  { messenger, signal }: Pick<Context, 'messenger' | 'signal'>,
): Promise<{ amountRaw: string; fromBlock?: Hex }> {
  const { from, sourceChainId: chainId, sourceTokenAddress: tokenAddress } = request;
  return followPayment({
    signal,
    intervalMs: ORDER_INTERVAL_MS,
    limitMs: LONGEST_ORDER_MS,
    ask: async () => {
      const order = await messenger.call('RampsController:getOrder', provider, orderId, from);
      log('Order of the purchase', { status: order.status });
      if (order.status !== RampsOrderStatus.Completed) {
        if (isTerminalOrderStatus(order.status)) throw new PayError('The purchase was not completed', 'failed');
        return undefined;
      }
      const note = bought?.note;
      const money = { account: from, chainId, token: tokenAddress };
      const named = isHex(order.txHash) ? await findMoney(money, order.txHash, messenger) : undefined;
      // A transfer from before the order belongs to something else.
      const isNew = named && (!note || BigInt(named.blockNumber) > BigInt(note.block));
      if (isNew && named.amount) return { amountRaw: String(named.amount), fromBlock: named.blockNumber };
      const token = getTokenInfo(messenger, tokenAddress, chainId) ?? findPayToken(messenger, tokenAddress, chainId);
      const decimals = token?.decimals;
      if (decimals === undefined) return undefined;
      const told = new BigNumber(order.cryptoAmount).shiftedBy(decimals).dp(0, BigNumber.ROUND_DOWN);
      if (!bought || !note || !told.gt(0)) return undefined;
      const arrived = String(await sumMoney({ ...bought, note }, messenger));
      // Sellers round, and could report far more than they sent.
      const least = BigNumber.min(told, request.sourceTokenAmount).times(LEAST_OF_PURCHASE);
      return least.lte(arrived) ? { amountRaw: BigNumber.min(told, arrived).toFixed() } : undefined;
    },
  });
}

/**
 * Limits what is converted to the quoted amount: a wrong report or transfer hash must not spend the account's other
 * funds.
 */
function limitToOffer(boughtRaw: string, offeredRaw: string): string {
  const most = new BigNumber(offeredRaw).times(MOST_OF_OFFER).dp(0, BigNumber.ROUND_DOWN);
  return BigNumber.min(boughtRaw, most).toFixed();
}

/** Converts the bought coin into what the transaction needs, at the current rate. */
export async function submitSimpleRelay({
  baseRequest,
  context,
  originalRate,
  sourceAmountRaw,
}: {
  baseRequest: TransactionPayQuoteRequest;
  context: Context;
  originalRate: Rate;
  sourceAmountRaw: string;
}): Promise<PayStrategyResult> {
  const { accountSupports7702, messenger, signal, transaction } = context;
  const quotes = await getRelayQuotes({
    accountSupports7702,
    from: baseRequest.from,
    messenger,
    signal,
    transaction,
    requests: [
      {
        ...baseRequest,
        isMaxAmount: false,
        isPostQuote: true,
        skipProcessTransactions: false,
        sourceBalanceRaw: sourceAmountRaw,
        sourceTokenAmount: sourceAmountRaw,
      },
    ],
  });
  const [quote] = quotes;
  if (!quote) throw new Error('No relay quotes returned for completed fiat order');
  checkBoughtSuffices(quote, sourceAmountRaw);
  validateRelayRateDrift({
    originalRate,
    newRate: readRate(quote.original),
    maxRateDriftPercent: getFiatMaxRateDriftPercent(messenger),
  });
  logSimple('Submitting simple relay after fiat settlement', {
    relayQuoteCount: quotes.length,
    transactionId: transaction.id,
  });
  return new RelayStrategy().execute({ ...context, isSmartTransaction: context.isSmartTransaction ?? false, quotes });
}

/**
 * A quote for an exact output takes whatever input it needs. Beyond the bought amount it would spend the user's own
 * coins without consent.
 */
function checkBoughtSuffices({ fees, request, sourceAmount }: TransactionPayQuote, boughtRaw: string): void {
  const paysGasInCoin = isNativeToken(request.sourceChainId, request.sourceTokenAddress);
  const gasRaw = paysGasInCoin ? fees.sourceNetwork.estimate.raw : '0';
  if (new BigNumber(sourceAmount.raw).plus(gasRaw).lte(boughtRaw)) return;
  throw new Error('It no longer covers the whole payment');
}

const readRate = ({ details: { currencyIn, currencyOut } }: Pick<RelayOriginal, 'details'>): Rate => ({
  input: currencyIn.amountFormatted,
  output: currencyOut.amountFormatted,
});

/** Throws when the rate has fallen so far that the user should decide again. */
export function validateRelayRateDrift({
  maxRateDriftPercent,
  newRate,
  originalRate,
}: {
  maxRateDriftPercent: number;
  newRate: Rate;
  originalRate: Rate;
}): void {
  const [before, now] = [originalRate, newRate].map(({ input, output }) => new BigNumber(output).div(input)) as [
    BigNumber,
    BigNumber,
  ];
  const lostPercent = before.minus(now).div(before).times(100);
  if (lostPercent.lte(maxRateDriftPercent)) return;
  throw new Error(`Its price has fallen by ${lostPercent.toFixed(1)} percent since the purchase`);
}
