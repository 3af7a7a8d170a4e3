import { addCurrencySymbol, formatSubscriptNotation } from '@nembra/primitives';
import { locale } from '~/locales/i18n';
import { getIntlNumberFormatter } from '~/util/intl';

export const NO_FIGURE = '—';

/** "$2,500.00", "$0.2514", "$0.0₈12": small prices keep their significant digits. */
export function formatTokenPrice(price: number, currency: string, language: string = locale): string {
  const maximumFractionDigits = price > 0 && price < 1 ? 3 - Math.floor(Math.log10(price)) : 2;
  const digits = { minimumFractionDigits: 2, maximumFractionDigits: Math.min(maximumFractionDigits, 20) };
  const inBrief = formatSubscriptNotation(price);
  try {
    const style = { style: 'currency', currency, currencyDisplay: 'narrowSymbol', ...digits } as const;
    const { format } = getIntlNumberFormatter(language, style);
    // Only the number is replaced, so that the currency symbol stays where the language puts it.
    return inBrief ? format(0).replace(/0\D00/, inBrief) : format(price);
  } catch {
    return addCurrencySymbol(price, currency.toUpperCase(), true, true);
  }
}
