// What a service, a node, a contract or a link says has bounds. These need no library; `schemas.ts` builds on them.

export const MAX_UINT256 = 2n ** 256n - 1n;
/** The largest chain id that is still exact in every place that counts with it. */
export const MAX_SAFE_CHAIN_ID = 4503599627370476;

const YEAR_10000_MS = 253_402_300_800_000;
// From here on a number is written with an exponent, whatever is asked of it.
const PRICE_LIMIT = 1e21;
const LONGEST_LABEL = 100;

/** Signs that draw nothing, or steer those around them: controls, formats, fillers, selectors and the blank Braille cell. */
export const INVISIBLE_SIGNS =
  /[\p{Cc}\p{Cf}\p{Cs}\u2028\u2029\u115f\u1160\u2800\u3164\uffa0]|\u034f|[\u17b4\u17b5]|[\u180b-\u180f]|[\ufe00-\ufe0f]|[\u{e0000}-\u{e0fff}]/gu;

/** Milliseconds since the epoch that every formatter can write as a date. */
export function isTimeMs(value: unknown): value is number {
  return Number.isInteger(value) && Number(value) >= 0 && Number(value) < YEAR_10000_MS;
}

/** An amount in smallest units, from decimal or hex text; nothing for any other value, or for more than a chain can hold. */
export function readAmount(value: unknown): bigint | undefined {
  // The length comes first: reading a million digits would block the thread.
  if (typeof value !== 'string' || !/^(\d{1,78}|0x[\da-f]{1,64})$/i.test(value)) return undefined;
  const amount = BigInt(value);
  return amount <= MAX_UINT256 ? amount : undefined;
}

/** An amount in whole units, such as "1.5". */
export function isDecimalAmount(value: unknown): value is string {
  return typeof value === 'string' && readAmount(/^(\d+)(\.\d{1,255})?$/.exec(value)?.[1]) !== undefined;
}

/** An amount in whole units that is above zero. "1,5" and "1e-7" are none: a lenient reading could change the amount. */
export const isPositiveDecimal = (value: unknown): value is string => isDecimalAmount(value) && /[1-9]/.test(value);

export function isValidDecimals(value: unknown): value is number {
  return Number.isInteger(value) && Number(value) >= 0 && Number(value) <= 255;
}

/** What one of something costs, in any currency. */
export function isPrice(value: unknown): value is number {
  return typeof value === 'number' && value >= 0 && value < PRICE_LIMIT;
}

/** Tells whether a chain number is exact wherever it is counted with. Takes it as text too, in either form. */
export function isSafeChainId(value: unknown): boolean {
  const chainNumber = typeof value === 'number' ? value : Number(readAmount(value));
  return Number.isInteger(chainNumber) && chainNumber > 0 && chainNumber <= MAX_SAFE_CHAIN_ID;
}

/**
 * A stranger's name for something, fit for one line. Hidden signs could make it pass for another or turn the amount
 * beside it round, and a tower of accents would cover the lines above. Empty when nothing of it can be seen.
 */
export function cleanLabel(text: string, longest = LONGEST_LABEL): string {
  const visible = text
    .replace(/[\t\n\r]/g, ' ')
    .replace(INVISIBLE_SIGNS, '')
    .replace(/\s+/g, ' ')
    // Only marks that take no room pile up; some scripts set five of the others to a letter.
    .replace(/([\p{Mn}\p{Me}]{3})[\p{Mn}\p{Me}]+/gu, '$1')
    .trim();
  // By code points: half of a pair is no letter.
  return [...visible.slice(0, 2 * longest)].slice(0, longest).join('').trimEnd();
}
