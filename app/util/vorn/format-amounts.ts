import { readAmount } from '@nembra/primitives';
import { VornApiError } from '@nembra/vorn-protocol';

const MOST_DECIMALS = 255;

/** Writes a raw amount as a plain decimal number, rounded down and without group separators. */
export function formatVornRawAmount(raw: bigint | string, decimals: number, maxFractionDigits = 6): string {
  if (![decimals, maxFractionDigits].every(isDecimals)) {
    throw new VornApiError('Invalid VORN amount formatting decimals');
  }
  const digits = requireRawAmount(raw)
    .toString()
    .padStart(decimals + 1, '0');
  const whole = digits.slice(0, digits.length - decimals);
  const fraction = digits
    .slice(digits.length - decimals)
    .slice(0, maxFractionDigits)
    .replace(/0+$/, '');
  return fraction ? `${whole}.${fraction}` : whole;
}

/** Writes a raw amount with all its digits, so that `parseVornAmount` returns the same raw amount. */
export const formatVornInputAmount = (raw: bigint | string, decimals: number): string =>
  formatVornRawAmount(raw, decimals, decimals);

function requireRawAmount(raw: bigint | string): bigint {
  const text = String(raw).trim() || '0';
  const amount = /^\d+$/.test(text) ? readAmount(text) : undefined;
  if (amount === undefined) throw new VornApiError('Invalid VORN raw amount');
  return amount;
}

const isDecimals = (value: number) => Number.isInteger(value) && value >= 0 && value <= MOST_DECIMALS;
