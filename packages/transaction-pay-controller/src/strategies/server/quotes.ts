/*
 * Turns the server's offers into checked and priced quotes, and picks one for each request. An
 * offer is first fitted to the request, then sorted by output, checked for hidden losses and
 * finally normalized, so the later stages see the limited calls and not those the server sent. The
 * request body accompanies the offers through these stages, because its trade type tells whether
 * its amount is what is paid or what must arrive. When gas has to come out of the spent amount,
 * the whole path runs again with an adjusted request.
 */
import { createModuleLogger } from '@nembra/controller-host';
import { type Hex, toHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { ARBITRUM_USDC_ADDRESS, CHAIN_ID_ARBITRUM, TransactionPayStrategy, USDC_DECIMALS } from '../../constants';
import { getFeatureFlags } from '../../flags';
import { calculateSourceCost } from '../../gas/calculateSourceCost';
import { isGasWithinAmount, reserveGas } from '../../gas/reserveGas';
import { type QuotedGas, toQuotedGas } from '../../payments/buildStepsRequest';
import { getFundingCalls } from '../../payments/getFundingCalls';
import { getFiatValueFromUsd } from '../../quotes/values';
import { getKnownDecimals, getOwnUsdRate, getStableRate } from '../../tokens/getRequiredTokens';
import type {
  PayStrategyQuotesRequest,
  TransactionPayAmount,
  TransactionPayControllerMessenger,
  TransactionPayFiatValue,
  TransactionPayQuote,
  TransactionPayQuoteRequest,
} from '../../types';
import { fitCallsToPayment, PaymentMismatchError } from '../../utils/fitCallsToPayment';
import { projectLogger } from '../../utils/log';
import { readTokenTransfer } from '../../utils/paidCalls';
import { createContractCheck } from '../../utils/quoteChecks';
import { getTokenFiatRate, isNativeToken } from '../../utils/tokens';
import { refuseHiddenLosses } from '../../utils/tryPayment';
import { buildServerQuoteRequest, byOutput } from './buildServerQuoteRequest';
import { checkSignature } from './checkSignature';
import {
  fetchServerQuote,
  isSignatureStep,
  isTransactionStep,
  type ServerQuoteRequestBody,
  type ServerResult,
  ServerTradeType,
} from './serverApi';

const log = createModuleLogger(projectLogger, 'server-quotes');
const NO_VALUE: TransactionPayFiatValue = { fiat: '0', usd: '0' };
/**
 * These zero objects are shared between quotes, so they must not be changed in place.
 */
const NO_AMOUNT: TransactionPayAmount = { ...NO_VALUE, human: '0', raw: '0' };

/**
 * The client gas is present only if the user's account pays for its own transactions;
 * normalizeQuote leaves it out for gasless quotes.
 */
export type ServerQuote = ServerResult['quote'] & { provider: string; client?: QuotedGas };

type Context = Pick<
  PayStrategyQuotesRequest,
  'accountSupports7702' | 'isUnfunded' | 'messenger' | 'signal' | 'transaction'
>;

/** The best quote for each request. Empty if any request has no quote. */
export async function getServerQuotes(request: PayStrategyQuotesRequest): Promise<TransactionPayQuote<ServerQuote>[]> {
  // The prediction market's deposit wallet cannot send the steps of a quote.
  const requests = request.requests.filter(({ isPolymarketDepositWallet }) => !isPolymarketDepositWallet);
  const found = await Promise.all(requests.map((quoteRequest) => getBestQuote(quoteRequest, request)));
  const best = found.filter((quote) => quote !== undefined);
  // Compared with the unfiltered list on purpose: of two requests, one from a deposit wallet, at
  // most one quote is found, and the result is empty. A payment is never quoted in part.
  return best.length === request.requests.length ? best : [];
}

/** The best quote that can be sent: if the whole balance is spent, the gas must fit into it. */
async function getBestQuote(quoteRequest: TransactionPayQuoteRequest, context: Context) {
  const [best] = await getQuotesForRequest(quoteRequest, context);
  if (!best || !isGasWithinAmount(quoteRequest, best)) return best;
  // The adjusted request is quoted from the start, so the new best offer may come from another
  // provider than the first.
  return reserveGas(quoteRequest, best, async (adjusted) => {
    const [quote] = await getQuotesForRequest(adjusted, context);
    if (!quote) throw new Error('No provider pays after the gas');
    return quote;
  });
}

/** The offers of all providers, best first. */
export async function getQuotesForRequest(
  quoteRequest: TransactionPayQuoteRequest,
  { accountSupports7702, isUnfunded, messenger, signal, transaction }: Context,
): Promise<TransactionPayQuote<ServerQuote>[]> {
  const body = await buildServerQuoteRequest(quoteRequest, transaction, messenger, accountSupports7702, signal);
  try {
    log('Request body', { source: body.source, target: body.target, amount: body.amount, tradeType: body.tradeType });
    const results = await fetchServerQuote(messenger, body, signal);
    log('Raw quote response', { count: results.length });
    // Sorting here is enough: Promise.all keeps the order and flat only removes the refused
    // offers, so the first quote returned is still the best one.
    const fitting = results.flatMap((result) => fitResult(result, quoteRequest, body, messenger)).sort(byOutput);
    const found = await Promise.all(
      fitting.map(async (result) => {
        const { input, steps } = result.quote;
        const calls = steps.filter(isTransactionStep);
        const paid = { human: input.formatted, raw: input.raw };
        const payment = {
          calls,
          isUnfunded,
          messenger,
          paid,
          request: quoteRequest,
          service: 'server',
          transaction,
        } as const;
        // The refusal becomes a boolean, so one bad offer is left out instead of rejecting
        // Promise.all and taking the good ones with it.
        const isHonest = await refuseHiddenLosses(payment).then(
          () => true,
          () => false,
        );
        return isHonest ? [await normalizeQuote(result, quoteRequest, body, transaction, messenger)] : [];
      }),
    );
    const quotes = found.flat();
    log('Normalized quotes', { count: quotes.length });
    return quotes;
  } catch (error) {
    log('Error fetching quotes', error);
    return [];
  }
}

/**
 * Checks a quote against the request, and limits its allowances to the payment. Empty if the quote does something else.
 */
function fitResult(
  result: ServerResult,
  quoteRequest: TransactionPayQuoteRequest,
  { amount, tradeType }: ServerQuoteRequestBody,
  messenger: TransactionPayControllerMessenger,
): ServerResult[] {
  const { quote } = result;
  const { from, isHyperliquidSource, sourceChainId, sourceTokenAddress: token } = quoteRequest;
  const expect = (isMet: boolean, detail: string) => {
    if (!isMet) throw new PaymentMismatchError(detail);
  };
  try {
    // Parsed inside the try block, so an amount that is not a whole number drops this offer only.
    const paid = BigInt(quote.input.raw);
    const arriving = BigInt(quote.output.raw);
    // With a fixed input of 1000, an offer that takes 1001 or 999 is dropped. With a fixed output
    // of 1000, one that delivers 1005 passes and one that delivers 999 does not.
    if (tradeType === ServerTradeType.ExactInput) {
      expect(paid === BigInt(amount), 'input');
      expect(arriving > 0n, 'output');
    } else expect(paid > 0n && arriving >= BigInt(amount), 'output');
    const isNative = isNativeToken(sourceChainId, token);
    // The exchange counts dollars in smaller units than the wallet shows.
    const decimals = isHyperliquidSource ? USDC_DECIMALS : getKnownDecimals(messenger, token, sourceChainId);
    // quoteRequest still has the wallet's units, since the conversion for the exchange happened on
    // a copy while building the body. The offer's raw input is in the exchange's units and would
    // not match USDC_DECIMALS.
    const units = isHyperliquidSource ? quoteRequest.sourceTokenAmount : quote.input.raw;
    // The formatted amount is used for prices and for limits on signatures, so it must agree with
    // the raw one. With 6 decimals, 1500000 matches "1.5" or "1.50", but not "15". Unknown
    // decimals drop the offer.
    const isSameAmount = decimals !== undefined && new BigNumber(units).shiftedBy(-decimals).eq(quote.input.formatted);
    expect(isSameAmount, 'formatted input');
    const calls = quote.steps.filter(isTransactionStep);
    // A payment out of the exchange is made by signing alone, so an offer with transactions is
    // refused.
    expect(!isHyperliquidSource || calls.length === 0, 'steps');
    const isAllowed = createContractCheck(messenger, 'server', sourceChainId);
    const terms = { raw: quote.input.raw, human: quote.input.formatted, isAllowed, request: quoteRequest };
    // checkSignature limits each signature by itself. The sum is passed on with the calls, so that
    // fitCallsToPayment can take into account what the signatures already allow to be taken.
    const signedAway = quote.steps
      .filter(isSignatureStep)
      .reduce((sum, { sign }) => sum + checkSignature(sign, terms), 0n);
    const fitted = fitCallsToPayment(calls, { from, amount: paid, isAllowed, isNative, signedAway, token });
    // The fitted calls are put back at their old positions, so signatures and transactions keep
    // their order. The lookup works by identity: calls holds the same objects as quote.steps.
    const steps = quote.steps.map((step) => (isTransactionStep(step) ? fitted[calls.indexOf(step)]! : step));
    return [{ ...result, quote: { ...quote, steps } }];
  } catch (error) {
    log('Dropped a quote', { provider: result.provider }, error);
    return [];
  }
}

export async function normalizeQuote(
  { provider, quote }: ServerResult,
  quoteRequest: TransactionPayQuoteRequest,
  body: Pick<ServerQuoteRequestBody, 'amount' | 'calls' | 'recipient' | 'target' | 'tradeType'>,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<TransactionPayQuote<ServerQuote>> {
  const steps = quote.steps.filter(isTransactionStep);
  // An offer with signatures only sends no transaction from the account, so it counts as gasless
  // whatever its flag says. No gas cost is then calculated, and the source network fee is zero.
  const gasless = quote.gasless || steps.length === 0;
  const cost = gasless
    ? undefined
    : await calculateSourceCost({
        calls: [
          ...(await getFundingCalls(quote.input.formatted, quoteRequest, transaction, messenger)),
          ...steps.map(({ data, gasLimit, to, value }) => ({ data, gas: Number(gasLimit ?? 0), to, value })),
        ],
        fallbackGas: getFeatureFlags(messenger).relayFallbackGas,
        messenger,
        request: quoteRequest,
      });
  const { isHyperliquidSource, sourceChainId, sourceTokenAddress } = quoteRequest;
  // Dollars on the exchange are priced as USDC on Arbitrum.
  const [rateToken, rateChainId]: [Hex, Hex] = isHyperliquidSource
    ? [ARBITRUM_USDC_ADDRESS, CHAIN_ID_ARBITRUM]
    : [sourceTokenAddress, sourceChainId];
  const rate = getTokenFiatRate(messenger, rateToken, rateChainId) ?? getStableRate(messenger, rateToken, rateChainId);
  // Fees are quoted in dollars, and the token's two rates give the exchange rate: a token worth
  // 1.8 in fiat and 2 in dollars gives 0.9. Without a rate the factor is 1, and the source
  // amount's values are shown as zero.
  const usdToFiatRate = rate ? new BigNumber(rate.fiatRate).div(rate.usdRate) : new BigNumber(1);
  const toFiatValue = (usd: string) => getFiatValueFromUsd(new BigNumber(usd), usdToFiatRate);
  const human = new BigNumber(quote.input.formatted);
  return {
    strategy: TransactionPayStrategy.Server,
    request: quoteRequest,
    estimatedDuration: quote.duration,
    dust: NO_VALUE,
    sourceAmount: {
      human: human.toFixed(),
      raw: quote.input.raw,
      usd: rate ? human.times(rate.usdRate).toFixed() : '0',
      fiat: rate ? human.times(rate.fiatRate).toFixed() : '0',
    },
    ...readTarget(quote.output, body, usdToFiatRate, messenger),
    arrival: describeArrival(quote.output, body),
    fees: {
      ...(cost?.isGasFeeToken && { isSourceGasFeeToken: true }),
      nembra: toFiatValue(quote.fees.nembra),
      provider: toFiatValue(quote.fees.provider),
      sourceNetwork: cost?.sourceNetwork ?? { estimate: NO_AMOUNT, max: NO_AMOUNT },
      targetNetwork: NO_VALUE,
    },
    original: { ...quote, provider, ...(cost && { client: toQuotedGas(cost) }) },
  };
}

/** An exact output arrives as requested. For an exact input, only the quote tells how much arrives. */
function readTarget(
  { raw }: ServerQuote['output'],
  { target: { chainId: number, token }, tradeType }: Pick<ServerQuoteRequestBody, 'target' | 'tradeType'>,
  usdToFiatRate: BigNumber,
  messenger: TransactionPayControllerMessenger,
): Pick<TransactionPayQuote, 'targetAmount' | 'unpricedTarget'> {
  if (tradeType !== ServerTradeType.ExactInput) return { targetAmount: NO_VALUE };
  const chainId = toHex(number);
  const decimals = getKnownDecimals(messenger, token, chainId);
  // Without decimals the raw output cannot be turned into whole tokens, so no amount could be
  // shown.
  if (decimals === undefined) throw new PaymentMismatchError('output');
  const human = new BigNumber(raw).shiftedBy(-decimals);
  const usdRate = getOwnUsdRate(messenger, token, chainId);
  // A missing price is not an error: the amount is reported in whole tokens instead of a value
  // that would look like zero.
  if (usdRate === undefined) return { targetAmount: NO_VALUE, unpricedTarget: human.toFixed() };
  return { targetAmount: getFiatValueFromUsd(human.times(usdRate), usdToFiatRate) };
}

/** The first call on the target chain transfers the money to its owner. */
function describeArrival(
  { raw }: ServerQuote['output'],
  { amount, calls, recipient, target, tradeType }: Parameters<typeof normalizeQuote>[2],
): TransactionPayQuote['arrival'] {
  // If the body carries calls, the receiver and amount come from that transfer, since the
  // remaining calls use up the money. Otherwise the body's recipient gets the quoted output for a
  // fixed input, or the requested amount for a fixed output.
  const transfer = readTokenTransfer(calls?.[0] ?? {});
  const arriving = tradeType === ServerTradeType.ExactInput ? raw : amount;
  return {
    account: transfer?.recipient ?? recipient,
    chainId: toHex(target.chainId),
    token: target.token,
    amount: transfer ? String(transfer.amount) : arriving,
  };
}
