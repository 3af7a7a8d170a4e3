/*
 * Calculates what a quote costs and returns: sent amount, network and relayer fees, adjusted
 * return and price impact. Raw amounts are turned into whole tokens and pass through `toValues`,
 * which attaches the value in the display currency and in dollars. Later steps build on those
 * results: the relayer fee needs the sent amount, the total network fee needs gas and relayer fee,
 * and the cost needs the adjusted return. Figures travel as decimal strings and are calculated
 * with BigNumber, so that no digits are lost. An unknown figure stays undefined, which keeps it
 * distinct from zero.
 */
import { isNativeAddress } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import * as v from 'valibot';
import { type BridgeAsset, FloatStringSchema, type Quote } from '../schemas';
import { assetIdsMatch, calcNormalizedTokenAmount, type Figure, isGiven, toText } from './amounts';
import type { AssetExchangeRate, FiatValues, QuoteMetadata, QuoteResponse, TokenAmountValues } from './types';

const GWEI_DECIMALS = 9;
const NATIVE_DECIMALS = 18;
/**
 * Several functions return this same object, so a write to one result would change the others.
 */
const NOTHING: TokenAmountValues = { amount: undefined, valueInCurrency: undefined, usd: undefined };

/**
 * A rate of 0 is a known rate and gives "0"; only a missing or empty one gives undefined.
 */
const times = (amount: BigNumber, rate: Figure | undefined) => (isGiven(rate) ? toText(amount.times(rate)) : undefined);

/** An amount in whole tokens, with its value. */
export function toValues(amount: BigNumber, { exchangeRate, usdExchangeRate }: AssetExchangeRate): TokenAmountValues {
  return {
    amount: toText(amount),
    valueInCurrency: times(amount, exchangeRate),
    usd: times(amount, usdExchangeRate),
  };
}

export function calcNonEvmTotalNetworkFee(
  { nonEvmFeesInNative }: Pick<QuoteResponse, 'nonEvmFeesInNative'>,
  rates: AssetExchangeRate,
): TokenAmountValues {
  return nonEvmFeesInNative ? toValues(new BigNumber(nonEvmFeesInNative), rates) : NOTHING;
}

/** Everything that is sent for the trade. An intent's fees are included in its amount. */
export function calcSentAmount(
  { srcTokenAmount, srcAsset, feeData, intent }: Pick<Quote, 'srcTokenAmount' | 'srcAsset' | 'feeData' | 'intent'>,
  rates: AssetExchangeRate,
  isWithoutFees = false,
): TokenAmountValues {
  // Add only these fees: others are not checked, and a fee of "NaN" would hide the sent amount.
  const fees = intent || isWithoutFees ? [] : [feeData.nembrabridge, feeData.txFee];
  // Fees are added in smallest units, before the decimals are applied, and only if they are paid
  // in the source token. A fee in another token has other units and would falsify the sum.
  const total = fees
    .filter((fee) => assetIdsMatch(fee?.asset.assetId, srcAsset.assetId))
    .reduce((sum, fee) => sum.plus(fee?.amount ?? 0), new BigNumber(srcTokenAmount));
  return toValues(calcNormalizedTokenAmount(total, srcAsset.decimals), rates);
}

export function calcBatchFees(amount: string, asset: BridgeAsset, rates: AssetExchangeRate) {
  const fee = toValues(calcNormalizedTokenAmount(amount, asset.decimals), rates);
  // Unknown values become null here, unlike the undefined in the other results.
  return { amount: fee.amount, valueInCurrency: fee.valueInCurrency ?? null, usd: fee.usd ?? null, asset };
}

/** The coins that a trade sends beyond its amount. */
export function calcRelayerFee(
  sentAmount: TokenAmountValues,
  { quote, trade }: Pick<QuoteResponse, 'quote' | 'trade'>,
  rates: AssetExchangeRate,
): TokenAmountValues | undefined {
  const value = typeof trade === 'object' && 'value' in trade ? (trade.value as string | undefined) : undefined;
  // A trade without a `value`, such as one that is a plain string, gives an object with undefined
  // fields. The function itself returns undefined only if there is a value but no surplus.
  if (!value) return NOTHING;
  // BigNumber also reads hexadecimal text with a 0x prefix.
  const coins = calcNormalizedTokenAmount(new BigNumber(value), NATIVE_DECIMALS);
  const isNativeSource = isNativeAddress(quote.srcAsset.address) || isNativeAddress(quote.srcAsset.assetId);
  // Coins sent as the source amount are no fee: 1.002 coins in the trade minus 1 sent leaves
  // 0.002. If a token is sold, the whole value is the fee.
  const fee = isNativeSource ? coins.minus(sentAmount.amount ?? 0) : coins;
  return fee.gt(0) ? toValues(fee, rates) : undefined;
}

