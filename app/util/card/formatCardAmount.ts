import { formatIsoCurrency } from '~/util/amounts';

/** Formats an amount of a card transaction. It has a sign only if `isDebit` is given. */
export function formatCardAmount({ value, currency }: { value: string; currency: string }, isDebit?: boolean): string {
  const sign = isDebit === undefined ? '' : isDebit ? '-' : '+';
  const amount = Number(value);
  const formatted = Number.isFinite(amount) ? formatIsoCurrency(Math.abs(amount), currency.toUpperCase()) : undefined;
  return sign + (formatted ?? `${value} ${currency}`).replace(/^[+-]/, '');
}
