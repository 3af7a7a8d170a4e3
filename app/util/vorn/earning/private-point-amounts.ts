import { MAX_UINT256 } from '@nembra/primitives';
import { formatVornRawAmount } from '../format-amounts';

const DECIMALS = 18;
const WAD = 10n ** 18n;
const USUAL_DIGITS = 8;
/** The minus sign (U+2212): a hyphen could be read as a range. */
const MINUS = '−';

/** Converts points to raw VORN, rounded toward zero; undefined for an invalid amount or price. */
export function privatePointsToVornRaw(
  pointsUWad: string | undefined,
  priceUsdt: string | undefined,
): string | undefined {
  const price = readDecimal(priceUsdt);
  if (price === undefined || !pointsUWad || !/^-?\d{1,78}$/.test(pointsUWad)) return undefined;
  const points = BigInt(pointsUWad);
  const size = points < 0n ? -points : points;
  return size > MAX_UINT256 ? undefined : String((points * WAD) / price);
}

/** Converts an amount of VORN to points, rounded up. */
export function vornInputToPointsRaw(vornInput: string | undefined, priceUsdt: string | undefined): string | undefined {
  const [vorn, price] = [readDecimal(vornInput), readDecimal(priceUsdt)];
  if (vorn === undefined || price === undefined) return undefined;
  const points = (vorn * price + WAD - 1n) / WAD;
  return points > 0n && points <= MAX_UINT256 ? String(points) : undefined;
}

export function formatPrivateVornAmount(
  pointsUWad: string | undefined,
  priceUsdt: string | undefined,
  digits = USUAL_DIGITS,
): string {
  const raw = privatePointsToVornRaw(pointsUWad, priceUsdt);
  if (raw === undefined) return '-- VORN';
  const shown = Number.isFinite(digits) ? Math.min(Math.max(Math.trunc(digits), 0), DECIMALS) : USUAL_DIGITS;
  return `${formatSignedWad(raw, shown)} VORN`;
}

/** Writes the value of points in dollars. */
export function formatPrivateYieldValue(value: string | undefined, digits = USUAL_DIGITS): string {
  return value ? `${formatSignedWad(value, digits)} U` : '-- U';
}

/** An amount that would be rounded to 0 is written with all its digits. */
function formatSignedWad(raw: string, digits: number): string {
  const size = raw.replace(/^-/, '');
  const short = formatVornRawAmount(size, DECIMALS, digits);
  const text = short === '0' ? formatVornRawAmount(size, DECIMALS, DECIMALS) : short;
  return raw.startsWith('-') && text !== '0' ? MINUS + text : text;
}

/** Parses a positive number with up to 18 decimals; undefined for any other text. */
function readDecimal(text: string | undefined): bigint | undefined {
  const [, whole, fraction = ''] = /^(\d{1,78})(?:\.(\d{0,18}))?$/.exec(text?.trim() ?? '') ?? [];
  if (whole === undefined) return undefined;
  const value = BigInt(whole) * WAD + BigInt(fraction.padEnd(DECIMALS, '0'));
  return value > 0n && value <= MAX_UINT256 ? value : undefined;
}
