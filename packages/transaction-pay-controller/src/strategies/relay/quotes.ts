import { type Hex, isSameHex, toHex } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import {
  ARBITRUM_USDC_ADDRESS,
  CHAIN_ID_ARBITRUM,
  CHAIN_ID_HYPERCORE,
  TokenAddressTarget,
  TransactionPayStrategy,
} from '../../constants';
import { getFeatureFlags } from '../../flags';
import { calculateSourceCost } from '../../gas/calculateSourceCost';
import { type QuotedGas, toQuotedGas } from '../../payments/buildStepsRequest';
import { getFundingCalls } from '../../payments/getFundingCalls';
import { getFiatValueFromUsd, sumAmounts } from '../../quotes/values';
import { getKnownDecimals, getOwnUsdRate, getStableRate } from '../../tokens/getRequiredTokens';
import type {
  PayStrategyQuotesRequest,
  TransactionPayControllerMessenger,
  TransactionPayQuote,
  TransactionPayQuoteRequest,
} from '../../types';
import { fitCallsToPayment, PaymentMismatchError } from '../../utils/fitCallsToPayment';
import { readTokenTransfer } from '../../utils/paidCalls';
import { createContractCheck, isNearlyAll } from '../../utils/quoteChecks';
import {
  getLiveTokenBalance,
  getNativeToken,
  getTokenFiatRate,
  isNativeToken,
  isStablecoin,
  normalizeTokenAddress,
} from '../../utils/tokens';
import { buildRelayBody } from './buildBody';
import { getRelayMaxGasStationQuote } from './getRelayMaxGasStationQuote';
import { log } from './log';
import { acceptsDelegatedCalls, canRelayExecute } from './payByExecute';
import {
  fetchRelayQuote,
  getRelayRequestId,
  getRelayTransactionStepData,
  type RelayQuote,
  type RelayQuoteAnswer,
  type RelayQuoteRequestBody,
  type RelayStepCall,
  RelayTradeType,
} from './relayApi';
import { applyHyperliquidActivationFee, isRelayQuoteRequest, normalizeRequest } from './requests';
import { validateRelayQuotes } from './validateRelayQuotes';

/** The stored part of an answer. The calls for the target chain contain signatures, so they stay with the service. */
export type RelayOriginal = RelayQuoteAnswer & {
  requestId: string;
  /** The calls of the steps, with every allowance reduced to the paid amount. */
  calls: RelayStepCall[];
  nembra: QuotedGas & { isExecute?: boolean; isMaxGasStation?: boolean };
};
export type RelayPayQuote = TransactionPayQuote<RelayOriginal>;

/** A margin on the maximum gas cost, which may have risen by the next quote. */
const POST_QUOTE_GAS_MULTIPLIER = 1.05;

export async function getRelayQuotes(context: PayStrategyQuotesRequest): Promise<RelayPayQuote[]> {
  const { isUnfunded, messenger, signal, transaction } = context;
  log('Fetching quotes', context.requests);
  try {
    const requests = await Promise.all(
      context.requests
        .filter(isRelayQuoteRequest)
        .map((request) =>
          applyHyperliquidActivationFee(normalizeRequest(request, transaction), messenger, transaction, signal),
        ),
    );
    log('Normalized requests', requests);
    const quotes = await Promise.all(requests.map((request) => getQuoteWithMaxAmountHandling(request, context)));
    await validateRelayQuotes({ isUnfunded, messenger, quotes, signal, transaction });
    return quotes;
  } catch (error) {
    log('Error fetching quotes', error);
    throw error;
  }
}

const getQuoteWithMaxAmountHandling = (request: TransactionPayQuoteRequest, fullRequest: PayStrategyQuotesRequest) =>
  request.isMaxAmount && !request.isPostQuote
    ? getRelayMaxGasStationQuote({ fullRequest, getSingleQuote, messenger: fullRequest.messenger, request })
    : getQuoteWithPostQuoteGasHandling(request, fullRequest);

