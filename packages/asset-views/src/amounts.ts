import { fromTokenMinimalUnit, type Hex, toHex } from '@nembra/primitives';

/** A plain decimal text in smallest units. Digits beyond the decimals are cut: nobody owns what rounding would add. */
export function parseBalanceWithDecimals(amount: string, decimals: number): Hex {
  const [whole = '', fraction = ''] = amount.split('.');
  return toHex(whole + fraction.slice(0, decimals).padEnd(decimals, '0'));
}

export function stringifyBalanceWithDecimals(balance: bigint, decimals: number): string {
  return fromTokenMinimalUnit(balance, decimals);
}

/** For valuing only: it is not exact. NaN for a text that holds no number. */
export function toWholeUnits(hexBalance: string, decimals: number): number {
  return Number.parseInt(hexBalance, 16) / 10 ** decimals;
}
