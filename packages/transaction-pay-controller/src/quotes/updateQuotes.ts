import { type Hex, isSameHex, type Json } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { CHAIN_ID_HYPERCORE, type TransactionPayStrategy } from '../constants';
import { checkStrategyQuoteSupport, checkStrategySupport, getStrategiesByName } from '../strategies/registry';
import { getStableRate } from '../tokens/getRequiredTokens';
import type {
  PayStrategyQuotesRequest,
  TransactionPayControllerMessenger,
  TransactionPayData,
  TransactionPayPaymentToken,
  TransactionPayQuote,
  TransactionPayTotals,
} from '../types';
import { accountSupports7702 } from '../utils/accounts';
import { isUnreachable } from '../utils/askService';
import { PaymentMismatchError } from '../utils/fitCallsToPayment';
import { computeTokenAmounts, getLiveTokenBalance, getTokenFiatRate } from '../utils/tokens';
import { getTransaction, hasPayType, updateTransaction } from '../utils/transactions';
import { calculateTotals } from './calculateTotals';
import type { InFlight } from './InFlight';
import { log } from './log';
import { buildQuoteRequests } from './requests';
import { buildNoOpQuote, isNoOpQuote } from './values';

export type UpdateTransactionData = (transactionId: string, change: (data: TransactionPayData) => void) => void;
export type GetStrategies = (transaction: TransactionMeta) => string[];

export type QuoteUpdate = {
  getStrategies: GetStrategies;
  inFlight: InFlight;
  messenger: TransactionPayControllerMessenger;
  transactionData: TransactionPayData;
  transactionId: string;
  updateTransactionData: UpdateTransactionData;
};

type Found = {
  quotes: TransactionPayQuote[];
  batchTransactions: Json[];
  strategy?: TransactionPayStrategy;
  isUnanswered?: boolean;
  isRefused?: boolean;
};

/**
 * Fetches new quotes and returns whether there are any. A transaction that was approved meanwhile keeps the quotes that
 * the user saw.
 */
export async function updateQuotes(update: QuoteUpdate): Promise<boolean> {
  const { inFlight, messenger, transactionData, transactionId, updateTransactionData } = update;
  const controller = inFlight.abortPreviousAndCreateController(transactionId);
  const { signal } = controller;
  const isOpen = () =>
    !signal.aborted && getTransaction(transactionId, messenger)?.status === TransactionStatus.unapproved;
  if (!isOpen()) {
    inFlight.clearControllerIfCurrent(transactionId, controller);
    return false;
  }
  updateTransactionData(transactionId, (data) => {
    data.isLoading = true;
  });
  let found: Found = { quotes: [], batchTransactions: [], isUnanswered: true };
  try {
    found = await findQuotes(update, signal);
    return isOpen() && found.quotes.length > 0;
  } finally {
    const now = messenger.call('TransactionPayController:getState').transactionData[transactionId];
    // A purchase that started meanwhile keeps the quotes that it was made with.
    const isBought = now?.fiatPayment.orderId !== transactionData.fiatPayment.orderId;
    if (isOpen() && !isBought) writeQuotes(update, found);
    else if (!signal.aborted && getTransaction(transactionId, messenger)) {
      updateTransactionData(transactionId, (data) => {
        data.isLoading = false;
      });
    }
    inFlight.clearControllerIfCurrent(transactionId, controller);
  }
}

function writeQuotes({ messenger, transactionId, updateTransactionData }: QuoteUpdate, found: Found): void {
  const { batchTransactions, isRefused, isUnanswered, quotes, strategy } = found;
  const totals = quotes.length > 0 ? calculateTotals(quotes) : undefined;
  updateTransactionData(transactionId, (data) => {
    data.isLoading = false;
    data.isUnanswered = isUnanswered;
    data.isRefused = isRefused;
    data.quotes = quotes;
    data.quotesLastUpdated = Date.now();
    data.totals = totals;
  });
  const written = messenger.call('TransactionPayController:getState').transactionData[transactionId];
  if (written) syncTransaction({ batchTransactions, messenger, strategy, transactionData: written, transactionId });
}

