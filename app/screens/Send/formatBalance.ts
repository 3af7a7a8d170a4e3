import { locale } from '~/locales/i18n';
import { formatAmountMaxPrecision } from '~/util/amounts';
import { formatToFixedDecimals } from './transfer/amounts';

/** A balance in whole units, cut and never rounded: whoever types what they read must have that much. */
export function formatBalance(value: string): string {
  return formatToFixedDecimals(value).replace(/[\d.]+/, (number) => formatAmountMaxPrecision(locale, number));
}
