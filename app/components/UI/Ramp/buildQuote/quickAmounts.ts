import { getIntlNumberFormatter } from '@nembra/primitives';
import { snapToNiceFiatAmount } from '~/util/amounts';

const QUICK_USD = [50, 100, 250, 500];

/**
 * Round amounts worth about 50, 100, 250 and 500 dollars. Without a rate for the currency, they are based on the
 * provider's minimum.
 */
export function getQuickAmounts({
  currency,
  leastSold = 0,
  usdRate,
}: {
  currency: string;
  leastSold?: number;
  usdRate?: number;
}): number[] {
  if (currency.toLowerCase() === 'usd') return QUICK_USD;
  if (usdRate && usdRate > 0) return QUICK_USD.map((usd) => snapToNiceFiatAmount(usd * usdRate, currency));
  let scale = 1;
  while (QUICK_USD[0]! * scale < leastSold) scale *= 10;
  return QUICK_USD.map((usd) => usd * scale);
}

/** The number of decimals of a currency, for example none for yen. */
export function getFiatDecimals(currency: string): number {
  try {
    const nothing = getIntlNumberFormatter('en', { style: 'currency', currency }).format(0);
    return /\.(\d+)/.exec(nothing)?.[1]?.length ?? 0;
  } catch {
    return 2;
  }
}
