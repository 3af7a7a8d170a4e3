/*
 * Works out what a quote costs and returns, and merges the result into the quote.
 * `calcQuoteMetadata` chains the helpers of `./fees`, each result feeding the next: sent and
 * received amounts, network fees, adjusted return, cost. `mergeQuoteMetadata` then tests the
 * quote's format; a version 2 quote also gets whole-token amounts and values inside its own
 * `quote`. The merge builds new objects and leaves its inputs unchanged.
 */
import { isNonEvmChainId, isObject } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import * as v from 'valibot';
import { QuoteResponseSchemaV1 } from '../schemas';
import { calcNormalizedTokenAmount, getAssetIdsForToken, isGiven, toText } from './amounts';
import {
  calcAdjustedReturn,
  calcCost,
  calcEstimatedAndMaxTotalGasFee,
  calcIncludedTxFees,
  calcNonEvmTotalNetworkFee,
  calcPriceImpact,
  calcRelayerFee,
  calcSentAmount,
  calcTotalEstimatedNetworkFee,
  toValues,
} from './fees';
import { selectExchangeRateByAssetId } from './rates';
import type { BridgeQuote, QuoteMetadata, QuoteResponse, RateState, TokenAmountValues, ValuedAmount } from './types';

/** Everything that screens show about a quote beyond its own data. */
export function calcQuoteMetadata(quoteResponse: QuoteResponse, rateState: RateState): QuoteMetadata {
  const { quote } = quoteResponse;
  const { srcAsset, destAsset } = quote;
  const nativeAssetId = getAssetIdsForToken('', quote.srcChainId)[0];
  const rateOf = (assetId: string | undefined) => selectExchangeRateByAssetId(rateState, assetId);
  // Each lookup returns an object, empty if the id or the price is unknown, so the `!` assertions
  // below hold.
  const [sourceRates, destinationRates, nativeRates] = [srcAsset.assetId, destAsset.assetId, nativeAssetId].map(rateOf);
  const sentAmount = calcSentAmount(quote, sourceRates!);
  const receive = (amount: string) =>
    toValues(calcNormalizedTokenAmount(amount, destAsset.decimals), destinationRates!);
  const toTokenAmount = receive(quote.destTokenAmount);
  const isNonEvm = isNonEvmChainId(quote.srcChainId);
  const gasFee = isNonEvm
    ? { total: calcNonEvmTotalNetworkFee(quoteResponse, nativeRates!) }
    : calcEstimatedAndMaxTotalGasFee({
        bridgeQuote: quoteResponse,
        feePerGasInDecGwei: quoteResponse.feePerGasInDecGwei,
        ...nativeRates,
      });
  // An intent is filled by others, so the coins in its trade are never sent.
  const relayerFee = isNonEvm || quote.intent ? undefined : calcRelayerFee(sentAmount, quoteResponse, nativeRates!);
  const totalNetworkFee = isNonEvm ? gasFee.total : calcTotalEstimatedNetworkFee(gasFee, relayerFee);
  const adjustedReturn = calcAdjustedReturn(toTokenAmount, totalNetworkFee, quote);
  // Guards the division for `swapRate`: sending 2 and receiving 5 gives 2.5, but dividing by zero
  // would give Infinity or NaN. An unknown sent amount counts as zero.
  const isSomethingSent = new BigNumber(sentAmount.amount ?? 0).gt(0);
  return {
    sentAmount,
    toTokenAmount,
    minToTokenAmount: receive(quote.minDestTokenAmount),
    swapRate: isSomethingSent ? toText(new BigNumber(toTokenAmount.amount ?? 0).div(sentAmount.amount!)) : undefined,
    gasFee,
    totalNetworkFee,
    adjustedReturn,
    cost: calcCost(adjustedReturn, sentAmount),
    priceImpact: calcPriceImpact({ sentAmount, toTokenAmount }),
    relayerFee,
    includedTxFees: calcIncludedTxFees(quote, sourceRates!, destinationRates!),
  };
}

const REQUIRED = ['sentAmount', 'toTokenAmount', 'minToTokenAmount', 'swapRate', 'gasFee', 'totalNetworkFee'] as const;
const OPTIONAL = ['adjustedReturn', 'cost', 'priceImpact', 'relayerFee', 'includedTxFees'] as const;

/** A copy without empty optional values. */
export function toQuoteMetadataV1(metadata: Partial<QuoteMetadata> | undefined): Partial<QuoteMetadata> {
  if (!metadata) return {};
  // One value that passes `isGiven` keeps the whole entry; an absent entry has no values and is
  // left out. Required keys skip this test and stay even when undefined.
  const filled = OPTIONAL.filter((key) => Object.values(metadata[key] ?? {}).some(isGiven));
  const kept = [...REQUIRED, ...filled].map((key) => [key, metadata[key]]);
  return structuredCopy(Object.fromEntries(kept));
}

