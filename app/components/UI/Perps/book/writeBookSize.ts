import { locale } from '~/locales/i18n';
import { abbreviateNumber } from '~/util/amounts';
import { getIntlNumberFormatter } from '~/util/intl';

/** Formats a size for the narrow column of an order book: "1.2M", "194.5", "0.0312". */
export function writeBookSize(size: string): string {
  const value = Number(size);
  if (value >= 100_000) {
    return abbreviateNumber(value, 1).replace(/\D0(?=\D*$)/, '');
  }
  const decimals = value >= 1000 ? 0 : value >= 10 ? 1 : value >= 1 ? 2 : 4;
  return getIntlNumberFormatter(locale, { maximumFractionDigits: decimals }).format(value);
}
