// Limits for data from services, nodes, contracts and links. This file needs no library; `schemas.ts` builds on it.

export const MAX_UINT256 = 2n ** 256n - 1n;
/** The largest chain id that every calculation with it handles exactly. */
export const MAX_SAFE_CHAIN_ID = 4503599627370476;

const YEAR_10000_MS = 253_402_300_800_000;
// From this value on, numbers are always formatted with an exponent.
const PRICE_LIMIT = 1e21;
const LONGEST_LABEL = 100;

/**
 * Characters that are invisible or affect their neighbours: controls, formats, fillers, variation selectors and the
 * blank Braille pattern.
 */
export const INVISIBLE_SIGNS =
  /[\p{Cc}\p{Cf}\p{Cs}\u2028\u2029\u115f\u1160\u2800\u3164\uffa0]|\u034f|[\u17b4\u17b5]|[\u180b-\u180f]|[\ufe00-\ufe0f]|[\u{e0000}-\u{e0fff}]/gu;

/** Whether the value is a time in milliseconds since 1970 that every formatter can write as a date. */
export function isTimeMs(value: unknown): value is number {
  return Number.isInteger(value) && Number(value) >= 0 && Number(value) < YEAR_10000_MS;
}

/**
 * Reads an amount in smallest units from a decimal or hex string. Returns undefined for any other value, or for more
 * than a uint256.
 */
export function readAmount(value: unknown): bigint | undefined {
  // The length is checked first: reading a million digits would block the thread.
  if (typeof value !== 'string' || !/^(\d{1,78}|0x[\da-f]{1,64})$/i.test(value)) return undefined;
  const amount = BigInt(value);
  return amount <= MAX_UINT256 ? amount : undefined;
}

/** Whether the value is an amount in whole units, such as "1.5". */
export function isDecimalAmount(value: unknown): value is string {
  return typeof value === 'string' && readAmount(/^(\d+)(\.\d{1,255})?$/.exec(value)?.[1]) !== undefined;
}

/**
 * Whether the value is an amount in whole units above zero. "1,5" and "1e-7" are refused: a lenient reading could
 * change the amount.
 */
export const isPositiveDecimal = (value: unknown): value is string => isDecimalAmount(value) && /[1-9]/.test(value);

export function isValidDecimals(value: unknown): value is number {
  return Number.isInteger(value) && Number(value) >= 0 && Number(value) <= 255;
}

/** Whether the value is a valid price, in any currency. */
export function isPrice(value: unknown): value is number {
  return typeof value === 'number' && value >= 0 && value < PRICE_LIMIT;
}

/** Whether calculations with a chain id are exact. Accepts a number, or a decimal or hex string. */
export function isSafeChainId(value: unknown): boolean {
  const chainNumber = typeof value === 'number' ? value : Number(readAmount(value));
  return Number.isInteger(chainNumber) && chainNumber > 0 && chainNumber <= MAX_SAFE_CHAIN_ID;
}

/**
 * Cleans a name from outside for one line. Hidden characters could make it look like another name or reverse the
 * amount beside it, and stacked accents would cover the lines above. Empty when nothing visible is left.
 */
export function cleanLabel(text: string, longest = LONGEST_LABEL): string {
  const visible = text
    .replace(/[\t\n\r]/g, ' ')
    .replace(INVISIBLE_SIGNS, '')
    .replace(/\s+/g, ' ')
    // Only combining marks without a width pile up; some scripts put five of the others on a letter.
    .replace(/([\p{Mn}\p{Me}]{3})[\p{Mn}\p{Me}]+/gu, '$1')
    .trim();
  // Cuts by code points, so that no surrogate pair is split.
  return [...visible.slice(0, 2 * longest)].slice(0, longest).join('').trimEnd();
}
