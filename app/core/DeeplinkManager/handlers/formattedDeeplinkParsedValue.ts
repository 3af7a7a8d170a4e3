import { toDecimalString } from '@nembra/primitives';

/** Converts a payment link's amount, such as "1.5e18", to the digits of a whole number. Throws for any other text. */
export function formattedDeeplinkParsedValue(value: string): string {
  const digits = toDecimalString(value);
  if (!/^\d{1,78}$/.test(digits)) throw new Error('Not a whole amount');
  return BigInt(digits).toString();
}
