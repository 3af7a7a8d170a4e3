import { BigNumber } from 'bignumber.js';

/** What can stand for a whole number: decimal text, text with "0x", a number or a bigint. */
export type WholeNumber = string | number | bigint;

/**
 * The whole number of a token's smallest units in a typed amount: "1.5" with 6 decimals is 1500000n. Fails for more
 * decimals than the token has.
 */
export function toTokenMinimalUnit(value: string | number, decimals: number): bigint {
  const fail = (reason: string): never => {
    throw new Error(`[number] while converting number ${value} to token minimal util, ${reason}`);
  };
  const text = typeof value === 'number' ? new BigNumber(value).toFixed() : value;
  const digits = text.startsWith('-') ? text.slice(1) : text;
  if (digits === '.') fail('invalid value');
  const [whole = '', fraction = '', ...rest] = digits.split('.');
  if (rest.length > 0) fail(' too many decimal points');
  if (fraction.length > decimals) fail('too many decimal places');
  // BigInt also reads "0x10" and a second sign, which nobody means by an amount.
  if (!/^\d*$/.test(whole + fraction)) fail('invalid value');
  const units = BigInt(whole + fraction.padEnd(decimals, '0'));
  return text.startsWith('-') ? -units : units;
}

/**
 * The plain decimal text of an amount in smallest units: 1500000n with 6 decimals is "1.5". What is no number gives "0".
 * Texts and bigints are exact; only a text that is no whole number, such as "1e18", is read as a number, and that only
 * while `isNumber` stands.
 */
export function fromTokenMinimalUnit(value: WholeNumber, decimals: number, isNumber = true): string {
  const isReadable = typeof value !== 'string' || /^-?(\d+|0x[\da-f]+)$/i.test(value);
  return shiftPoint(safeNumberToBigInt(isReadable || !isNumber ? value : Number(value)), decimals);
}

/** The same for a text that must hold a whole number; fails on any other. */
export function fromTokenMinimalUnitString(amount: string, decimals: number): string {
  if (!/^-?(\d+|0x[\da-f]+)$/i.test(amount)) throw new Error('The amount is not a whole number');
  return shiftPoint(toBigInt(amount), decimals);
}

/** The gwei in a hex amount of wei, as decimal text. */
export function hexWEIToDecGWEI(hexWei: string): string {
  return fromTokenMinimalUnit(hexWei, 9, false);
}

/** The whole number in any value. It never fails: what holds none gives 0n. */
export function safeNumberToBigInt(value: unknown): bigint {
  if (typeof value === 'bigint') return value;
  // The text of a large number has an exponent, of which cutting at the point would leave the first digit.
  if (typeof value === 'number') return Number.isFinite(value) ? BigInt(Math.trunc(value)) : 0n;
  const text = String(value).trim();
  // With a longer exponent, a few letters from outside would ask for gigabytes of zeros.
  if (/^-?(\d+\.?e\+|\d*\.\d+e\+?)\d{1,3}$/i.test(text)) return BigInt(new BigNumber(text).toFixed(0, 1));
  const whole = fastSplit(text) || '0';
  return attempt(() => toBigInt(whole)) ?? attempt(() => toBigInt(whole.replace(/^(-?)/, '$10x'))) ?? 0n;
}

/** The part of a decimal text before its point. */
export function fastSplit(value: string, divider = '.'): string {
  const end = value.indexOf(divider);
  return end === -1 ? value : value.slice(0, end);
}

/** The digits of the highest amount that a contract can hold. */
const MAX_DIGITS = 78;

/** Writes a number text that has an exponent in plain digits. Digits behind the point are dropped. */
export function toDecimalString(text: string): string {
  const [mantissa = '', exponent = ''] = text.split(/e/i);
  if (!/^\+?\d+$/.test(exponent)) return text;
  const [whole = '', fraction = ''] = mantissa.split('.');
  const length = whole.length + Number(exponent);
  // A few letters from outside would ask for gigabytes of zeros.
  if (length > MAX_DIGITS) throw new RangeError('The number is too large');
  return (whole + fraction).padEnd(length, '0').slice(0, length);
}

/** The normal form of a typed amount with at most so many decimals (cut, not rounded); nothing for any other text. */
export function parseAmount(text: string, decimals = 0): string | undefined {
  const parts = /^(\d*)(?:\.(\d+))?$/.exec(text);
  if (!parts) return undefined;
  const [, whole = '', fraction = ''] = parts;
  const shownWhole = whole.replace(/^0+/, '') || '0';
  const shownFraction = fraction.slice(0, decimals).replace(/0+$/, '');
  return shownFraction ? `${shownWhole}.${shownFraction}` : shownWhole;
}

function shiftPoint(units: bigint, decimals: number): string {
  const digits = (units < 0n ? -units : units).toString().padStart(decimals + 1, '0');
  const whole = digits.slice(0, digits.length - decimals);
  const fraction = digits.slice(digits.length - decimals).replace(/0+$/, '');
  return `${units < 0n ? '-' : ''}${whole}${fraction && `.${fraction}`}`;
}

// BigInt reads no "-0x10".
function toBigInt(text: string): bigint {
  return text.startsWith('-') ? -BigInt(text.slice(1)) : BigInt(text);
}

function attempt(read: () => bigint): bigint | undefined {
  try {
    return read();
  } catch {
    return undefined;
  }
}

/**
 * Whether a quote guarantees about what it promises. Both ends of a bridge may trade, and services round: so twice the
 * slippage and one percent are let pass.
 */
export function isWithinSlippage({
  guaranteed,
  promised,
  slippagePercent,
}: {
  guaranteed: bigint;
  promised: bigint;
  slippagePercent: number;
}): boolean {
  const keptPercent = Math.max(0, 99 - 2 * slippagePercent);
  return guaranteed * 1_000_000n >= promised * BigInt(Math.floor(keptPercent * 10_000));
}
