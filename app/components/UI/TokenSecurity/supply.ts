import { locale } from '~/locales/i18n';
import { getIntlNumberFormatter } from '~/util/intl';

const STEPS = [
  [1e15, 'Q'],
  [1e12, 'T'],
  [1e9, 'B'],
  [1e6, 'M'],
  [1e3, 'K'],
] as const;

/** "1.23M". With decimals, the supply is in smallest units. */
export function formatCompactSupply(supply: number | undefined, decimals?: number): string {
  if (supply === undefined) return 'N/A';
  const value = decimals && decimals > 0 ? supply / 10 ** decimals : supply;
  for (const [step, suffix] of STEPS) {
    if (value >= step) return `${(value / step).toFixed(2)}${suffix}`;
  }
  return value.toFixed(0);
}

/** A share such as 0.05, as "5%". */
export function formatFeePercent(share: number | undefined): string {
  if (share === undefined) return '—';
  return getIntlNumberFormatter(locale, { style: 'percent', maximumFractionDigits: 2 }).format(share);
}