/** If the delivered token also pays the gas, requests a second quote for the amount that is left. */
export async function getQuoteWithPostQuoteGasHandling(
  request: TransactionPayQuoteRequest,
  fullRequest: PayStrategyQuotesRequest,
): Promise<RelayPayQuote> {
  const phase1 = await getSingleQuote(request, fullRequest);
  const { isPostQuote, sourceBalanceRaw, sourceChainId, sourceTokenAddress, sourceTokenAmount } = request;
  const { isSourceGasFeeToken, sourceNetwork } = phase1.fees;
  const isCostInSource = isSourceGasFeeToken || isNativeToken(sourceChainId, sourceTokenAddress);
  if (!isPostQuote || phase1.original.nembra.isExecute || !isCostInSource) return phase1;
  const gasCostRaw = new BigNumber(sourceNetwork.max.raw)
    .times(POST_QUOTE_GAS_MULTIPLIER)
    .integerValue(BigNumber.ROUND_CEIL);
  const existingHeadroom = new BigNumber(sourceBalanceRaw).minus(sourceTokenAmount);
  if (existingHeadroom.gte(gasCostRaw)) {
    log('Sufficient existing balance for gas, skipping subtraction', { existingHeadroom, gasCostRaw });
    return phase1;
  }
  const adjusted = new BigNumber(sourceTokenAmount).minus(gasCostRaw).integerValue(BigNumber.ROUND_DOWN);
  log('Subtracting gas from source for post-quote two-call', { gasCostRaw, adjustedSourceAmount: adjusted });
  if (!adjusted.gt(0)) {
    log('Insufficient balance after gas subtraction for post-quote, using phase 1');
    return phase1;
  }
  try {
    const phase2 = await getSingleQuote({ ...request, sourceTokenAmount: adjusted.toFixed() }, fullRequest);
    if (!isSourceGasFeeToken || phase2.fees.isSourceGasFeeToken) return phase2;
    log('Phase 2 lost gas fee token eligibility, falling back to phase 1');
  } catch (error) {
    log('Phase 2 quote failed, falling back to phase 1', error);
  }
  return phase1;
}

export async function getSingleQuote(
  request: TransactionPayQuoteRequest,
  fullRequest: PayStrategyQuotesRequest,
): Promise<RelayPayQuote> {
  const body = await buildRelayBody(request, fullRequest);
  const quote = await fetchRelayQuote(fullRequest.messenger, body, fullRequest.signal);
  return normalizeQuote(quote, request, fullRequest);
}

export async function normalizeQuote(
  { request: body, ...answer }: RelayQuote,
  request: TransactionPayQuoteRequest,
  context: PayStrategyQuotesRequest,
): Promise<RelayPayQuote> {
  const { messenger, transaction } = context;
  const { currencyIn, currencyOut, timeEstimate = 0 } = answer.details;
  const { sourceFiatRate, usdToFiatRate } = getFiatRates(messenger, request);
  const toFiatValue = (usd: BigNumber.Value) => getFiatValueFromUsd(new BigNumber(usd), usdToFiatRate);
  const calls = checkRelayQuote(answer, body, request, messenger);
  const appUsd = new BigNumber(answer.fees.app?.amountUsd ?? 0);
  const activationUsd = new BigNumber(request.hyperliquidActivationFeeUsd ?? 0);
  const providerUsd = getSubsidizedFeeAmountUsd(messenger, answer).gt(0)
    ? activationUsd
    : calculateProviderFee(answer).minus(appUsd).plus(activationUsd);
  const sentUsd = new BigNumber(currencyIn.amountFormatted).times(sourceFiatRate.usdRate);
  const targetRate = getOwnUsdRate(
    messenger,
    normalizeTokenAddress(request.targetTokenAddress, request.targetChainId, TokenAddressTarget.Nembra),
    request.targetChainId,
  );

  const isSentBySigning = request.sourceChainId === CHAIN_ID_HYPERCORE || request.isPolymarketDepositWallet;
  const cost = isSentBySigning
    ? undefined
    : await calculateSourceCost({
        calls: [...(await getFundingCalls(currencyIn.amountFormatted, request, transaction, messenger)), ...calls],
        fallbackGas: getFeatureFlags(messenger).relayFallbackGas,
        messenger,
        request: {
          ...request,
          sourceTokenAddress: normalizeTokenAddress(
            request.sourceTokenAddress,
            request.sourceChainId,
            TokenAddressTarget.Nembra,
          ),
        },
      });
  const nothing = sumAmounts([]);
  const isExecute =
    cost !== undefined &&
    !cost.isGasFeeToken &&
    canRelayExecute(request, context) &&
    !(await hasCoinsFor(cost.sourceNetwork.max.raw, calls, request, messenger)) &&
    (await acceptsDelegatedCalls(request, messenger));
  return {
    strategy: TransactionPayStrategy.Relay,
    request,
    estimatedDuration: timeEstimate,
    sourceAmount: {
      human: currencyIn.amountFormatted,
      raw: currencyIn.amount,
      ...toFiatValue(sentUsd.isZero() ? currencyIn.amountUsd : sentUsd),
    },
    targetAmount: toFiatValue(
      targetRate ? new BigNumber(currencyOut.amountFormatted).times(targetRate) : currencyOut.amountUsd,
    ),
    // Without a price of the wallet's own, the service could claim any value.
    ...(!targetRate && { unpricedTarget: currencyOut.amountFormatted }),
    arrival: describeArrival(answer, body, request),
    dust: toFiatValue(calculateDustUsd(answer, request)),
    fees: {
      nembra: toFiatValue(appUsd),
      provider: toFiatValue(providerUsd),
      sourceNetwork: (!isExecute && cost?.sourceNetwork) || { estimate: nothing, max: nothing },
      targetNetwork: toFiatValue(0),
      isSourceGasFeeToken: cost?.isGasFeeToken ?? false,
    },
    original: {
      ...answer,
      requestId: getRelayRequestId(answer),
      calls,
      nembra: {
        ...(cost ? toQuotedGas(cost) : { gasLimits: [], is7702: false, maxFeePerGas: '0' }),
        ...(isExecute && { isExecute }),
      },
    },
  };
}

