import { formatPercent, getFigureLocale, getIntlNumberFormatter } from '@nembra/primitives';
import { FUNDING_RATE_CONFIG, PERPS_CONSTANTS } from '../constants/perpsConfig';
import { toPlainText } from './decimals';

/** The dollar format for a range of values. The first range whose condition holds is used. */
export type PriceRange = {
  condition(value: number): boolean;
  significantDigits?: number;
  minimumDecimals?: number;
  maximumDecimals?: number;
  /** Smaller values are shown as "<" and this value. 0.01 by default. */
  threshold?: number;
  /** Formats the whole text, including trailing zeros. */
  customFormat?(value: number, locale: string, currency: string): string;
  stripTrailingZeros?: boolean;
  /** Removes only a final ".00": "$12.50" stays. */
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

/** For prices: five significant digits like the exchange's, also for coins far below a cent. */
export const PRICE_RANGES_UNIVERSAL: readonly PriceRange[] = [
  { condition: isFrom(100_000), minimumDecimals: 0, maximumDecimals: 0, threshold: 1 },
  { condition: isFrom(1), significantDigits: 5, minimumDecimals: 0, maximumDecimals: 4, threshold: 0.0001 },
  { condition: () => true, significantDigits: 5, minimumDecimals: 0, maximumDecimals: 8, threshold: 0.00000001 },
];

/** For amounts of money. */
export const PRICE_RANGES_MINIMAL_VIEW: readonly PriceRange[] = [
  { condition: () => true, minimumDecimals: 2, maximumDecimals: 2, threshold: 0.01, fiatStyleStripping: true },
];

/** Formats dollars for display, such as "$1,234.5". */
export function formatPerpsFiat(value: number | string, options: FiatOptions = {}): string {
  const amount = typeof value === 'string' ? Number.parseFloat(value) : value;
  if (Number.isNaN(amount)) return PERPS_CONSTANTS.FallbackPriceDisplay;
  const range = (options.ranges ?? PRICE_RANGES_MINIMAL_VIEW).find(({ condition }) => condition(amount));
  const { currency = 'USD', locale = getFigureLocale() } = options;
  const minimum = options.minimumDecimals ?? range?.minimumDecimals;
  const maximum = options.maximumDecimals ?? range?.maximumDecimals;
  const style = { threshold: range?.threshold ?? DEFAULT_THRESHOLD, currency, locale, zeros: getZeros(range, options) };
  if (!range) return writeCurrency({ ...style, amount, minimum: minimum ?? 2, maximum: maximum ?? 2 });

  const digits = options.significantDigits || range.significantDigits;
  if (digits) {
    const rounded = roundToDigits({ amount, digits, minimum, maximum });
    return writeCurrency({ ...style, amount: rounded.amount, minimum: rounded.decimals, maximum: rounded.decimals });
  }
  if (range.customFormat) return range.customFormat(amount, locale, currency);
  return writeCurrency({ ...style, amount, minimum, maximum });
}

/** The trailing zeros to keep: all, all except in whole dollars, or none. */
type Zeros = 'all' | 'cents' | 'none';

function getZeros(range: PriceRange | undefined, { stripTrailingZeros }: FiatOptions): Zeros {
  if (stripTrailingZeros === false || (range?.stripTrailingZeros ?? stripTrailingZeros ?? true) === false) return 'all';
  return range?.fiatStyleStripping ? 'cents' : 'none';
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

// `toFixed` and the phone's number formatter throw for more.
const MAX_FORMATTED_DECIMALS = 20;

function writeCurrency({
  amount,
  threshold,
  currency,
  locale,
  zeros,
  minimum = 2,
  maximum = Math.max(minimum, 2),
}: {
  amount: number;
  threshold: number;
  currency: string;
  locale: string;
  zeros: Zeros;
  minimum?: number;
  maximum?: number;
}): string {
  const isTiny = amount !== 0 && Math.abs(amount) < threshold;
  // Negative zero would be shown with a minus sign.
  const shown = isTiny ? threshold : amount || 0;
  const isWhole = Number.isInteger(Number(shown.toFixed(maximum)));
  const hasZeros = zeros === 'all' || (zeros === 'cents' && !(isWhole && minimum === 2));
  const formatter = getIntlNumberFormatter(locale, {
    style: 'currency',
    currency,
    currencyDisplay: 'narrowSymbol',
    minimumFractionDigits: hasZeros ? Math.min(minimum, maximum) : 0,
    maximumFractionDigits: maximum,
  });
  return `${isTiny ? '<' : ''}${formatter.format(shown)}`;
}

/** The size of a perps position in its coin. Small sizes have more decimals: "0.0012", "1.5". */
export function formatPositionSize(size: number | string, decimals?: number): string {
  const value = typeof size === 'string' ? Number.parseFloat(size) : size;
  if (!value) return '0';
  const magnitude = Math.abs(value);
  const maximumFractionDigits = decimals ?? (magnitude < 0.01 ? 6 : magnitude < 1 ? 4 : 2);
  return getIntlNumberFormatter(getFigureLocale(), { useGrouping: false, maximumFractionDigits }).format(value);
}

/** Formats a funding rate, given as a fraction, in percent. */
export function formatFundingRate(rate: number | null | undefined, { showZero = true } = {}): string {
  const { PercentageMultiplier, Decimals } = FUNDING_RATE_CONFIG;
  if (!showZero && (rate === null || rate === undefined)) return '';
  return formatPercent((rate ?? 0) * PercentageMultiplier, { minimumFractionDigits: Decimals });
}

type LargeNumberRange = { threshold: number; suffix: string; decimals: number };

const LARGE_NUMBER_RANGES: readonly LargeNumberRange[] = [
  { threshold: 1e12, suffix: 'T', decimals: 2 },
  { threshold: 1e9, suffix: 'B', decimals: 2 },
  { threshold: 1e6, suffix: 'M', decimals: 2 },
  { threshold: 1e3, suffix: 'K', decimals: 0 },
  { threshold: 0, suffix: '', decimals: 2 },
];

/** 1250000 becomes "1.25M". `decimals` applies to such shortened numbers, `rawDecimals` to smaller ones. */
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

/** For example "$1.25B". Always in English, since `parseVolume` reads it. */
export function formatVolume(value: number | string, decimals?: number): string {
  const amount = typeof value === 'string' ? Number.parseFloat(value) : value;
  if (!Number.isFinite(amount)) return PERPS_CONSTANTS.FallbackPriceDisplay;
  const size = Math.abs(amount);
  const places = decimals ?? (size >= 1e3 && size < 1e6 ? 0 : 2);
  const text = formatLargeNumber(amount, { decimals: places, rawDecimals: places });
  return text.startsWith('-') ? `-$${text.slice(1)}` : `$${text}`;
}