/**
 * The units differ: the limits count gas, the price per gas is in gwei and the L1 fee is in wei,
 * written as hexadecimal.
 */
type GasLimits = {
  approvalGasLimit?: number | null;
  resetApprovalGasLimit?: number | null;
  tradeGasLimit?: number | null;
  l1GasFeesInHexWei?: string;
  feePerGasInDecGwei?: string;
  nativeToDisplayCurrencyExchangeRate?: string;
  nativeToUsdExchangeRate?: string;
};

export function calcTotalGasFee({
  approvalGasLimit,
  resetApprovalGasLimit,
  tradeGasLimit,
  l1GasFeesInHexWei,
  feePerGasInDecGwei = '0',
  nativeToDisplayCurrencyExchangeRate,
  nativeToUsdExchangeRate,
}: GasLimits): TokenAmountValues {
  const limits = [approvalGasLimit, resetApprovalGasLimit, tradeGasLimit].filter(isGiven);
  // True for an empty list too. Without a limit above zero the result is unknown, even if an L1
  // fee is given, because that fee alone would look like the full cost.
  if (limits.every((limit) => !limit)) return NOTHING;
  const gas = limits.reduce((sum, limit) => sum.plus(limit), new BigNumber(0));
  // Wei become gwei here, and the sum becomes whole coins below. With 21,000 gas at 2 gwei and an
  // L1 fee of 1,000,000,000 wei, that is 42,000 + 1 = 42,001 gwei, or 0.000042001 coins.
  const l1FeeInGwei = new BigNumber(l1GasFeesInHexWei ?? 0).shiftedBy(-GWEI_DECIMALS);
  return toValues(gas.times(feePerGasInDecGwei).plus(l1FeeInGwei).shiftedBy(-GWEI_DECIMALS), {
    exchangeRate: nativeToDisplayCurrencyExchangeRate,
    usdExchangeRate: nativeToUsdExchangeRate,
  });
}

/**
 * Trades may also be strings or missing. Both give undefined, which the total leaves out.
 */
const gasLimitOf = (transaction: unknown): number | null | undefined =>
  (transaction as { gasLimit?: number | null } | undefined)?.gasLimit;

export function calcEstimatedAndMaxTotalGasFee({
  bridgeQuote,
  feePerGasInDecGwei,
  exchangeRate,
  usdExchangeRate,
}: AssetExchangeRate & {
  bridgeQuote: Pick<QuoteResponse, 'approval' | 'resetApproval' | 'trade' | 'l1GasFeesInHexWei'>;
  feePerGasInDecGwei?: string;
}): QuoteMetadata['gasFee'] {
  // If the price per gas is undefined, the default of "0" applies and only the L1 fee remains in
  // the total.
  const total = calcTotalGasFee({
    approvalGasLimit: gasLimitOf(bridgeQuote.approval),
    resetApprovalGasLimit: gasLimitOf(bridgeQuote.resetApproval),
    tradeGasLimit: gasLimitOf(bridgeQuote.trade),
    l1GasFeesInHexWei: bridgeQuote.l1GasFeesInHexWei,
    feePerGasInDecGwei,
    nativeToDisplayCurrencyExchangeRate: exchangeRate,
    nativeToUsdExchangeRate: usdExchangeRate,
  });
  return { total };
}

const VALUE_KEYS = ['amount', 'valueInCurrency', 'usd'] as const;

export function calcTotalEstimatedNetworkFee(
  { total }: QuoteMetadata['gasFee'],
  relayerFee: TokenAmountValues | undefined,
): TokenAmountValues {
  // One missing side counts as zero, so gas without a relayer fee still has a total. If both are
  // missing, the sum stays unknown.
  const add = (left: string | undefined, right: string | undefined) =>
    isGiven(left) || isGiven(right) ? toText(new BigNumber(left ?? 0).plus(right ?? 0)) : undefined;
  return Object.fromEntries(VALUE_KEYS.map((key) => [key, add(total[key], relayerFee?.[key])]));
}

