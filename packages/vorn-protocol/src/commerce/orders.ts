/*
 * Parses orders and their quotes and checks what is to be paid. A payment is a list of legs, one
 * for each asset; a record without a list becomes a single USDT leg, so the comparisons handle
 * both forms alike. parseOrder builds on parseOrderQuote, which checks the chain and the wallet.
 * Two separate checks follow: a quote against the legs calculated from the configuration, and an
 * order against its quote. Amounts are decimal strings in smallest units and are calculated as
 * bigint.
 */
import { isSameHex, withoutUndefined } from '@nembra/primitives';
import { calculateVornPaymentAssetAmountRaw } from '../config/pricing';
import type { VornPaymentAsset, VornPublicConfig } from '../config/types';
import {
  fieldsOf,
  isAbsent,
  requireVornAddress,
  requireVornBasisPoints,
  requireVornChainId,
  requireVornDateTime,
  requireVornDecimals,
  requireVornHash,
  requireVornLabel,
  requireVornPositiveAmount,
  requireVornRawAmount,
  requireVornString,
  requireVornWholeNumber,
} from '../fields';
import { assertAddressMatches, assertChainMatches } from '../matches';
import { VornPaymentLegStatus, VornPaymentStatus } from '../statuses';
import { invalidVornField, VornApiError } from '../VornApiError';
import { getVornSettlementSymbol } from './settlementSymbol';
import type { VornOrder, VornOrderQuote, VornPaymentLeg } from './types';

export const VORN_USDT_ASSET_ID = 'USDT';
/** The error code for a quote that no longer fits the configuration: reload the configuration and try again. */
const VORN_PAYMENT_TERMS_CHANGED = 'PAYMENT_TERMS_CHANGED';

export function parseOrder(answer: unknown, config: VornPublicConfig, wallet: string): VornOrder {
  const { data, required, optional } = fieldsOf(answer, 'order');
  // The order's own record is parsed as a quote first, so it needs each required field of a quote
  // and passes the same chain and wallet checks.
  const order = withoutUndefined({
    ...parseOrderQuote(data, config, wallet),
    id: required('id', requireVornString),
    requestId: optional('requestId', requireVornString),
    status: required('status', requireVornString),
    paymentStatus: optional('paymentStatus', requireVornString),
    paymentTxHash: optional('paymentTxHash', requireVornHash),
    paymentLogIndex: optional('paymentLogIndex', requireVornWholeNumber),
    createdAt: required('createdAt', requireVornDateTime),
    updatedAt: required('updatedAt', requireVornDateTime),
  });
  // Without a list of legs, the order's own payment is its only leg.
  if (!isAbsent(data.paymentLegs)) return order;
  // The leg from parseOrderQuote has no payment status, hash or log index. The empty list makes
  // getVornPaymentLegs build it again, this time with those fields of the order.
  return { ...order, paymentLegs: getVornPaymentLegs({ ...order, paymentLegs: [] }, config.usdtDecimals) };
}

export function parseOrderQuote(answer: unknown, config: VornPublicConfig, givenWallet: string): VornOrderQuote {
  const label = 'order quote';
  const { data, required, optional } = fieldsOf(answer, label);
  const chainId = requireVornChainId(data.chainId, label);
  const wallet = required('wallet', requireVornAddress);
  const paymentLegs = parseOrderPaymentLegs(data, config);
  // The cast holds because parseOrderPaymentLegs throws on an empty list and creates one leg when
  // the list is absent.
  const [first] = paymentLegs as [VornPaymentLeg];
  // With several legs the record's own token and receiving address are not even read, and the
  // first leg supplies both. With one leg, the record's own fields come first.
  const ownAddress = (name: string) => (paymentLegs.length > 1 ? undefined : optional(name, requireVornAddress));
  const usdtToken = ownAddress('usdtToken') ?? first.tokenAddress;
  const receivingAddress = ownAddress('receivingAddress') ?? first.collectionAddress;
  const total = paymentLegs.reduce((sum, { valueUsdtRaw }) => sum + BigInt(valueUsdtRaw), 0n);
  // A given amount takes precedence over the sum of the legs. The two are not compared here:
  // assertOrderQuoteMatchesPaymentConfig splits this amount and compares the shares with the legs.
  const amountUsdt = requireVornPositiveAmount(data.amountUsdt ?? String(total), `${label} amountUsdt`);
  assertChainMatches(chainId, config, label);
  assertAddressMatches(wallet, givenWallet, `${label} wallet`);
  return withoutUndefined({
    quoteId: required('quoteId', requireVornString),
    wallet,
    amountUsdt,
    vornAmount: required('vornAmount', requireVornPositiveAmount),
    rateVersion: required('rateVersion', requireVornString),
    chainId,
    usdtToken,
    receivingAddress,
    expiresAt: required('expiresAt', requireVornDateTime),
    paymentLegs,
    powerUsdtRaw: optional('powerUsdtRaw', requireVornRawAmount),
    splitBps: optional('splitBps', requireVornBasisPoints),
    quoteVersion: optional('quoteVersion', requireVornString),
  });
}