/** The first call on the target chain transfers the money to its owner. */
function describeArrival(
  { details: { currencyOut } }: RelayQuoteAnswer,
  { amount, recipient: account, tradeType, txs }: RelayQuoteRequestBody,
  { targetChainId: chainId, targetTokenAddress: token }: TransactionPayQuoteRequest,
): TransactionPayQuote['arrival'] {
  const transfer = readTokenTransfer(txs?.[0] ?? {});
  if (transfer) return { account: transfer.recipient, chainId, token, amount: String(transfer.amount) };
  const isExactInput = tradeType === RelayTradeType.ExactInput;
  const guaranteed = currencyOut.minimumAmount ?? currencyOut.amount;
  return { account, chainId, token, amount: isExactInput ? guaranteed : amount };
}

async function hasCoinsFor(
  gasCostRaw: string,
  calls: readonly RelayStepCall[],
  { from, sourceChainId }: TransactionPayQuoteRequest,
  messenger: TransactionPayControllerMessenger,
): Promise<boolean> {
  const coins = await getLiveTokenBalance(messenger, from, sourceChainId, getNativeToken(sourceChainId));
  return BigInt(coins) >= calls.reduce((sum, { value }) => sum + BigInt(value), BigInt(gasCostRaw));
}

/** Checks the answer against the request, and returns only the calls that pay. */
function checkRelayQuote(
  answer: RelayQuoteAnswer,
  { amount, tradeType, useDepositAddress }: RelayQuoteRequestBody,
  request: TransactionPayQuoteRequest,
  messenger: TransactionPayControllerMessenger,
): RelayStepCall[] {
  const { currencyIn, currencyOut } = answer.details;
  const expect = (isMet: boolean, detail: string) => {
    if (!isMet) throw new PaymentMismatchError(detail);
  };
  const isOf = ({ currency }: typeof currencyIn, token: Hex, chainId: Hex) =>
    currency.chainId === Number(chainId) && isSameHex(currency.address, token);
  expect(isOf(currencyIn, request.sourceTokenAddress, request.sourceChainId), 'currencyIn');
  expect(isOf(currencyOut, request.targetTokenAddress, request.targetChainId), 'currencyOut');
  const paid = BigInt(currencyIn.amount);
  const inDecimals = getKnownDecimals(messenger, request.sourceTokenAddress, request.sourceChainId);
  const outDecimals = getKnownDecimals(messenger, request.targetTokenAddress, request.targetChainId);
  const isFormatted = ({ amount, amountFormatted }: typeof currencyIn, decimals: number) =>
    new BigNumber(amount).shiftedBy(-decimals).eq(amountFormatted);
  expect(inDecimals !== undefined && isFormatted(currencyIn, inDecimals), 'amountFormatted');
  expect(isFormatted(currencyOut, outDecimals ?? currencyOut.currency.decimals), 'amountFormatted');
  const guaranteed = BigInt(currencyOut.minimumAmount ?? currencyOut.amount);
  if (tradeType === RelayTradeType.ExactInput) {
    expect(paid > 0n && paid <= BigInt(amount), 'amount');
    const amounts = { guaranteed, promised: BigInt(currencyOut.amount) };
    expect(isNearlyAll(amounts, request, messenger), 'minimumAmount');
  } else expect(paid > 0n && guaranteed >= BigInt(amount), 'minimumAmount');
  // Payments there need only signatures, which are built and checked after the user has agreed.
  if (request.sourceChainId === CHAIN_ID_HYPERCORE) return [];
  const calls = getRelayTransactionStepData(answer);
  // The wallet itself builds the calls of the deposit wallet.
  if (useDepositAddress) return calls;
  expect(calls.length > 0, 'steps');
  expect(
    calls.every(({ chainId }) => chainId === undefined || chainId === Number(request.sourceChainId)),
    'chainId',
  );
  return fitCallsToPayment(calls, {
    from: request.from,
    amount: paid,
    token: request.sourceTokenAddress,
    isNative: isNativeToken(request.sourceChainId, request.sourceTokenAddress),
    isAllowed: createContractCheck(messenger, 'relay', request.sourceChainId),
  });
}

