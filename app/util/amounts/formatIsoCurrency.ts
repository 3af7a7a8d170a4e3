import { locale } from '~/locales/i18n';
import { getIntlNumberFormatter } from '~/util/intl';
import { isIsoCurrency } from './isIsoCurrency';

/** The amount with its currency's sign; nothing for a code that is no currency. */
export function formatIsoCurrency(
  amount: number | string,
  currency: string,
  digits?: Intl.NumberFormatOptions,
): string | undefined {
  // The platform takes any three letters for a currency.
  if (!isIsoCurrency(currency)) return undefined;
  try {
    const options = { style: 'currency', currency, currencyDisplay: 'narrowSymbol', ...digits } as const;
    return getIntlNumberFormatter(locale, options).format(amount);
  } catch {
    return undefined;
  }
}
