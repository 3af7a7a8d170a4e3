import { locale } from '~/locales/i18n';
import { getIntlNumberFormatter } from '~/util/intl';
import { isIsoCurrency } from './isIsoCurrency';

/** The amount with its currency's sign; undefined for an unknown currency code. */
export function formatIsoCurrency(
  amount: number | string,
  currency: string,
  digits?: Intl.NumberFormatOptions,
): string | undefined {
  // `Intl` accepts any three letters as a currency.
  if (!isIsoCurrency(currency)) return undefined;
  try {
    const options = { style: 'currency', currency, currencyDisplay: 'narrowSymbol', ...digits } as const;
    return getIntlNumberFormatter(locale, options).format(amount);
  } catch {
    return undefined;
  }
}
