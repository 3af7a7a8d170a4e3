import { formatIsoCurrency } from '~/util/amounts';

/** What the merchant or the issuer has charged. Without `isDebit` it has no sign. */
export function formatCardAmount({ value, currency }: { value: string; currency: string }, isDebit?: boolean): string {
  const sign = isDebit === undefined ? '' : isDebit ? '-' : '+';
  const amount = Number(value);
  const formatted = Number.isFinite(amount) ? formatIsoCurrency(Math.abs(amount), currency.toUpperCase()) : undefined;
  return sign + (formatted ?? `${value} ${currency}`).replace(/^[+-]/, '');
}
