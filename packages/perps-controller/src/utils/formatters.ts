import { getIntlNumberFormatter } from '@nembra/primitives';
import { FUNDING_RATE_CONFIG, PERPS_CONSTANTS } from '../constants/perpsConfig';
import { toPlainText } from './decimals';

/** How dollars are written in one range of values. The first range whose condition holds decides. */
export type PriceRange = {
  condition(value: number): boolean;
  significantDigits?: number;
  minimumDecimals?: number;
  maximumDecimals?: number;
  /** What lies below is written as "<" and this. 0.01 when absent. */
  threshold?: number;
  customFormat?(value: number, locale: string, currency: string): string;
  stripTrailingZeros?: boolean;
  /** Takes off only a final ".00": "$12.50" stays. */
  fiatStyleStripping?: boolean;
};

export type FiatOptions = {
  currency?: string;
  ranges?: readonly PriceRange[];
  significantDigits?: number;
  minimumDecimals?: number;
  maximumDecimals?: number;
  stripTrailingZeros?: boolean;
  locale?: string;
};

const DEFAULT_THRESHOLD = 0.01;

const isFrom = (least: number) => (value: number) => Math.abs(value) >= least;

/** Prices: five figures, as the exchange has them, down to coins far below a cent. */
export const PRICE_RANGES_UNIVERSAL: readonly PriceRange[] = [
  { condition: isFrom(100_000), minimumDecimals: 0, maximumDecimals: 0, threshold: 1 },
  { condition: isFrom(1), significantDigits: 5, minimumDecimals: 0, maximumDecimals: 4, threshold: 0.0001 },
  { condition: () => true, significantDigits: 5, minimumDecimals: 0, maximumDecimals: 8, threshold: 0.00000001 },
];

/** Amounts of money. */
export const PRICE_RANGES_MINIMAL_VIEW: readonly PriceRange[] = [
  { condition: () => true, minimumDecimals: 2, maximumDecimals: 2, threshold: 0.01, fiatStyleStripping: true },
];

/** Dollars in figures for people, "$1,234.5". */
export function formatPerpsFiat(value: number | string, options: FiatOptions = {}): string {
  const amount = typeof value === 'string' ? Number.parseFloat(value) : value;
  if (Number.isNaN(amount)) return PERPS_CONSTANTS.FallbackPriceDisplay;
  const range = (options.ranges ?? PRICE_RANGES_MINIMAL_VIEW).find(({ condition }) => condition(amount));
  return strip(write(amount, range, options), range, options);
}

function write(amount: number, range: PriceRange | undefined, options: FiatOptions): string {
  const { currency = 'USD' } = options;
  const threshold = range?.threshold ?? DEFAULT_THRESHOLD;
  const minimum = options.minimumDecimals ?? range?.minimumDecimals;
  const maximum = options.maximumDecimals ?? range?.maximumDecimals;
  if (!range) return writeCurrency({ amount, threshold, currency, minimum: minimum ?? 2, maximum: maximum ?? 2 });

  const digits = options.significantDigits || range.significantDigits;
  if (digits) {
    const rounded = roundToDigits({ amount, digits, minimum, maximum });
    const { decimals } = rounded;
    return writeCurrency({ amount: rounded.amount, threshold, currency, minimum: decimals, maximum: decimals });
  }
  if (range.customFormat) return range.customFormat(amount, options.locale ?? 'en-US', currency);
  return writeCurrency({ amount, threshold, currency, minimum, maximum });
}

function roundToDigits({
  amount,
  digits,
  minimum = 0,
  maximum = Number.POSITIVE_INFINITY,
}: {
  amount: number;
  digits: number;
  minimum?: number;
  maximum?: number;
}): { amount: number; decimals: number } {
  const bound = (decimals: number) => Math.min(Math.max(decimals, minimum), maximum, MAX_FORMATTED_DECIMALS);
  if (amount === 0) return { amount, decimals: minimum };
  const size = Math.abs(amount);
  if (size >= 1) {
    const decimals = bound(Math.max(0, digits - Math.floor(Math.log10(size)) - 1));
    return { amount: Number(amount.toFixed(decimals)), decimals };
  }
  const rounded = Number(size.toPrecision(digits));
  const decimals = bound(toPlainText(rounded).split('.')[1]?.length ?? 0);
  return { amount: Math.sign(amount) * rounded, decimals };
}

