import { addCurrencySymbol, formatSubscriptNotation } from '@nembra/primitives';
import { locale } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { getIntlNumberFormatter } from '~/util/intl';

export const NO_FIGURE = '—';

/** "$2,500.00", "$0.2514", "$0.0₈12": a small price keeps the digits that tell it from another. */
export function formatTokenPrice(price: number, currency: string, language: string = locale): string {
  // Some symbols have a point of their own.
  const inBrief = () =>
    addCurrencySymbol(price, currency.toUpperCase(), true, true).replace(/\d+\.\d/, (digits) =>
      withDecimalMark(language, digits),
    );
  if (formatSubscriptNotation(price)) return inBrief();
  const maximumFractionDigits = price > 0 && price < 1 ? 3 - Math.floor(Math.log10(price)) : 2;
  try {
    const style = { style: 'currency', currency, currencyDisplay: 'narrowSymbol' } as const;
    return getIntlNumberFormatter(language, { ...style, minimumFractionDigits: 2, maximumFractionDigits }).format(
      price,
    );
  } catch {
    return inBrief();
  }
}
