import { locale } from '~/locales/i18n';
import { abbreviateNumber, withDecimalMark } from '~/util/amounts';
import { getIntlNumberFormatter } from '~/util/intl';

const QUADRILLION = 1e15;

/** "1.23M". When `decimals` is given, the supply is in smallest units. */
export function formatCompactSupply(supply: number | undefined, decimals?: number): string {
  if (supply === undefined) return 'N/A';
  const value = decimals && decimals > 0 ? supply / 10 ** decimals : supply;
  if (value >= QUADRILLION) return `${withDecimalMark(locale, (value / QUADRILLION).toFixed(2))}Q`;
  return value >= 1000 ? abbreviateNumber(value) : value.toFixed(0);
}

/** Formats a fraction such as 0.05 as "5%". */
export function formatFeePercent(share: number | undefined): string {
  if (share === undefined) return '—';
  return getIntlNumberFormatter(locale, { style: 'percent', maximumFractionDigits: 2 }).format(share);
}
