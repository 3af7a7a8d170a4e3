import { formatTokenQuantity } from '@nembra/primitives';
import { locale } from '~/locales/i18n';
import { getIntlNumberFormatter } from '~/util/intl';

/** Writes a plain number of an order, without a currency. With `isWhole` only the digits before the point stay. */
export function formatAmount(amount: number | bigint, isWhole = false): string {
  try {
    return getIntlNumberFormatter(locale, { useGrouping: !isWhole }).format(isWhole ? wholePart(amount) : amount);
  } catch {
    return String(amount);
  }
}

/** What an order brings or costs of the token, or "..." until that is known. */
export function getOrderAmount({ cryptoAmount }: { cryptoAmount?: number | string }): string {
  return cryptoAmount && Number(cryptoAmount) !== 0 ? formatTokenQuantity(cryptoAmount, locale) : '...';
}

const wholePart = (amount: number | bigint) => (typeof amount === 'number' ? Math.trunc(amount) : amount);
