import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';

/** Prices and volumes, as text or numbers. Calculated as decimals, so that half cents are rounded correctly. */
export type DecimalValue = string | number | undefined;

const Decimal = BigNumber.clone({ DECIMAL_PLACES: 20, ROUNDING_MODE: BigNumber.ROUND_HALF_UP });

export function parsePredictDecimal(value: DecimalValue): BigNumber | undefined {
  if (value === undefined || String(value).trim() === '' || !Number.isFinite(Number(value))) return undefined;
  return new Decimal(String(value));
}

function parseNotNegative(value: DecimalValue): BigNumber | undefined {
  const decimal = parsePredictDecimal(value);
  return decimal?.isNegative() && !decimal.isZero() ? undefined : decimal;
}

/** "35¢" for 0.345. */
export function formatAskPrice(price: DecimalValue): string | undefined {
  const dollars = parseNotNegative(price);
  return dollars && `${dollars.times(100).toFixed(0, BigNumber.ROUND_HALF_UP)}¢`;
}

/** "2.5x" for 0.4: the payout as a multiple of the stake. */
export function formatMultiplier(price: DecimalValue): string | undefined {
  const dollars = parseNotNegative(price);
  if (!dollars || dollars.isZero()) return undefined;
  const multiplier = new Decimal(1).dividedBy(dollars);
  return `${round(multiplier, multiplier.isGreaterThanOrEqualTo(10) ? 1 : 2)}x`;
}

export function getAskPricePercent(price: DecimalValue): number | undefined {
  const dollars = parseNotNegative(price);
  return dollars && Math.min(100, dollars.times(100).toNumber());
}

/** "1.5k" for 1500. */
export function formatVolume(volume: DecimalValue): string | undefined {
  const dollars = parseNotNegative(volume);
  if (!dollars) return undefined;
  if (dollars.isGreaterThanOrEqualTo(1_000_000)) return `${round(dollars.dividedBy(1_000_000), 2)}M`;
  if (dollars.isGreaterThanOrEqualTo(1000)) return `${round(dollars.dividedBy(1000), 2)}k`;
  return dollars.toFixed(0, BigNumber.ROUND_DOWN);
}

/** Without trailing zeros. */
const round = (value: BigNumber, decimals: number) =>
  withDecimalMark(locale, value.decimalPlaces(decimals, BigNumber.ROUND_HALF_UP).toFixed());