const calculateProviderFee = ({ details: { currencyIn, currencyOut }, fees }: RelayQuoteAnswer): BigNumber =>
  fees.relayer?.amountUsd === undefined
    ? BigNumber.max(0, new BigNumber(currencyIn.amountUsd).minus(currencyOut.amountUsd))
    : new BigNumber(fees.relayer.amountUsd).plus(fees.app?.amountUsd ?? 0);

export function calculateDustUsd(
  { details: { currencyOut } }: Pick<RelayQuoteAnswer, 'details'>,
  { targetAmountMinimum }: Pick<TransactionPayQuoteRequest, 'targetAmountMinimum'>,
): BigNumber {
  const { amount, amountFormatted, amountUsd, currency, minimumAmount = amount } = currencyOut;
  const formatted = new BigNumber(amountFormatted);
  if (formatted.isZero()) return formatted;
  const surplus = new BigNumber(minimumAmount).minus(targetAmountMinimum).shiftedBy(-currency.decimals);
  return surplus.times(new BigNumber(amountUsd).div(formatted));
}

export function getFiatRates(
  messenger: TransactionPayControllerMessenger,
  request: Pick<TransactionPayQuoteRequest, 'isHyperliquidSource' | 'sourceChainId' | 'sourceTokenAddress'>,
) {
  const [address, chainId] = request.isHyperliquidSource
    ? [ARBITRUM_USDC_ADDRESS, CHAIN_ID_ARBITRUM]
    : [request.sourceTokenAddress, request.sourceChainId];
  const token = normalizeTokenAddress(address, chainId, TokenAddressTarget.Nembra);
  const sourceFiatRate = getTokenFiatRate(messenger, token, chainId) ?? getStableRate(messenger, token, chainId);
  if (!sourceFiatRate) throw new Error('Source token fiat rate not found');
  return { sourceFiatRate, usdToFiatRate: new BigNumber(sourceFiatRate.fiatRate).div(sourceFiatRate.usdRate) };
}

export function getSubsidizedFeeAmountUsd(
  messenger: TransactionPayControllerMessenger,
  { fees: { subsidized } }: Pick<RelayQuoteAnswer, 'fees'>,
): BigNumber {
  const amountUsd = new BigNumber(subsidized?.amountUsd ?? 0);
  const { amountFormatted, currency } = subsidized ?? {};
  const isDollar = currency && isStablecoin(messenger, toHex(currency.chainId), currency.address);
  return isDollar && amountFormatted && !amountUsd.isZero() ? new BigNumber(amountFormatted) : amountUsd;
}
