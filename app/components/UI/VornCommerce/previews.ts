import { formatPercent } from '@nembra/primitives';
import {
  calculateVornPaymentAssetAmountRaw,
  getVornPaymentRoute,
  type VornPaymentAsset,
  type VornPaymentLeg,
  type VornPaymentRoute,
  type VornPublicConfig,
  type VornRedemptionQuote,
} from '@nembra/vorn-protocol';
import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { formatVornRawAmount, parseVornAmount } from '~/util/vorn';
import { UNKNOWN_AMOUNT } from '~/util/vorn/write-amounts';

export { UNKNOWN_AMOUNT };

export type VornExchangePreview = { gross: string; fee: string; net: string; rate: string };
export type VornExchangeAmounts = {
  paymentAmountRaw: string;
  grossVornRaw: string;
  feeVornRaw: string;
  netVornRaw: string;
};
export type VornDualPaymentLeg = Pick<
  VornPaymentLeg,
  'assetId' | 'symbol' | 'tokenAddress' | 'decimals' | 'amountRaw' | 'valueUsdtRaw' | 'collectionAddress'
>;

const NO_PREVIEW: VornExchangePreview = {
  gross: UNKNOWN_AMOUNT,
  fee: UNKNOWN_AMOUNT,
  net: UNKNOWN_AMOUNT,
  rate: UNKNOWN_AMOUNT,
};
const WHOLE_BPS = 10_000;
const MILLION = 1_000_000n;

/** How many whole tokens A equal one token B, with six decimals. Undefined for invalid amounts. */
export function formatPaymentAssetRate(
  amountA: bigint | string,
  amountB: bigint | string,
  decimalsA: number,
  decimalsB: number,
): string | undefined {
  const [a, b] = [toWhole(amountA), toWhole(amountB)];
  const areDecimals = [decimalsA, decimalsB].every((value) => Number.isInteger(value) && value >= 0 && value <= 255);
  if (!areDecimals || a <= 0n || b <= 0n) return undefined;
  const dividend = a * tenTo(decimalsB);
  const divisor = b * tenTo(decimalsA);
  const millionths = (dividend * MILLION + divisor / 2n) / divisor;
  return millionths === 0n ? '<0.000001' : formatVornRawAmount(millionths, 6);
}

/** What an entered amount of USDT buys: scaled from the quote, or else at the list price. */
export function getDirectExchangePreview(
  amountText: string,
  usdtDecimals: number | undefined,
  vornDecimals: number | undefined,
  priceText: string | undefined,
  quote: VornExchangeAmounts | undefined,
  showNet = false,
): VornExchangePreview {
  if (amountText.trim() === '' || usdtDecimals === undefined || vornDecimals === undefined) return NO_PREVIEW;
  return orElse(NO_PREVIEW, () => {
    const value = parseVornAmount(amountText, usdtDecimals);
    const quoted = BigInt(quote?.paymentAmountRaw ?? 0);
    if (quote && quoted > 0n) {
      const scale = (raw: string) => formatVornRawAmount((value * BigInt(raw)) / quoted, vornDecimals);
      const { rate } = getQuotedExchangePreview(quote, usdtDecimals, vornDecimals, priceText);
      return { gross: scale(quote.grossVornRaw), fee: scale(quote.feeVornRaw), net: scale(quote.netVornRaw), rate };
    }
    if (!priceText) return NO_PREVIEW;
    const price = parseVornAmount(priceText, usdtDecimals);
    if (value <= 0n || price <= 0n) return NO_PREVIEW;
    const gross = formatVornRawAmount((value * tenTo(vornDecimals)) / price, vornDecimals);
    return { gross, fee: UNKNOWN_AMOUNT, net: showNet ? gross : UNKNOWN_AMOUNT, rate: toRate(priceText) };
  });
}

/** The figures of an exchange quote. The rate is before the fee. */
export function getQuotedExchangePreview(
  quote: VornExchangeAmounts | undefined,
  usdtDecimals: number | undefined,
  vornDecimals: number | undefined,
  priceText: string | undefined,
): VornExchangePreview {
  if (!quote || vornDecimals === undefined) return NO_PREVIEW;
  return orElse(NO_PREVIEW, () => {
    const format = (raw: string) => formatVornRawAmount(raw, vornDecimals);
    const gross = BigInt(quote.grossVornRaw);
    const unitPrice =
      usdtDecimals === undefined || gross <= 0n
        ? priceText
        : formatVornRawAmount((BigInt(quote.paymentAmountRaw) * tenTo(vornDecimals)) / gross, usdtDecimals);
    return {
      gross: format(quote.grossVornRaw),
      fee: format(quote.feeVornRaw),
      net: format(quote.netVornRaw),
      rate: unitPrice ? toRate(unitPrice) : UNKNOWN_AMOUNT,
    };
  });
}

/** The USDT for an entered amount of VORN: from the quote, after its fee, or else at the list price. */
export function getRedemptionPreview(
  amountText: string,
  config: Pick<VornPublicConfig, 'vornDecimals' | 'usdtDecimals' | 'vornPriceUsdt'> | undefined,
  quote: Pick<VornRedemptionQuote, 'vornAmount' | 'netUsdt'> | undefined,
): string {
  const raw = getRedemptionPreviewRaw(amountText, config, quote);
  return raw === undefined || !config ? UNKNOWN_AMOUNT : formatVornRawAmount(raw, config.usdtDecimals);
}

