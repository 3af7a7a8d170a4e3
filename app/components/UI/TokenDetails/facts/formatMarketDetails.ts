/*
 * Turns raw market numbers into texts with three formatters: prices in full, money abbreviated
 * from one million, and supplies as plain counts. One guard stands before them all and gives null
 * for an unknown figure. Prices and money are multiplied by the conversion rate, counts are not.
 */
import type { MarketData } from '@nembra/api-platform-client';
import { CURRENCY_SYMBOLS } from '@nembra/primitives';
import { abbreviateNumber } from '~/util/amounts';
import { getIntlNumberFormatter } from '~/util/intl';
import { formatTokenPrice } from '../price/formatTokenPrice';

/**
 * TokenDetailsSection draws its rows in this order and uses each name as the end of a translation
 * key, token.market followed by the name.
 */
export const MARKET_FIELDS = [
  'marketCap',
  'totalVolume',
  'circulatingSupply',
  'dilutedMarketCap',
  'allTimeHigh',
  'allTimeLow',
] as const;
type MarketField = (typeof MARKET_FIELDS)[number];

export type MarketFormatOptions = { locale: string; currentCurrency: string } & (
  | { needsConversion: false }
  /** For amounts in the network's native coin: the price of one coin. */
  | { needsConversion: true; conversionRate: number }
);

const ABBREVIATED_FROM = 1e6;

/** A text for each figure; null when it is unknown. Services also report an unknown figure as zero. */
export function formatMarketDetails(
  marketData: Pick<MarketData, MarketField>,
  options: MarketFormatOptions,
): Record<MarketField, string | null> {
  const { locale, currentCurrency } = options;
  const rate = options.needsConversion ? options.conversionRate : 1;
  // Negative numbers and NaN fail the comparison too, and give null like a missing figure.
  const known = (value: number | undefined, format: (value: number) => string) =>
    value !== undefined && value > 0 ? format(value) : null;
  const price = (value: number) => formatTokenPrice(value * rate, currentCurrency, locale);
  const money = (value: number) => {
    // The converted amount decides: 500,000 at a rate of 3 is 1,500,000 and is abbreviated. The
    // unconverted value goes to price, which applies the rate itself.
    if (value * rate < ABBREVIATED_FROM) return price(value);
    const symbol = CURRENCY_SYMBOLS[currentCurrency.toLowerCase()];
    const figure = abbreviateNumber(value * rate);
    // Put the symbol on the same side as in the prices around it.
    const isSymbolLast = /^\d/.test(formatTokenPrice(1, currentCurrency, locale));
    // A leading symbol touches the figure, a trailing one follows after a space. A currency
    // without a known symbol gets its code in capitals behind the figure, whatever the locale.
    return symbol && !isSymbolLast ? `${symbol}${figure}` : `${figure} ${symbol ?? currentCurrency.toUpperCase()}`;
  };
  const count = (value: number) =>
    value < ABBREVIATED_FROM
      ? getIntlNumberFormatter(locale, { maximumFractionDigits: 2 }).format(value)
      : abbreviateNumber(value);

  return {
    marketCap: known(marketData.marketCap, money),
    totalVolume: known(marketData.totalVolume, money),
    circulatingSupply: known(marketData.circulatingSupply, count),
    dilutedMarketCap: known(marketData.dilutedMarketCap, money),
    allTimeHigh: known(marketData.allTimeHigh, price),
    allTimeLow: known(marketData.allTimeLow, price),
  };
}
