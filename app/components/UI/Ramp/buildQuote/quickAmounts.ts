import { getIntlNumberFormatter } from '@nembra/primitives';
import { snapToNiceFiatAmount } from '~/util/amounts';

const QUICK_USD = [50, 100, 250, 500];

/**
 * Round sums worth about as much as 50, 100, 250 and 500 dollars. Where the wallet knows no rate of the currency, the least
 * that the provider sells tells how large its sums are.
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

/** How many decimals a currency has: none for yen. */
export function getFiatDecimals(currency: string): number {
  try {
    const nothing = getIntlNumberFormatter('en', { style: 'currency', currency }).format(0);
    return /\.(\d+)/.exec(nothing)?.[1]?.length ?? 0;
  } catch {
    return 2;
  }
}