export function getRedemptionPreviewRaw(
  amountText: string,
  config: Pick<VornPublicConfig, 'vornDecimals' | 'usdtDecimals' | 'vornPriceUsdt'> | undefined,
  quote: Pick<VornRedemptionQuote, 'vornAmount' | 'netUsdt'> | undefined,
): bigint | undefined {
  if (!config || amountText.trim() === '') return undefined;
  return orElse(undefined, () => {
    const value = parseVornAmount(amountText, config.vornDecimals);
    if (value <= 0n) return undefined;
    if (quote && BigInt(quote.vornAmount) > 0n) return (value * BigInt(quote.netUsdt)) / BigInt(quote.vornAmount);
    const { vornPriceUsdt, usdtDecimals, vornDecimals } = config;
    return (vornPriceUsdt && (value * parseVornAmount(vornPriceUsdt, usdtDecimals)) / tenTo(vornDecimals)) || undefined;
  });
}

/** The payment methods that the programme accepts now. Empty when orders are paid only in USDT. */
export function listPaymentRoutes(config: VornPublicConfig): VornPaymentRoute[] {
  const { paymentMode, paymentModes, paymentRoutes = [] } = config;
  // Without a list of accepted methods, all are accepted. With an empty one, none of the other methods is.
  const others = paymentModes ? [] : paymentRoutes.map((route) => route.paymentMode);
  const modes = paymentModes?.length ? paymentModes : [paymentMode, ...others];
  return [...new Set(modes)].flatMap((mode) => {
    const route = mode ? getVornPaymentRoute(config, mode) : undefined;
    return route?.paymentAssets.every(({ enabled }) => enabled !== false) ? [route] : [];
  });
}

/** The two payments of an order of this value. Their values add up to the whole. */
export function getDualPaymentPreviewLegs(
  amountText: string,
  usdtDecimals: number | undefined,
  paymentAssets: readonly VornPaymentAsset[] | undefined,
  splitBps: number | undefined,
): VornDualPaymentLeg[] {
  if (amountText.trim() === '' || usdtDecimals === undefined || !paymentAssets || paymentAssets.length < 2) return [];
  return orElse([], () => {
    const total = parseVornAmount(amountText, usdtDecimals);
    const share = (total * BigInt(normalizePaymentSplitBps(splitBps))) / BigInt(WHOLE_BPS);
    return paymentAssets.slice(0, 2).map((asset) => {
      const value = isWld(asset) ? share : total - share;
      const { assetId, symbol, tokenAddress, decimals, collectionAddress } = asset;
      const amountRaw = String(calculateVornPaymentAssetAmountRaw(value, asset, usdtDecimals));
      return { assetId, symbol, tokenAddress, decimals, amountRaw, valueUsdtRaw: String(value), collectionAddress };
    });
  });
}

/** Allowed difference between the prices of two services. */
const MOST_UNDERCOUNTED = 0.1;

/**
 * Dollar value of a payment at the wallet's own price, and whether the order values it much lower, for example because
 * the programme's price is outdated. Without a price in the wallet, the programme's value is used unchecked.
 */
export function getPaymentWorth(
  { amountRaw, decimals, valueUsdtRaw }: Pick<VornDualPaymentLeg, 'amountRaw' | 'decimals' | 'valueUsdtRaw'>,
  usdtDecimals: number,
  usdPrice: number | undefined,
): { dollars: string; isUndercounted: boolean } {
  const counted = new BigNumber(valueUsdtRaw).shiftedBy(-usdtDecimals);
  const worth = usdPrice ? new BigNumber(amountRaw).shiftedBy(-decimals).times(usdPrice) : counted;
  return { dollars: worth.toFixed(), isUndercounted: worth.gt(counted.times(1 + MOST_UNDERCOUNTED)) };
}

/** The part that is paid in WLD, in whole basis points. */
export function normalizePaymentSplitBps(splitBps: number | undefined): number {
  const whole = Math.trunc(Number(splitBps));
  return Number.isFinite(whole) ? Math.min(WHOLE_BPS, Math.max(0, whole)) : 0;
}

export function getPaymentAssetShareBps(asset: { assetId: string }, index: number, splitBps: number): number {
  return isWld(asset) || (index === 0 && asset.assetId === '') ? splitBps : WHOLE_BPS - splitBps;
}

/** "70%" or "33.33%". */
export const formatPaymentSplit = (bps: number): string => formatPercent(bps / 100);

const isWld = ({ assetId }: { assetId: string }) => assetId.toUpperCase() === 'WLD';
const tenTo = (power: number) => 10n ** BigInt(power);
const toRate = (price: string) => `1 VORN = ${withDecimalMark(locale, price)} U`;
const toWhole = (value: bigint | string) => orElse(0n, () => BigInt(value));

function orElse<Value>(fallback: Value, compute: () => Value): Value {
  try {
    return compute();
  } catch {
    return fallback;
  }
}