/** The legs of an order or a quote. A record without legs is paid completely in USDT, according to its own fields. */
export function getVornPaymentLegs(record: VornOrder | VornOrderQuote, usdtDecimals = 6): VornPaymentLeg[] {
  // An empty list counts as no list, which parseOrder relies on.
  if (record.paymentLegs?.length) return record.paymentLegs;
  const { chainId, usdtToken, amountUsdt, receivingAddress } = record;
  // A quote has none of these fields, so they are undefined for it and are left out of the leg.
  const { paymentTxHash, paymentLogIndex, paymentStatus } = record as Partial<VornOrder>;
  // Any status other than complete leaves the leg without one, and isVornPaymentLegPaid then
  // returns false.
  const status = paymentStatus === VornPaymentStatus.Complete ? VornPaymentLegStatus.Paid : undefined;
  const leg = usdtLeg(
    { chainId, tokenAddress: usdtToken, amountUsdt, collectionAddress: receivingAddress },
    usdtDecimals,
  );
  return [withoutUndefined({ ...leg, status, txHash: paymentTxHash, logIndex: paymentLogIndex })];
}

export function isVornPaymentLegPaid({ status }: VornPaymentLeg): boolean {
  return status === VornPaymentLegStatus.Paid;
}

/**
 * Throws unless each leg has the amount, token and address that follow from the configuration. The configuration must
 * contain the fields of the quote's route; without a route the order is paid in USDT only.
 */
export function assertOrderQuoteMatchesPaymentConfig(quote: VornOrderQuote, config: VornPublicConfig): void {
  const expected = getVornExpectedPaymentLegs(BigInt(quote.amountUsdt), config);
  // A split or version that the quote leaves out counts as agreeing; one that it does contain must
  // be equal.
  const { splitBps = config.paymentSplitBps, quoteVersion = config.paymentQuoteVersion } = quote;
  // The legs may come in any order here, unlike in assertOrderMatchesQuote. The equal lengths rule
  // out an additional leg that the configuration does not expect.
  const isEqual =
    splitBps === config.paymentSplitBps &&
    quoteVersion === config.paymentQuoteVersion &&
    quote.paymentLegs.length === expected.length &&
    expected.every((leg) => quote.paymentLegs.some((given) => isSameLeg(given, leg)));
  if (!isEqual) {
    // The code lets a caller tell changed terms apart from an invalid answer.
    throw new VornApiError('VORN order quote does not match the payment configuration', VORN_PAYMENT_TERMS_CHANGED);
  }
}

/** The payments for an order of this value: the WLD leg pays its share, the other leg the exact remainder. */
function getVornExpectedPaymentLegs(
  amountUsdtRaw: bigint,
  config: Pick<
    VornPublicConfig,
    'chainId' | 'usdtToken' | 'usdtDecimals' | 'usdtCollectionAddress' | 'paymentAssets' | 'paymentSplitBps'
  >,
): VornPaymentLeg[] {
  const { chainId, usdtToken, usdtDecimals, usdtCollectionAddress, paymentAssets, paymentSplitBps } = config;
  // Comparing with undefined keeps a split of 0 valid; a plain truth test would turn it into a
  // payment in USDT only.
  if (!paymentAssets?.length || paymentSplitBps === undefined) {
    if (!usdtCollectionAddress) throw new VornApiError('VORN order payment mode is unavailable');
    const amountUsdt = String(amountUsdtRaw);
    const collectionAddress = usdtCollectionAddress;
    return [usdtLeg({ chainId, tokenAddress: usdtToken, amountUsdt, collectionAddress }, usdtDecimals)];
  }
  // The division rounds down. For 100000001 at 6000 the share is 60000000, and the other leg gets
  // 40000001, so no unit is lost.
  const share = (amountUsdtRaw * BigInt(paymentSplitBps)) / 10_000n;
  return paymentAssets.map((asset) => {
    // Each asset other than WLD gets the whole remainder, so the legs add up to the amount only
    // for WLD plus one other asset.
    const value = asset.assetId.toUpperCase() === 'WLD' ? share : amountUsdtRaw - share;
    return toLeg(asset, value, usdtDecimals);
  });
}