export function calcIncludedTxFees(
  { feeData: { txFee }, gasIncluded, gasIncluded7702, srcAsset }: Quote,
  sourceRates: AssetExchangeRate,
  destinationRates: AssetExchangeRate,
): TokenAmountValues | undefined {
  if (!txFee || !(gasIncluded || gasIncluded7702)) return undefined;
  // A fee that isn't paid in the source token is valued at the destination token's rate.
  const rates = assetIdsMatch(txFee.asset.assetId, srcAsset.assetId) ? sourceRates : destinationRates;
  return toValues(calcNormalizedTokenAmount(txFee.amount, txFee.asset.decimals), rates);
}

function subtract(left: FiatValues, right: FiatValues): FiatValues {
  const difference = (key: keyof FiatValues) => {
    const [from, taken] = [left[key], right[key]];
    // Needs both sides, unlike the addition of fees: treating an unknown fee or amount as zero
    // would show a wrong gain or loss.
    return isGiven(from) && isGiven(taken) ? toText(new BigNumber(from).minus(taken)) : undefined;
  };
  return { valueInCurrency: difference('valueInCurrency'), usd: difference('usd') };
}

export function calcAdjustedReturn(
  toTokenAmount: FiatValues,
  totalNetworkFee: FiatValues,
  { feeData: { txFee }, destAsset }: Pick<Quote, 'feeData' | 'destAsset'>,
): FiatValues {
  // A fee in the received token is already deducted.
  if (assetIdsMatch(txFee?.asset.assetId, destAsset.assetId)) {
    return { valueInCurrency: toTokenAmount.valueInCurrency, usd: toTokenAmount.usd };
  }
  // The subtraction is by value, as the received token and the network fee can be different
  // assets.
  return subtract(toTokenAmount, totalNetworkFee);
}

/** The value lost between sending and receiving. Negative if the user gains. */
export const calcCost = (adjustedReturn: FiatValues, sentAmount: FiatValues): FiatValues =>
  subtract(sentAmount, adjustedReturn);

export function calcSlippagePercentage(adjustedReturn: FiatValues, sentAmount: FiatValues): BigNumber | null {
  const cost = calcCost(adjustedReturn, sentAmount);
  // The display currency comes first; dollars are used only if a figure is missing there.
  for (const key of ['valueInCurrency', 'usd'] as const) {
    const [lost, sent] = [cost[key], sentAmount[key]];
    // The sign is dropped: for 100 sent, a return of 98 and one of 102 both give 2.
    if (lost && sent) return new BigNumber(lost).div(sent).times(100).abs();
  }
  return null;
}

/** How far the wallet's prices may differ from the quote's, in percent of the sent value. */
const PRICE_MARGIN = 10;

/**
 * The price impact in percent: the quote's figure, or the loss by the wallet's own prices if that is far greater.
 */
export function judgePriceImpact(
  told: string | number | undefined,
  { sentAmount, toTokenAmount }: Partial<Pick<QuoteMetadata, 'sentAmount' | 'toTokenAmount'>>,
): string | undefined {
  if (told === undefined) return undefined;
  const [sent, received] = [sentAmount?.usd, toTokenAmount?.usd].map((usd) => new BigNumber(usd ?? Number.NaN));
  // For 100 sent and 85 received the loss is 15. Less the margin of 10 that is 5, which exceeds a
  // claim of 1, so 15 is returned; with 92 received the claim of 1 stands. A missing price makes
  // this NaN, which is never greater, so the claim stands too.
  const lost = new BigNumber(100).minus(received!.div(sent!).times(100)).decimalPlaces(2);
  return toText(lost.minus(PRICE_MARGIN).gt(told) ? lost : new BigNumber(told));
}

/** The difference in value between the sent and received amounts. */
export function calcPriceImpact({
  sentAmount,
  toTokenAmount,
}: Partial<Pick<QuoteMetadata, 'sentAmount' | 'toTokenAmount'>>): FiatValues | undefined {
  if (!sentAmount || !toTokenAmount) return undefined;
  const distance = (key: keyof FiatValues) => {
    const [sent, received] = [sentAmount[key], toTokenAmount[key]];
    // Text that isn't a decimal figure gives undefined here, so that no "NaN" gets into the
    // result.
    const areFigures = v.is(FloatStringSchema, sent) && v.is(FloatStringSchema, received);
    return areFigures ? toText(new BigNumber(sent).minus(received).abs()) : undefined;
  };
  const impact = { valueInCurrency: distance('valueInCurrency'), usd: distance('usd') };
  // The fields are strings, so a difference of "0" counts as known and is kept.
  return impact.valueInCurrency || impact.usd ? impact : undefined;
}
