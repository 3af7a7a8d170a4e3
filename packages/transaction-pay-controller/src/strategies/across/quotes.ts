/*
 * Turns payment requests into priced Across quotes. Each request that needs a quote is normalized,
 * sent to the service with its target chain actions, checked against what was asked, and only then
 * priced. The answer that passed the checks, with its calls fitted to the payment, is what the
 * quote carries on to execution. When the source token also pays the gas, the same path runs a
 * second time for a smaller amount. Nothing is cached here, so rates and settings are read again
 * for each quote.
 */
import { createModuleLogger } from '@nembra/controller-host';
import { type Hex, isSameHex, toHex } from '@nembra/primitives';
import { hasTransactionType, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { TransactionPayStrategy } from '../../constants';
import { getPayStrategiesConfig, getSlippage } from '../../flags';
import { calculateSourceCost } from '../../gas/calculateSourceCost';
import { isGasWithinAmount, reserveGas } from '../../gas/reserveGas';
import { type QuotedGas, toQuotedGas } from '../../payments/buildStepsRequest';
import { prefixError } from '../../payments/errors';
import { getPrependedCalls } from '../../payments/getPrependedCalls';
import { getFiatValueFromUsd } from '../../quotes/values';
import { getKnownDecimals, getOwnUsdRate, getStableRate } from '../../tokens/getRequiredTokens';
import type {
  PayStrategyQuotesRequest,
  TransactionPayControllerMessenger,
  TransactionPayQuote,
  TransactionPayQuoteRequest,
} from '../../types';
import { fitCallsToPayment, PaymentMismatchError } from '../../utils/fitCallsToPayment';
import { projectLogger } from '../../utils/log';
import { getEffectiveTransactionType } from '../../utils/paidCalls';
import { createContractCheck, isNearlyAll } from '../../utils/quoteChecks';
import { computeTokenAmounts, getTokenFiatRate, isNativeToken, type TokenFiatRate } from '../../utils/tokens';
import { refuseHiddenLosses } from '../../utils/tryPayment';
import { type AcrossAction, type AcrossSwapApproval, AcrossTradeType, requestAcrossApproval } from './acrossApi';
import { getAcrossDestinationForRequest } from './getAcrossDestination';
import { getAcrossOrderedTransactions } from './orderedTransactions';
import { ACROSS_HYPERCORE_USDC_PERPS_ADDRESS, normalizeAcrossRequest } from './perps';
import { readDepositRecipient } from './readDepositRecipient';

const log = createModuleLogger(projectLogger, 'across-quotes');

type AcrossRequest = { actions: AcrossAction[]; amount: string; recipient: Hex; tradeType: AcrossTradeType };
/**
 * `quote` is the answer after its checks, `request` is what was asked for it, and `nembra` is the
 * gas derived from the source cost.
 */
export type AcrossQuote = {
  quote: AcrossSwapApproval;
  request: AcrossRequest;
  nembra: QuotedGas;
};

export async function getAcrossQuotes(context: PayStrategyQuotesRequest): Promise<TransactionPayQuote<AcrossQuote>[]> {
  const { isUnfunded, messenger, requests: all, transaction } = context;
  log('Fetching quotes', all);
  // If no request is left, the result is an empty list and not an error.
  const requests = all.filter(isAcrossQuoteRequest);
  if (requests.length === 0) return [];
  try {
    if (hasUnsupportedTransactionAuthorizationList(transaction, requests)) {
      throw new Error('Across cannot carry the authorizations of the transaction');
    }
    // Requests are quoted in parallel, and one failure rejects the whole batch, so callers never
    // get a partial list.
    const quotes = await Promise.all(requests.map((request) => getQuoteWithGasStationHandling(request, context)));
    // This check needs the priced source amount, so it can only run once the quotes are complete.
    // Its rejection fails the batch too.
    await Promise.all(
      quotes.map(({ original: { quote }, request, sourceAmount: paid }) => {
        const calls = getAcrossOrderedTransactions({ quote });
        return refuseHiddenLosses({ calls, isUnfunded, messenger, paid, request, service: 'across', transaction });
      }),
    );
    return quotes;
  } catch (error) {
    log('Error fetching quotes', error);
    throw new Error(`Failed to fetch Across quotes: ${String(error)}`, { cause: error });
  }
}

/**
 * An ordinary request with a minimum of '0' or none needs no payment and is dropped. Max amount
 * and post-quote requests stay regardless, because they are driven by the source amount.
 */
export const isAcrossQuoteRequest = ({ isMaxAmount, isPostQuote, targetAmountMinimum }: TransactionPayQuoteRequest) =>
  Boolean(isMaxAmount || isPostQuote || (targetAmountMinimum && targetAmountMinimum !== '0'));

const isPredictWithdraw = (transaction: TransactionMeta): boolean =>
  hasTransactionType(transaction, [TransactionType.predictWithdraw]);

export function hasUnsupportedTransactionAuthorizationList(
  transaction: TransactionMeta,
  requests: readonly TransactionPayQuoteRequest[],
): boolean {
  if (!transaction.txParams.authorizationList?.length) return false;
  // Authorizations are acceptable in one case only: a Predict withdrawal whose requests are all
  // post-quote. A single ordinary request among them makes the batch unsupported.
  return !isPredictWithdraw(transaction) || requests.some(({ isPostQuote }) => !isPostQuote);
}

/** If the source token also pays the gas, requests a second quote for the amount that is left. */
export async function getQuoteWithGasStationHandling(
  request: TransactionPayQuoteRequest,
  context: PayStrategyQuotesRequest,
): Promise<TransactionPayQuote<AcrossQuote>> {
  const phase1 = await getSingleQuote(request, context);
  // Without this condition the first quote is final, and the service is asked only once.
  if (!isGasWithinAmount(request, phase1)) return phase1;
  try {
    return await reserveGas(request, phase1, (adjusted) => getSingleQuote(adjusted, context));
  } catch (error) {
    // A Predict withdrawal must not fall back to the first quote, which leaves no room for the
    // gas, so the error is passed on with a prefix. Other payments keep the first quote.
    if (request.isPostQuote && isPredictWithdraw(context.transaction)) {
      log('Across phase 2 quote failed after source gas reservation', error);
      throw prefixError(error, 'Across Predict withdraw ');
    }
    log('Across phase 2 quote failed, falling back to phase 1', error);
    return phase1;
  }
}

export async function getSingleQuote(
  received: TransactionPayQuoteRequest,
  context: PayStrategyQuotesRequest,
): Promise<TransactionPayQuote<AcrossQuote>> {
  const { messenger, signal, transaction } = context;
  // From here on the normalized request is used, so that the question, the checks and the prices
  // agree on the target. Only the destination lookup gets the request as received, as it
  // normalizes by itself.
  const request = normalizeAcrossRequest(received, getEffectiveTransactionType(transaction));
  const { from, refundTo, sourceChainId, sourceTokenAddress, targetChainId, targetTokenAddress } = request;
  const isExactInput = Boolean(request.isMaxAmount || request.isPostQuote);
  const tradeType = isExactInput ? AcrossTradeType.exactInput : AcrossTradeType.exactOutput;
  // The trade type decides which side is fixed. Max amount and post-quote requests spend
  // `sourceTokenAmount` and take what arrives; others name the amount that must arrive and let the
  // service work out the price.
  const amount = isExactInput ? request.sourceTokenAmount : request.targetAmountMinimum;
  const { actions, recipient } = await getAcrossDestinationForRequest(transaction, received, from, messenger);
  const quote = await requestAcrossApproval({
    actions,
    amount,
    apiBase: getPayStrategiesConfig(messenger).across.apiBase,
    depositor: from,
    originChainId: sourceChainId,
    destinationChainId: targetChainId,
    inputToken: sourceTokenAddress,
    outputToken: targetTokenAddress,
    recipient,
    refundAddress: refundTo,
    signal,
    slippage: getSlippage(messenger, sourceChainId, sourceTokenAddress),
    tradeType,
  });
  // Kept with the answer, since both the checks and the arrival details depend on what was asked.
  const asked = { actions, amount, recipient, tradeType };
  return normalizeQuote(
    { quote: checkAcrossQuote(quote, asked, request, messenger), request: asked },
    request,
    context,
  );
}

/** Checks the answer against the request, and limits its allowances to the payment. */
export function checkAcrossQuote(
  quote: AcrossSwapApproval,
  { amount, recipient, tradeType }: AcrossRequest,
  request: TransactionPayQuoteRequest,
  messenger: TransactionPayControllerMessenger,
): AcrossSwapApproval {
  // A missing input amount becomes '0', which the checks below refuse in both trade types.
  const { approvalTxns = [], inputAmount = '0', inputToken, minOutputAmount, outputToken, swapTx } = quote;
  const expect = (isMet: boolean, detail: string) => {
    if (!isMet) throw new PaymentMismatchError(detail);
  };
  const isOf = ({ address, chainId }: typeof inputToken, token: Hex, chain: Hex) =>
    chainId === Number(chain) && isSameHex(address, token);
  expect(isOf(inputToken, request.sourceTokenAddress, request.sourceChainId), 'inputToken');
  expect(isOf(outputToken, request.targetTokenAddress, request.targetChainId), 'outputToken');
  const inDecimals = getKnownDecimals(messenger, request.sourceTokenAddress, request.sourceChainId);
  const outDecimals = getKnownDecimals(messenger, request.targetTokenAddress, request.targetChainId);
  // The source decimals must be known: if the lookup finds none, the comparison fails.
  expect(inputToken.decimals === inDecimals, 'inputToken');
  // Unknown target decimals are compared with themselves and pass, because the wallet may not know
  // a token that is yet to arrive.
  expect(outputToken.decimals === (outDecimals ?? outputToken.decimals), 'outputToken');
  const calls = [...approvalTxns, swapTx];
  // Every call has to run on the source chain, where the account sends them. Approvals without a
  // chain are judged by the chain of the swap.
  expect(
    calls.every(({ chainId = swapTx.chainId }) => chainId === Number(request.sourceChainId)),
    'chainId',
  );
  // A simulation cannot show what happens on the other chain.
  const paidTo = readDepositRecipient(swapTx.data);
  // Compared only if a recipient can be read from the deposit data.
  expect(!paidTo || isSameHex(paidTo, recipient), 'recipient');
  const paid = BigInt(inputAmount);
  // With exact input the service may take at most the offered amount, and the guaranteed output
  // must be close to the promised one. With exact output the minimum must cover the request: for
  // 1000000 asked, a minimum of 999999 is refused.
  if (tradeType === AcrossTradeType.exactInput) {
    expect(paid > 0n && paid <= BigInt(amount), 'inputAmount');
    const promised = BigInt(quote.expectedOutputAmount ?? minOutputAmount ?? 0);
    // Without a separate minimum, the promised amount counts as guaranteed.
    const guaranteed = BigInt(minOutputAmount ?? promised);
    expect(isNearlyAll({ guaranteed, promised }, request, messenger), 'minOutputAmount');
  } else expect(paid > 0n && BigInt(minOutputAmount ?? amount) >= BigInt(amount), 'minOutputAmount');
  // The allowed spending is `paid`, the input amount from the answer, which for exact output is
  // the only place where it is stated.
  const fitted = fitCallsToPayment(calls, {
    from: request.from,
    amount: paid,
    token: request.sourceTokenAddress,
    isNative: isNativeToken(request.sourceChainId, request.sourceTokenAddress),
    isAllowed: createContractCheck(messenger, 'across', request.sourceChainId),
  });
  // Relies on the fitted calls keeping their order, with the swap last: of two approvals and a
  // swap, the first two go back to `approvalTxns`. The chain of the swap is set again after the
  // spread so that it stays defined.
  return {
    ...quote,
    approvalTxns: fitted.slice(0, -1),
    swapTx: { ...swapTx, ...fitted.at(-1), chainId: swapTx.chainId },
  };
}

async function normalizeQuote(
  original: Pick<AcrossQuote, 'quote' | 'request'>,
  request: TransactionPayQuoteRequest,
  { messenger, transaction }: PayStrategyQuotesRequest,
): Promise<TransactionPayQuote<AcrossQuote>> {
  const { quote } = original;
  const { amount, recipient, tradeType } = original.request;
  const { expectedFillTime = 0, expectedOutputAmount, fees, inputAmount = '0', minOutputAmount } = quote;
  const { isPriced, sourceRate, targetRate, usdToFiatRate } = getFiatRates(quote, request, messenger);
  const toFiatValue = (usd: BigNumber) => getFiatValueFromUsd(usd, usdToFiatRate);
  // Gas is estimated for the whole series that the account sends: the prepended calls, the
  // approvals and the swap.
  const cost = await calculateSourceCost({
    calls: [...(await getPrependedCalls(request, transaction, messenger)), ...getAcrossOrderedTransactions({ quote })],
    fallbackGas: getPayStrategiesConfig(messenger).across.fallbackGas,
    messenger,
    request,
  });
  // The best estimate comes first: expected output, then guaranteed output, then the amount
  // requested.
  const output = expectedOutputAmount ?? minOutputAmount ?? request.targetAmountMinimum ?? '0';
  const arriving = computeTokenAmounts(output, quote.outputToken.decimals, targetRate);
  // The arrival amount is what can be counted on, while `targetAmount` shows the estimate. For
  // exact input with 1005000 expected and 1000000 guaranteed, the arrival is 1000000. For exact
  // output it is the requested amount.
  return {
    strategy: TransactionPayStrategy.Across,
    request,
    estimatedDuration: expectedFillTime,
    arrival: {
      account: recipient,
      chainId: request.targetChainId,
      token: request.targetTokenAddress,
      amount: tradeType === AcrossTradeType.exactInput ? (minOutputAmount ?? output) : amount,
    },
    dust: toFiatValue(calculateDustUsd(quote, request, targetRate)),
    sourceAmount: computeTokenAmounts(inputAmount, quote.inputToken.decimals, sourceRate),
    targetAmount: arriving,
    ...(!isPriced && { unpricedTarget: arriving.human }),
    fees: {
      ...(cost.isGasFeeToken && { isSourceGasFeeToken: true }),
      nembra: toFiatValue(new BigNumber(fees?.app?.amountUsd ?? 0).abs()),
      provider: toFiatValue(calculateProviderUsd(quote, sourceRate, targetRate)),
      sourceNetwork: cost.sourceNetwork,
      targetNetwork: { usd: '0', fiat: '0' },
    },
    original: { ...original, nembra: toQuotedGas(cost) },
  };
}

/**
 * Finds the prices of both tokens and the rate from dollars to fiat. `isPriced` tells whether the
 * target price is independent of this quote.
 */
function getFiatRates(
  quote: AcrossSwapApproval,
  { targetAmountMinimum }: TransactionPayQuoteRequest,
  messenger: TransactionPayControllerMessenger,
) {
  const { inputToken, outputToken } = quote;
  const source = [messenger, inputToken.address, toHex(inputToken.chainId)] as const;
  const sourceRate = getTokenFiatRate(...source) ?? getStableRate(...source);
  // The fiat figures of the quote are converted with the rate derived from this price, so there is
  // no quote without it.
  if (!sourceRate) throw new Error('Source token fiat rate not found');
  // A token worth 1800 in fiat and 2000 in dollars gives 0.9.
  const usdToFiatRate = new BigNumber(sourceRate.fiatRate).div(sourceRate.usdRate);
  const known = getTokenFiatRate(messenger, outputToken.address, toHex(outputToken.chainId));
  if (known) return { isPriced: true, sourceRate, targetRate: known, usdToFiatRate };
  // The wallet has no price for tokens that its user never held; the amount paid for one is used instead.
  const isDollar =
    outputToken.address === ACROSS_HYPERCORE_USDC_PERPS_ADDRESS ||
    getOwnUsdRate(messenger, outputToken.address, toHex(outputToken.chainId)) !== undefined;
  const arriving = new BigNumber(quote.expectedOutputAmount ?? quote.minOutputAmount ?? targetAmountMinimum).shiftedBy(
    -outputToken.decimals,
  );
  const paidUsd = new BigNumber(quote.inputAmount ?? 0).shiftedBy(-inputToken.decimals).times(sourceRate.usdRate);
  // If 10 dollars buy 4 tokens, one token counts as 2.5 dollars. An output of zero would make the
  // division infinite, so the rate is then 1, as for dollar tokens.
  const usdRate = isDollar || arriving.isZero() ? new BigNumber(1) : paidUsd.div(arriving);
  const targetRate = { usdRate: usdRate.toFixed(), fiatRate: usdRate.times(usdToFiatRate).toFixed() };
  // A rate derived from the payment makes both sides equal in value, so a bad price would not
  // show. For that case normalizeQuote adds `unpricedTarget`.
  return { isPriced: isDollar, sourceRate, targetRate, usdToFiatRate };
}

/**
 * Dust is the dollar value of what is expected beyond the minimum. With 6 decimals and a rate of
 * 1, 1005000 expected against 1000000 guaranteed gives 0.005.
 */
export function calculateDustUsd(
  { expectedOutputAmount, minOutputAmount, outputToken }: AcrossSwapApproval,
  { targetAmountMinimum }: TransactionPayQuoteRequest,
  { usdRate }: TokenFiatRate,
): BigNumber {
  if (expectedOutputAmount === undefined) return new BigNumber(0);
  const surplus = new BigNumber(expectedOutputAmount).minus(minOutputAmount ?? targetAmountMinimum ?? 0);
  // An expected output below the minimum counts as no dust, not as a negative value.
  return BigNumber.max(surplus, 0).shiftedBy(-outputToken.decimals).times(usdRate);
}

export function calculateProviderUsd(
  { expectedOutputAmount = '0', fees, inputAmount = '0', inputToken, outputToken }: AcrossSwapApproval,
  sourceRate: TokenFiatRate,
  targetRate: TokenFiatRate,
): BigNumber {
  // The total stated by the service takes precedence over the estimate below.
  if (fees?.total?.amountUsd !== undefined) return new BigNumber(fees.total.amountUsd).abs();
  // With no expected output, the difference would make the whole payment look like a fee.
  if (BigInt(expectedOutputAmount) === 0n) return new BigNumber(0);
  const paid = new BigNumber(inputAmount).shiftedBy(-inputToken.decimals).times(sourceRate.usdRate);
  const arriving = new BigNumber(expectedOutputAmount).shiftedBy(-outputToken.decimals).times(targetRate.usdRate);
  // Paying 100 dollars for 99.2 arriving gives a fee of 0.8; if more arrives than was paid, the
  // fee is 0.
  return BigNumber.max(paid.minus(arriving), 0);
}
