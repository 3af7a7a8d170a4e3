import { formatTokenQuantity } from '@nembra/primitives';
import { locale } from '~/locales/i18n';
import { getIntlNumberFormatter } from '~/util/intl';

/** Writes a number of an order without its currency. With `isWhole`, the fraction is dropped. */
export function formatAmount(amount: number | bigint, isWhole = false): string {
  try {
    return getIntlNumberFormatter(locale, { useGrouping: !isWhole }).format(isWhole ? wholePart(amount) : amount);
  } catch {
    return String(amount);
  }
}

/** The amount of crypto that an order buys or sells, or "..." until it is known. */
export function getOrderAmount({ cryptoAmount }: { cryptoAmount?: number | string }): string {
  return cryptoAmount && Number(cryptoAmount) !== 0 ? formatTokenQuantity(cryptoAmount, locale) : '...';
}

const wholePart = (amount: number | bigint) => (typeof amount === 'number' ? Math.trunc(amount) : amount);
