/*
 * Answers questions about money from a parsed configuration: which payment route applies, how much
 * of an asset to pay, whether USDT settlement is set up and what a wallet's tokens are worth.
 * Amounts to pay use integer arithmetic and throw on bad input. Wallet prices and values are
 * ordinary numbers and become undefined when they cannot be determined.
 */
import { areAddressesEqual, isPositiveDecimal, isSameHex } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { invalidVornField, VornApiError } from '../VornApiError';
import type { VornPaymentAsset, VornPaymentRoute, VornPublicConfig, VornUsdtSettlementConfig } from './types';

/** Undefined for an unavailable mode. */
export function getVornPaymentRoute(config: VornPublicConfig, mode = config.paymentMode): VornPaymentRoute | undefined {
  // A listed route takes precedence over the top-level payment fields, even for the default mode.
  const listed = config.paymentRoutes?.find(({ paymentMode }) => paymentMode === mode);
  if (listed) return listed;
  const { paymentMode, paymentAssets, paymentSplitBps, paymentQuoteVersion } = config;
  // The split is compared with undefined because a split of 0 is falsy and would otherwise count
  // as missing.
  const isWhole = paymentMode && paymentAssets && paymentSplitBps !== undefined && paymentQuoteVersion;
  if (!isWhole || (mode && mode !== paymentMode)) return undefined;
  return { paymentMode, paymentAssets, paymentSplitBps, paymentQuoteVersion };
}

/**
 * The amount of an asset that is worth the given value, in smallest units. It is rounded up, since a payment that is
 * one unit short is not accepted.
 */
export function calculateVornPaymentAssetAmountRaw(
  valueUsdtRaw: bigint,
  { assetId, decimals, priceUsdtRaw }: Pick<VornPaymentAsset, 'assetId' | 'decimals' | 'priceUsdtRaw'>,
  usdtDecimals: number,
): bigint {
  // Rounding up by `divideUp` is correct only for values that are not negative. The decimals
  // become an exponent, which must be a whole number of zero or more.
  if (valueUsdtRaw < 0n || !Number.isSafeInteger(usdtDecimals) || usdtDecimals < 0) {
    throw invalidVornField('payment amount context');
  }
  const price = priceUsdtRaw.trim();
  // A positive price also rules out division by zero below.
  if (!isPositiveDecimal(price)) throw invalidVornField(`payment asset ${assetId} price`);
  const [whole = '', fraction = ''] = price.split('.');
  // Multiplied before any division, because integer division would discard the fraction.
  const scaledValue = valueUsdtRaw * tenTo(decimals);
  if (fraction === '') return divideUp(scaledValue, BigInt(whole));

  // A decimal point changes the unit: "2" is two smallest units of USDT, "2.0" is two whole USDT.
  if (assetId.trim().toUpperCase() !== 'VORN') throw invalidVornField(`payment asset ${assetId} raw price`);
  // The point is removed from the price and both sides are scaled to make up for it. At "0.5" with
  // 18 and 6 decimals, 1,000,000 raw USDT gives 10^25 / (5 × 10^6) = 2 × 10^18, or two whole
  // tokens.
  return divideUp(scaledValue * tenTo(fraction.length), BigInt(whole + fraction) * tenTo(usdtDecimals));
}

export function getVornUsdtSettlementConfig(config: VornPublicConfig): VornUsdtSettlementConfig | undefined {
  return config.usdtCodeHash && { tokenAddress: config.usdtToken, codeHash: config.usdtCodeHash };
}

export function requireVornUsdtSettlementConfig(config: VornPublicConfig): VornUsdtSettlementConfig {
  const settlement = getVornUsdtSettlementConfig(config);
  if (!settlement) throw new VornApiError('VORN USDT settlement is not configured');
  return settlement;
}

/** Undefined for a token that the programme does not price. */
export function getVornWalletTokenPriceUsd(
  config: VornPublicConfig | undefined,
  chainHex: string | undefined,
  tokenAddress: string | undefined,
): number | undefined {
  // The same address can be another token on another chain, so prices apply only to the configured
  // one.
  if (!config || !tokenAddress || !isSameHex(chainHex, config.chainHex)) return undefined;
  const isToken = (address: string) => areAddressesEqual(address, tokenAddress);
  // The market price wins over `vornPriceUsdt`. With neither, the conversion gives NaN and the
  // result is undefined.
  if (isToken(config.vornToken)) return positive(Number(config.marketPrices?.VORN ?? config.vornPriceUsdt));
  if (isToken(config.usdtToken)) return 1;
  // An asset without an `enabled` flag counts as enabled.
  const asset = config.paymentAssets?.find((listed) => listed.enabled !== false && isToken(listed.tokenAddress));
  // The raw price is converted to whole USDT: 2500000 at six decimals is 2.5. An asset that was
  // not found gives NaN, hence undefined.
  return positive(Number(asset?.priceUsdtRaw) / 10 ** config.usdtDecimals);
}

export function getVornWalletTokenFiatValue(balanceText: string, priceUsd: number | undefined): number | undefined {
  const price = positive(Number(priceUsd));
  // Accepts plain decimals such as "3" or "0.25"; an empty text, "-1" and "1e3" give undefined.
  if (price === undefined || !/^\d+(\.\d+)?$/.test(balanceText)) return undefined;
  // Decimal arithmetic keeps 3 × 0.1 at 0.3.
  const value = new BigNumber(balanceText).times(String(price)).toNumber();
  // A balance with hundreds of digits can exceed the range of a number and become infinite.
  return Number.isFinite(value) ? value : undefined;
}

const tenTo = (power: number) => 10n ** BigInt(power);
/**
 * Adding the divisor less one rounds up without changing exact results: 10 / 3 gives 12 / 3 = 4,
 * and 9 / 3 gives 11 / 3 = 3.
 */
const divideUp = (dividend: bigint, divisor: bigint) => (dividend + divisor - 1n) / divisor;
/**
 * Turns zero, negative numbers, NaN and infinity into undefined, so callers have one case for "no
 * price".
 */
const positive = (value: number) => (Number.isFinite(value) && value > 0 ? value : undefined);