/** Throws unless the order has the terms of its quote. */
export function assertOrderMatchesQuote(order: VornOrder, quote: VornOrderQuote, usdtDecimals: number): void {
  // Both sides go through getVornPaymentLegs, so that records without a list can be compared as
  // well.
  const [legs, quotedLegs] = [getVornPaymentLegs(order, usdtDecimals), getVornPaymentLegs(quote, usdtDecimals)];
  const isEqual =
    order.quoteId === quote.quoteId &&
    order.amountUsdt === quote.amountUsdt &&
    order.vornAmount === quote.vornAmount &&
    legs.length === quotedLegs.length &&
    quotedLegs.every((quoted, index) => {
      // The lengths were compared before this callback runs, so there is a leg at each index.
      const leg = legs[index]!;
      // The price and its source are compared here and not in isSameLeg, because the legs that
      // toLeg calculates from the configuration have neither.
      return (
        isSameLeg(leg, quoted) && leg.priceUsdtRaw === quoted.priceUsdtRaw && leg.priceSource === quoted.priceSource
      );
    });
  if (!isEqual) throw new VornApiError('VORN order does not match quote');
}

function parseOrderPaymentLegs(data: Record<string, unknown>, config: VornPublicConfig): VornPaymentLeg[] {
  const { paymentLegs } = data;
  // Only an absent list means a payment in USDT. An empty list is refused below, so it cannot
  // silently change the way of paying.
  if (isAbsent(paymentLegs)) {
    const tokenAddress = requireVornAddress(data.usdtToken, 'order quote USDT token');
    const collectionAddress = requireVornAddress(data.receivingAddress, 'order quote receiving address');
    const amountUsdt = requireVornPositiveAmount(data.amountUsdt, 'order quote amountUsdt');
    return [usdtLeg({ chainId: config.chainId, tokenAddress, amountUsdt, collectionAddress }, config.usdtDecimals)];
  }
  if (!Array.isArray(paymentLegs) || paymentLegs.length === 0) throw invalidVornField('order paymentLegs');
  const legs = paymentLegs.map(parsePaymentLeg);
  // The ids are put in upper case first, so "WLD" and "wld" count as the same asset.
  if (new Set(legs.map(({ assetId }) => assetId.toUpperCase())).size < legs.length) {
    throw new VornApiError('Duplicate VORN order payment leg');
  }
  return legs;
}

function parsePaymentLeg(item: unknown, index: number): VornPaymentLeg {
  const { required, optional } = fieldsOf(item, `order payment leg ${index}`);
  return withoutUndefined({
    assetId: required('assetId', requireVornString),
    symbol: required('symbol', requireVornLabel),
    tokenAddress: required('tokenAddress', requireVornAddress),
    decimals: required('decimals', requireVornDecimals),
    amountRaw: required('amountRaw', requireVornPositiveAmount),
    valueUsdtRaw: required('valueUsdtRaw', requireVornPositiveAmount),
    priceUsdtRaw: optional('priceUsdtRaw', requireVornPositiveAmount),
    priceSource: optional('priceSource', requireVornString),
    priceObservedAt: optional('priceObservedAt', requireVornDateTime),
    collectionAddress: required('collectionAddress', requireVornAddress),
    status: optional('status', requireVornString),
    txHash: optional('txHash', requireVornHash),
    logIndex: optional('logIndex', requireVornWholeNumber),
    expiresAt: optional('expiresAt', requireVornDateTime),
  });
}

type UsdtPayment = Pick<VornPaymentLeg, 'tokenAddress' | 'collectionAddress'> & { chainId: number; amountUsdt: string };

/**
 * USDT is also the unit in which values are measured, so the amount and the value are the same
 * string. The asset id is fixed, while the symbol depends on the chain.
 */
function usdtLeg({ chainId, tokenAddress, amountUsdt, collectionAddress }: UsdtPayment, decimals: number) {
  const amounts = { amountRaw: amountUsdt, valueUsdtRaw: amountUsdt };
  const symbol = getVornSettlementSymbol(chainId);
  return { assetId: VORN_USDT_ASSET_ID, symbol, tokenAddress, decimals, ...amounts, collectionAddress };
}

/**
 * The value is in units of USDT and the amount in those of the asset: 60000000 at a price of 2.50
 * is 24 WLD, or 24 followed by 18 zeros.
 */
function toLeg(asset: VornPaymentAsset, value: bigint, usdtDecimals: number): VornPaymentLeg {
  const { assetId, symbol, tokenAddress, decimals, collectionAddress } = asset;
  const amountRaw = String(calculateVornPaymentAssetAmountRaw(value, asset, usdtDecimals));
  return { assetId, symbol, tokenAddress, decimals, amountRaw, valueUsdtRaw: String(value), collectionAddress };
}

/**
 * Covers what is paid, in which token and to which address. The symbol, status, hash and prices
 * are left out. Amounts are compared as text, so both sides must write a number the same way.
 */
const isSameLeg = (left: VornPaymentLeg, right: VornPaymentLeg) =>
  isSameHex(left.assetId, right.assetId) &&
  isSameHex(left.tokenAddress, right.tokenAddress) &&
  isSameHex(left.collectionAddress, right.collectionAddress) &&
  left.decimals === right.decimals &&
  left.amountRaw === right.amountRaw &&
  left.valueUsdtRaw === right.valueUsdtRaw;
