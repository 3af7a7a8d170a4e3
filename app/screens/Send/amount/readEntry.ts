import { fromTokenMinimalUnit } from '@nembra/primitives';
import { convertCurrency, toTokenMinimalUnit } from '../transfer/amounts';

const EVERYTHING = 100;
export const FIAT_DECIMALS = 2;
/** The most decimals of an amount that is converted from the user's currency. More would be hard to read. */
const CONVERTED_DECIMALS = 8;

/** Amounts are in the smallest unit. */
export type Funds = {
  decimals: number;
  isCoin: boolean;
  /** Undefined until the network has returned it. */
  balance?: bigint;
  coinsWei?: bigint;
  /** The lowest balance that the network will require for the fee. */
  feeWei: bigint;
  /** The price of one whole unit in the user's currency, as decimal text. */
  fiatRate?: string;
};

/**
 * The user's input: digits in one of the two units, or a share of the balance. It does not depend on the unit shown, so
 * switching the display never changes what is sent.
 */
export type Entry = { text: string; isFiat: boolean } | { percent: number };

export type Reading = {
  units: bigint;
  /** The amount in whole units. */
  value: string;
  /** The text on the screen, with a point as decimal separator. */
  text: string;
  /** Prevents the user from continuing. */
  error?: 'too_much' | 'nothing_after_fee';
  /** Only a hint, because the user can still lower the fee in the confirmation. */
  warning?: 'little_for_fee' | 'unknown_balance';
};

export const EMPTY_ENTRY: Entry = { text: '', isFiat: false };

export function readEntry(entry: Entry, funds: Funds, showsFiat: boolean): Reading {
  const { balance, coinsWei, decimals, feeWei, fiatRate, isCoin } = funds;
  const units = toUnits(entry, funds);
  const value = fromTokenMinimalUnit(units, decimals);
  const computed = showsFiat && fiatRate ? convertCurrency(value, fiatRate, decimals, FIAT_DECIMALS, true) : value;
  const reading = { units, value, text: 'text' in entry && entry.isFiat === showsFiat ? entry.text : computed };

  if (balance === undefined) return units > 0n ? { ...reading, warning: 'unknown_balance' } : reading;
  if (units > balance) return { ...reading, error: 'too_much' };
  if (units === 0n) return isCoin && isEverything(entry) ? { ...reading, error: 'nothing_after_fee' } : reading;
  const lacksFee = coinsWei !== undefined && feeWei + (isCoin ? units : 0n) > coinsWei;
  return lacksFee ? { ...reading, warning: 'little_for_fee' } : reading;
}

export const isEverything = (entry: Entry) => 'percent' in entry && entry.percent === EVERYTHING;

function toUnits(entry: Entry, { balance = 0n, decimals, feeWei, fiatRate, isCoin }: Funds): bigint {
  if ('percent' in entry) {
    if (isCoin && isEverything(entry)) return balance > feeWei ? balance - feeWei : 0n;
    return (balance * BigInt(entry.percent)) / BigInt(EVERYTHING);
  }
  if (!entry.isFiat) return toTokenMinimalUnit(entry.text, decimals);
  if (!fiatRate) return 0n;
  const places = Math.min(decimals, CONVERTED_DECIMALS);
  const scale = FIAT_DECIMALS + (fiatRate.split('.')[1]?.length ?? 0);
  const cut = toTokenMinimalUnit(entry.text, scale + places) / toTokenMinimalUnit(fiatRate, scale);
  return cut * 10n ** BigInt(decimals - places);
}
