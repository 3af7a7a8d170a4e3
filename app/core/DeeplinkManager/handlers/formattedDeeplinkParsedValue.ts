import { toDecimalString } from '@nembra/primitives';

/** The amount of a payment link, such as "1.5e18", as the digits of a whole number. Throws for any other text. */
export function formattedDeeplinkParsedValue(value: string): string {
  const digits = toDecimalString(value);
  if (!/^\d{1,78}$/.test(digits)) throw new Error('Not a whole amount');
  return BigInt(digits).toString();
}
