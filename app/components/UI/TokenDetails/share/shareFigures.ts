/*
 * Turns raw token numbers into short strings. Zero, negative, missing and non-finite prices and
 * counts are treated as unknown; a price then becomes the placeholder text, while a count becomes
 * null so that the caller can leave it out.
 */
import { locale as appLocale } from '~/locales/i18n';
import { abbreviateNumber, withDecimalMark } from '~/util/amounts';
import { getIntlNumberFormatter } from '~/util/intl';
import { formatMarketDetails } from '../facts/formatMarketDetails';
import { formatTokenPrice, NO_FIGURE } from '../price/formatTokenPrice';

/** With six decimals, a lower price would read as zero. */
const SMALLEST_PLAIN_PRICE = 0.000001;

/**
 * From 1 upwards a price gets two decimals, below 1 up to six: 2500 gives "$2,500.00" and
 * 0.01234567 gives "$0.012346". Still smaller prices use the page's notation, such as "$0.0₈12".
 */
export function formatSharePrice(price: number | undefined, currency: string): string {
  if (!isPositive(price)) return NO_FIGURE;
  if (price < SMALLEST_PLAIN_PRICE) return formatTokenPrice(price, currency);
  try {
    const digits = { minimumFractionDigits: 2, maximumFractionDigits: price < 1 ? 6 : 2 };
    return getIntlNumberFormatter(appLocale, { style: 'currency', currency, ...digits }).format(price);
  } catch {
    // `Intl` throws for a currency code that is not three letters, so 1.5 in "wxyz" becomes "1.50
    // WXYZ".
    return `${withDecimalMark(appLocale, price.toFixed(2))} ${currency.toUpperCase()}`;
  }
}

/**
 * Adds up the reserves and borrows the market cap's format for the sum. A pool without a reserve
 * counts as 0: 1,000,000, nothing and 500,000 give "$1.50M".
 */
export function formatLiquidityUsd(
  pools: readonly { reserveUSD?: number }[] | undefined,
  locale: string,
  currentCurrency: string,
): string | null {
  const marketCap = pools?.reduce((sum, { reserveUSD = 0 }) => sum + reserveUSD, 0);
  return formatMarketDetails({ marketCap }, { locale, currentCurrency, needsConversion: false }).marketCap;
}

export function formatCompactCount(count: number | undefined): string | null {
  if (!isPositive(count)) return null;
  // The limit is tested before rounding, so 999.6 gives "1000" and 1500 gives "1.50K".
  return count < 1000 ? String(Math.round(count)) : abbreviateNumber(count);
}

function isPositive(value: number | undefined): value is number {
  return value !== undefined && Number.isFinite(value) && value > 0;
}