// `toFixed` and the phone's formatter refuse more.
const MAX_FORMATTED_DECIMALS = 20;

function writeCurrency({
  amount,
  threshold,
  currency,
  minimum,
  maximum,
}: {
  amount: number;
  threshold: number;
  currency: string;
  minimum?: number;
  maximum?: number;
}): string {
  const formatter = getIntlNumberFormatter('en-US', {
    style: 'currency',
    currency,
    currencyDisplay: 'narrowSymbol',
    ...(minimum !== undefined && { minimumFractionDigits: minimum }),
    ...(maximum !== undefined && { maximumFractionDigits: maximum }),
  });
  // Without the plus, a negative zero would keep its sign.
  if (amount === 0) return formatter.format(0);
  return Math.abs(amount) < threshold ? `<${formatter.format(threshold)}` : formatter.format(amount);
}

function strip(text: string, range: PriceRange | undefined, { stripTrailingZeros }: FiatOptions): string {
  if (stripTrailingZeros === false || (range?.stripTrailingZeros ?? stripTrailingZeros ?? true) === false) return text;
  return range?.fiatStyleStripping ? text.replace(/\.00$/, '') : stripZeros(text);
}

const stripZeros = (text: string): string => (text.includes('.') ? text.replace(/0+$/, '').replace(/\.$/, '') : text);

export function formatPositionSize(size: number | string, decimals?: number): string {
  const value = typeof size === 'string' ? Number.parseFloat(size) : size;
  if (!value) return '0';
  const magnitude = Math.abs(value);
  return stripZeros(value.toFixed(decimals ?? (magnitude < 0.01 ? 6 : magnitude < 1 ? 4 : 2)));
}

/** A rate of funding, which is a fraction, in percent. */
export function formatFundingRate(rate: number | null | undefined, { showZero = true } = {}): string {
  const { ZeroDisplay, PercentageMultiplier, Decimals } = FUNDING_RATE_CONFIG;
  if (rate === null || rate === undefined) return showZero ? ZeroDisplay : '';
  const text = (rate * PercentageMultiplier).toFixed(Decimals);
  return showZero && Number(text) === 0 ? ZeroDisplay : `${text}%`;
}

type LargeNumberRange = { threshold: number; suffix: string; decimals: number };

const LARGE_NUMBER_RANGES: readonly LargeNumberRange[] = [
  { threshold: 1e12, suffix: 'T', decimals: 2 },
  { threshold: 1e9, suffix: 'B', decimals: 2 },
  { threshold: 1e6, suffix: 'M', decimals: 2 },
  { threshold: 1e3, suffix: 'K', decimals: 0 },
  { threshold: 0, suffix: '', decimals: 2 },
];

/** "1.25M" for 1250000. `decimals` is for scaled figures, `rawDecimals` for small ones. */
export function formatLargeNumber(
  value: number | string,
  {
    ranges = LARGE_NUMBER_RANGES,
    decimals,
    rawDecimals,
  }: { ranges?: readonly LargeNumberRange[]; decimals?: number; rawDecimals?: number } = {},
): string {
  const amount = typeof value === 'string' ? Number.parseFloat(value) : value;
  if (Number.isNaN(amount)) return '0';
  const size = Math.abs(amount);
  const range = ranges.find(({ threshold }) => threshold <= size);
  if (!range) return amount.toFixed(rawDecimals ?? 2);
  const scaled = size / (range.threshold > 0 ? range.threshold : 1);
  const places = (range.suffix ? decimals : rawDecimals) ?? range.decimals;
  return `${amount < 0 ? '-' : ''}${scaled.toFixed(places)}${range.suffix}`;
}

/** "$1.25B". */
export function formatVolume(value: number | string, decimals?: number): string {
  const amount = typeof value === 'string' ? Number.parseFloat(value) : value;
  if (!Number.isFinite(amount)) return PERPS_CONSTANTS.FallbackPriceDisplay;
  const size = Math.abs(amount);
  const places = decimals ?? (size >= 1e3 && size < 1e6 ? 0 : 2);
  const text = formatLargeNumber(amount, { decimals: places, rawDecimals: places });
  return text.startsWith('-') ? `-$${text.slice(1)}` : `$${text}`;
}
