/*
 * Keeps one amount in step across typed text, smallest units and fiat. A key press goes through
 * `fromToken` or `fromFiat`, depending on `isFiat`, and a percentage through `takeShare`; each
 * works out the units and derives the remaining text from them. The units are the figure to
 * calculate with, as the texts may hold fewer decimals.
 */
import { fromTokenMinimalUnit, parseAmount, toTokenMinimalUnit } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { KeypadChange } from '~/components/UI/AmountEntry';

export const FIAT_DECIMALS = 2;
/**
 * Also limits how many decimals can be typed, in fiat as well as in tokens.
 */
export const SHOWN_DECIMALS = 5;
const MOST_DIGITS = 12;

/** One amount in tokens, smallest units and fiat. `isFiat`: the user types fiat, not tokens. */
export type EarnAmount = {
  isFiat: boolean;
  amountToken: string;
  amountTokenMinimalUnit: bigint;
  amountFiat: string;
};

export type EarnRate = {
  decimals: number;
  /** Price of one token in the user's currency; 0 when unknown. */
  tokenFiatRate: number;
};

export const NO_AMOUNT: EarnAmount = {
  isFiat: false,
  amountToken: '0',
  amountTokenMinimalUnit: 0n,
  amountFiat: '0',
};

/** The amount after a key press. Unchanged when the key would make it too long. */
export function changeByKey(amount: EarnAmount, { value, pressedKey }: KeypadChange, rate: EarnRate): EarnAmount {
  // Only the checks below use this stripped copy; the amount keeps `value` as it came.
  const digits = value.replace(/[^\d.]/g, '');
  const isNumber = Number.isFinite(Number.parseFloat(digits));
  const [whole = '', fraction = ''] = digits.split('.');
  const current = amount.isFiat ? amount.amountFiat : amount.amountToken;
  const isTooLong = whole.length + fraction.length > MOST_DIGITS || fraction.length > SHOWN_DECIMALS;
  // Delete skips the limits so that a long amount can still be shortened: a share shown as
  // 12345678.12345 already has 13 digits.
  if (pressedKey !== 'delete' && isNumber && (isTooLong || value === current)) return amount;
  // With no number left, the key alone decides: "." starts "0.", delete gives "0" and a digit
  // stands for itself.
  const typed = isNumber ? value : startWith(pressedKey);
  return amount.isFiat ? { ...amount, ...fromFiat(typed, rate) } : { ...amount, ...fromToken(typed, rate) };
}

/** A percentage of the balance. 100 percent is the exact balance, to the last unit. */
export function takeShare(amount: EarnAmount, percent: number, balance: bigint, rate: EarnRate): EarnAmount {
  const units = (balance * BigInt(percent)) / 100n;
  const amountToken = toShownToken(units, rate.decimals);
  return { ...amount, amountToken, amountTokenMinimalUnit: units, amountFiat: toFiat(units, rate) };
}

function startWith(key: KeypadChange['pressedKey']): string {
  if (key === '.') return '0.';
  return key === 'delete' ? '0' : key;
}

function fromToken(amountToken: string, rate: EarnRate) {
  // The trailing dot is dropped only for parsing. The returned text keeps "0." so that the user
  // can go on typing decimals.
  const units = toTokenMinimalUnit(parseAmount(amountToken.replace(/\.$/, ''), rate.decimals) ?? '0', rate.decimals);
  return { amountToken, amountTokenMinimalUnit: units, amountFiat: toFiat(units, rate) };
}

function fromFiat(amountFiat: string, { decimals, tokenFiatRate }: EarnRate) {
  // An unknown price counts as zero tokens; dividing by 0 would give Infinity, which BigInt cannot
  // convert.
  const whole = tokenFiatRate > 0 ? new BigNumber(amountFiat).div(tokenFiatRate) : new BigNumber(0);
  // BigInt needs a whole number without an exponent. At a price of 3 and 18 decimals, 1 fiat
  // becomes 333333333333333333 units, with the rest cut off.
  const units = BigInt(whole.shiftedBy(decimals).toFixed(0, BigNumber.ROUND_DOWN));
  return { amountFiat, amountTokenMinimalUnit: units, amountToken: toShownToken(units, decimals) };
}

function toShownToken(units: bigint, decimals: number): string {
  return parseAmount(fromTokenMinimalUnit(units, decimals), SHOWN_DECIMALS) ?? '0';
}

function toFiat(units: bigint, { decimals, tokenFiatRate }: EarnRate): string {
  return new BigNumber(fromTokenMinimalUnit(units, decimals)).times(tokenFiatRate).toFixed(FIAT_DECIMALS);
}
