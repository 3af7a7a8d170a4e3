import { getIntlNumberFormatter } from '@nembra/primitives';
import { locale } from '~/locales/i18n';
import { isIsoCurrency } from '~/util/amounts';

/** What the merchant or the issuer has charged. Without `isDebit` it has no sign. */
export function formatCardAmount({ value, currency }: { value: string; currency: string }, isDebit?: boolean): string {
  const sign = isDebit === undefined ? '' : isDebit ? '-' : '+';
  const amount = Number(value);
  const formatted = Number.isFinite(amount) ? formatCurrency(Math.abs(amount), currency.toUpperCase()) : undefined;
  return sign + (formatted ?? `${value} ${currency}`).replace(/^[+-]/, '');
}

function formatCurrency(amount: number, currency: string): string | undefined {
  // The platform takes any three letters for a currency.
  if (!isIsoCurrency(currency)) return undefined;
  try {
    const options = { style: 'currency', currency, currencyDisplay: 'narrowSymbol' } as const;
    return getIntlNumberFormatter(locale, options).format(amount);
  } catch {
    return undefined;
  }
}
