import { fromTokenMinimalUnit, type Hex, toHex } from '@nembra/primitives';

/**
 * Converts a decimal text into smallest units. Extra decimals are cut, not rounded, so that the balance never looks
 * larger.
 */
export function parseBalanceWithDecimals(amount: string, decimals: number): Hex {
  const [whole = '', fraction = ''] = amount.split('.');
  return toHex(whole + fraction.slice(0, decimals).padEnd(decimals, '0'));
}

export function stringifyBalanceWithDecimals(balance: bigint, decimals: number): string {
  return fromTokenMinimalUnit(balance, decimals);
}

/** Converts smallest units into an approximate number, for calculating values. NaN for an invalid text. */
export function toWholeUnits(hexBalance: string, decimals: number): number {
  return Number.parseInt(hexBalance, 16) / 10 ** decimals;
}