/** Writes a summary to the transaction's record, which outlives the quotes. */
export function syncTransaction({
  batchTransactions,
  messenger,
  strategy,
  transactionData: { fiatPayment, isPostQuote, paymentOverride, paymentToken, quotes = [], totals },
  transactionId,
}: {
  batchTransactions: Json[];
  messenger: TransactionPayControllerMessenger;
  strategy: TransactionPayStrategy | undefined;
  transactionData: TransactionPayData;
  transactionId: string;
}): void {
  if (!paymentToken && !fiatPayment.selectedPaymentMethodId) return;
  const hasQuotes = quotes.some((quote) => !isNoOpQuote(quote));
  const targetUsd = totals?.targetAmount.usd;
  // Without a price of the wallet's own, the history would show a value that only a service claims, or zero.
  const isTargetPriced = Number(targetUsd) > 0 && quotes.every(({ unpricedTarget }) => unpricedTarget === undefined);
  updateTransaction({ transactionId, messenger, note: 'Update transaction pay data' }, (transaction) => {
    transaction.batchTransactions = batchTransactions;
    transaction.batchTransactionsOptions = {};
    if (!transaction.isGasFeeSponsored) transaction.isExternalSign = hasQuotes;
    transaction.nembraPay = {
      // Keep what a strategy has stored there.
      ...transaction.nembraPay,
      bridgeFeeFiat: totals && getServiceFee(totals, isTargetPriced),
      chainId: paymentToken?.chainId,
      isPostQuote,
      paymentOverride,
      // The total includes the highest network fee too. `settleNetworkFee` replaces it in both.
      networkFeeFiat: totals?.fees.sourceNetwork.max.usd,
      strategy,
      targetFiat: isTargetPriced ? targetUsd : undefined,
      tokenAddress: paymentToken?.address,
      tokenSymbol: paymentToken?.symbol,
      totalFiat: totals?.total.usd,
    };
  });
}

/** What is sent but does not arrive, so that the fees and the arriving value add up to the total. */
function getServiceFee({ fees, targetAmount, total }: TransactionPayTotals, isTargetPriced: boolean): string {
  const kept = isTargetPriced
    ? new BigNumber(total.usd).minus(fees.sourceNetwork.max.usd).minus(targetAmount.usd)
    : new BigNumber(fees.provider.usd).plus(fees.nembra.usd);
  return BigNumber.max(0, kept).toFixed();
}

