import { BigNumber } from 'bignumber.js';

/** An integer as a decimal string, a hex string with "0x", a number or a bigint. */
export type WholeNumber = string | number | bigint;

/**
 * Converts an amount to a token's smallest units: "1.5" with 6 decimals is 1500000n. Throws when the amount has more
 * decimals than the token.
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
  // `BigInt` would also accept "0x10" and a second sign, which are not valid amounts.
  if (!/^\d*$/.test(whole + fraction)) fail('invalid value');
  const units = BigInt(whole + fraction.padEnd(decimals, '0'));
  return text.startsWith('-') ? -units : units;
}

/**
 * Converts smallest units to a decimal string: 1500000n with 6 decimals is "1.5". Returns "0" for an invalid value.
 * Strings and bigints are exact. A string such as "1e18", which is not an integer, is read as a number, unless
 * `isNumber` is false.
 */
export function fromTokenMinimalUnit(value: WholeNumber, decimals: number, isNumber = true): string {
  const isReadable = typeof value !== 'string' || /^-?(\d+|0x[\da-f]+)$/i.test(value);
  return shiftPoint(safeNumberToBigInt(isReadable || !isNumber ? value : Number(value)), decimals);
}

/** Like `fromTokenMinimalUnit`, but throws unless the string is an integer. */
export function fromTokenMinimalUnitString(amount: string, decimals: number): string {
  if (!/^-?(\d+|0x[\da-f]+)$/i.test(amount)) throw new Error('The amount is not a whole number');
  return shiftPoint(toBigInt(amount), decimals);
}

/** Converts a hex amount of wei to gwei, as a decimal string. */
export function hexWEIToDecGWEI(hexWei: string): string {
  return fromTokenMinimalUnit(hexWei, 9, false);
}

/** Converts any value to an integer. It never throws: an invalid value is 0n. */
export function safeNumberToBigInt(value: unknown): bigint {
  if (typeof value === 'bigint') return value;
  // A large number is written with an exponent, so cutting its string at the point would leave only the first digit.
  if (typeof value === 'number') return Number.isFinite(value) ? BigInt(Math.trunc(value)) : 0n;
  const text = String(value).trim();
  // A longer exponent from outside could create gigabytes of zeros.
  if (/^-?(\d+\.?e\+|\d*\.\d+e\+?)\d{1,3}$/i.test(text)) return BigInt(new BigNumber(text).toFixed(0, 1));
  const whole = fastSplit(text) || '0';
  return attempt(() => toBigInt(whole)) ?? attempt(() => toBigInt(whole.replace(/^(-?)/, '$10x'))) ?? 0n;
}

/** The part of a decimal string before the decimal point. */
export function fastSplit(value: string, divider = '.'): string {
  const end = value.indexOf(divider);
  return end === -1 ? value : value.slice(0, end);
}

/** The number of digits of the highest uint256. */
const MAX_DIGITS = 78;

/** Writes a number with an exponent in plain digits. Decimals are dropped. */
export function toDecimalString(text: string): string {
  const [mantissa = '', exponent = ''] = text.split(/e/i);
  if (!/^\+?\d+$/.test(exponent)) return text;
  const [whole = '', fraction = ''] = mantissa.split('.');
  const length = whole.length + Number(exponent);
  // A large exponent from outside could create gigabytes of zeros.
  if (length > MAX_DIGITS) throw new RangeError('The number is too large');
  return (whole + fraction).padEnd(length, '0').slice(0, length);
}

/**
 * Normalises a typed amount and cuts it to the given number of decimals, without rounding. Returns undefined for an
 * invalid amount.
 */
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

// `BigInt` cannot read a negative hex string.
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
 * Whether a quote's guaranteed amount is close enough to the promised one. Both sides of a bridge may trade, and
 * services round, so twice the slippage plus one percent is allowed.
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