const KINDS = ['network', 'relayer', 'txFee'] as const;
const normalize = (amount: string | undefined, entry: ValuedAmount | undefined) => {
  const value = calcNormalizedTokenAmount(amount, entry?.asset?.decimals);
  return value && toText(value);
};

type SecondFormat = Pick<BridgeQuote, 'quote'>;

/** Converts the amounts of a version 2 quote into whole tokens. */
export function toNormalizedAmounts({ quote: { src, dest, feeData } }: SecondFormat) {
  // `flatMap` removes one level of nesting, so an absent kind adds no key. Each list keeps one
  // entry per fee in the original order, because `deepMerge` pairs list elements by index.
  const fees = KINDS.flatMap((kind) =>
    feeData[kind] ? [[kind, feeData[kind].map((fee) => ({ normalizedAmount: normalize(fee.amount, fee) }))]] : [],
  );
  return {
    quote: {
      src: { normalizedAmount: normalize(src.amount, src) },
      dest: { normalizedAmount: normalize(dest.amount, dest), minAmountNormalized: normalize(dest.minAmount, dest) },
      feeData: Object.fromEntries(fees),
    },
  };
}

/** The values of a version 2 quote's amounts. */
export function toQuoteMetadataV2(metadata: Partial<QuoteMetadata>, { quote: { feeData } }: SecondFormat) {
  // Leaves out `amount`, since the quote's own `amount` is in smallest units and later sources win
  // the merge: 1500000 units of a token with 6 decimals would be overwritten with 1.5.
  const worthOf = ({ valueInCurrency, usd }: TokenAmountValues = {}) => ({ valueInCurrency, usd });
  const worths = {
    network: metadata.gasFee?.total,
    relayer: metadata.relayerFee,
    txFee: metadata.includedTxFees,
  };
  const minimum = worthOf(metadata.minToTokenAmount);
  return {
    quote: {
      src: worthOf(metadata.sentAmount),
      dest: {
        ...worthOf(metadata.toTokenAmount),
        minAmountValueInCurrency: minimum.valueInCurrency,
        minAmountUsd: minimum.usd,
      },
      feeData: Object.fromEntries(KINDS.map((kind) => [kind, feeData[kind].map(() => worthOf(worths[kind]))])),
      priceData: { priceImpact: worthOf(metadata.priceImpact) },
    },
  };
}

export function mergeQuoteMetadata<Response extends object>(
  quoteResponse: Response,
  metadata: Partial<QuoteMetadata>,
): Response & Partial<QuoteMetadata> {
  const isFirstFormat = v.is(QuoteResponseSchemaV1, quoteResponse);
  const second = quoteResponse as unknown as SecondFormat;
  // The raw quote must come first, as the base that the derived values extend or replace.
  const sources = isFirstFormat
    ? [quoteResponse, metadata]
    : [quoteResponse, toNormalizedAmounts(second), toQuoteMetadataV2(metadata, second), metadata];
  return deepMerge(sources) as Response & Partial<QuoteMetadata>;
}

/**
 * The outermost object has depth 0, so a value 40 keys deep passes and one 41 keys deep throws. A
 * cyclic object also ends in this error instead of overflowing the stack.
 */
const MERGE_DEPTH = 40;

/** Merges objects key by key. Later sources win; `undefined` overwrites nothing. */
function deepMerge(sources: unknown[], depth = 0): unknown {
  if (depth > MERGE_DEPTH) throw new Error('The quote is nested too deeply');
  const given = sources.filter((source) => source !== undefined);
  const last = given.at(-1);
  if (!isContainer(last)) return last;
  // The last value decides the kind. Earlier sources of another kind are dropped: a list followed
  // by an object gives only the object.
  const alike = given.filter((source) => isContainer(source) && Array.isArray(source) === Array.isArray(last));
  const merged: Record<string, unknown> = Array.isArray(last) ? ([] as never) : {};
  // The keys of a list are its indices, so lists merge by position: [1, 2, 3] and then [9] gives
  // [9, 2, 3].
  for (const key of new Set(alike.flatMap((source) => Object.keys(source as object)))) {
    // JSON from a server can contain this key. Setting it would replace the merged object's prototype.
    if (key === '__proto__') continue;
    // `Object.hasOwn` keeps inherited members out. If one source has a key named `constructor`,
    // the others would otherwise supply the function from their prototype.
    merged[key] = deepMerge(
      alike.map((source) =>
        Object.hasOwn(source as object, key) ? (source as Record<string, unknown>)[key] : undefined,
      ),
      depth + 1,
    );
  }
  return merged;
}

const isContainer = (value: unknown): boolean => Array.isArray(value) || isObject(value);
const structuredCopy = <Value>(value: Value): Value => deepMerge([value]) as Value;