/** The first strategy that has quotes wins. */
async function findQuotes(update: QuoteUpdate, signal: AbortSignal): Promise<Found> {
  const { getStrategies, messenger, transactionData, transactionId, updateTransactionData } = update;
  const nothing: Found = { quotes: [], batchTransactions: [] };
  const transaction = getTransaction(transactionId, messenger);
  if (!transaction) return nothing;
  const {
    accountOverride,
    fiatPayment,
    isMaxAmount,
    isPostQuote,
    paymentOverride,
    sourceAmounts = [],
    tokens,
  } = transactionData;
  const from = accountOverride ?? transaction.txParams.from;
  const fiatPaymentMethod = fiatPayment.selectedPaymentMethodId;
  // A payment override has its own funds, so the account's balance is not read.
  const paymentToken = paymentOverride
    ? transactionData.paymentToken
    : await refreshPaymentTokenBalance({
        from,
        messenger,
        paymentToken: transactionData.paymentToken,
        signal,
        transactionId,
        updateTransactionData,
      });
  const isPolymarketDepositWallet =
    Boolean(isPostQuote) &&
    hasPayType(transaction, [TransactionType.predictWithdraw]) &&
    (await messenger.call('TransactionPayController:polymarketOwnsDepositWallet', { eoa: from }));
  // The money account's calls need a known amount, and the plain transfer of a deposit wallet cannot include them.
  const isMoneyDepositLater = isPolymarketDepositWallet
    ? paymentOverride !== undefined
    : Boolean(isMaxAmount) && hasPayType(transaction, [TransactionType.moneyAccountDeposit]);
  const requests = buildQuoteRequests({
    atomic: !isMoneyDepositLater && (paymentOverride === undefined || isSameHex(from, transaction.txParams.from)),
    from,
    isHyperliquidSource: Boolean(isPostQuote) && hasPayType(transaction, [TransactionType.perpsWithdraw]),
    isMaxAmount,
    isPolymarketDepositWallet,
    isPostQuote,
    paymentOverride,
    paymentToken,
    refundTo: from,
    // The balance may have changed since the amounts were calculated.
    sourceAmounts: isMaxAmount && !isPostQuote ? spendAll(transactionData, paymentToken) : sourceAmounts,
    tokens,
    transactionId,
  });
  if (requests.length === 0 && !fiatPaymentMethod) {
    const isAmountKnown = tokens.some(({ amountRaw, skipIfBalance }) => !skipIfBalance && amountRaw !== '0');
    const isPaid = paymentToken && isAmountKnown && !transactionData.isUnpriced && sourceAmounts.length === 0;
    return isPaid ? { ...nothing, quotes: [buildNoOpQuote(from, paymentToken)] } : nothing;
  }

  const request: PayStrategyQuotesRequest = {
    accountSupports7702: accountSupports7702(messenger, from),
    fiatPaymentMethod,
    from,
    // The money is withdrawn from a trading wallet, whose owner signs only at the very end.
    ...(hasPayType(transaction, [TransactionType.predictWithdraw]) && { isUnfunded: true }),
    messenger,
    requests,
    signal,
    transaction,
  };
  const strategies = getStrategiesByName(getStrategies(transaction), (name) => log('Unknown strategy', { name }));
  let isUnanswered = false;
  let isRefused = false;
  for (const { name, strategy } of strategies) {
    if (signal.aborted) return nothing;
    if (!checkStrategySupport(strategy, request) || !checkStrategyQuoteSupport(strategy, request)) continue;
    try {
      const quotes = await strategy.getQuotes(request);
      if (quotes.length === 0) continue;
      return { quotes, batchTransactions: strategy.getBatchTransactions?.() ?? [], strategy: name };
    } catch (error) {
      log('A strategy has no quotes', { strategy: name, transactionId, error });
      isUnanswered ||= isUnreachable(error);
      isRefused ||= error instanceof PaymentMismatchError;
    }
  }
  return { ...nothing, isRefused, isUnanswered };
}

function spendAll({ sourceAmounts = [], paymentToken: old }: TransactionPayData, fresh?: TransactionPayPaymentToken) {
  return sourceAmounts.map((amount) =>
    fresh && amount.sourceAmountRaw === old?.balanceRaw ? { ...amount, sourceAmountRaw: fresh.balanceRaw } : amount,
  );
}

/** Never throws: if the balance cannot be read, the last known one is used. */
export async function refreshPaymentTokenBalance({
  from,
  messenger,
  paymentToken,
  signal,
  transactionId,
  updateTransactionData,
}: {
  from: Hex;
  messenger: TransactionPayControllerMessenger;
  paymentToken: TransactionPayPaymentToken | undefined;
  signal: AbortSignal;
  transactionId: string;
  updateTransactionData: UpdateTransactionData;
}): Promise<TransactionPayPaymentToken | undefined> {
  if (!paymentToken || paymentToken.chainId === CHAIN_ID_HYPERCORE) return paymentToken;
  const { address, chainId, decimals } = paymentToken;
  try {
    const rate = getTokenFiatRate(messenger, address, chainId) ?? getStableRate(messenger, address, chainId);
    if (!rate) return paymentToken;
    const balance = await getLiveTokenBalance(messenger, from, chainId, address);
    if (signal.aborted) {
      log('Payment token balance refresh aborted', { transactionId });
      return paymentToken;
    }
    const { fiat, human, raw, usd } = computeTokenAmounts(balance, decimals, rate);
    const refreshed = { ...paymentToken, balanceFiat: fiat, balanceHuman: human, balanceRaw: raw, balanceUsd: usd };
    updateTransactionData(transactionId, (data) => {
      data.paymentToken = refreshed;
    });
    log('Refreshed payment token balance', { transactionId, balanceRaw: raw });
    return refreshed;
  } catch (error) {
    log('Failed to refresh payment token balance', { transactionId, error });
    return paymentToken;
  }
}
