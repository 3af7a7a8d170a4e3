import { PERPS_ERROR_CODES, type PerpsErrorCode } from '../constants/errorCodes';
import { ensureError, isHyperLiquidUserNotFoundError, perpsError } from '../utils/errors';

const CODES: readonly string[] = Object.values(PERPS_ERROR_CODES);

/** Texts in the exchange's errors and their codes. The first match counts. */
const errorMappings: readonly [fragment: string, code: PerpsErrorCode][] = [
  ['minimum value of', PERPS_ERROR_CODES.ORDER_SIZE_MIN],
  ['zero size', PERPS_ERROR_CODES.ORDER_SIZE_MIN],
  ['invalid size', PERPS_ERROR_CODES.ORDER_SIZE_MIN],
  ['mintradentlrejected', PERPS_ERROR_CODES.ORDER_SIZE_MIN],
  ['perpmarginrejected', PERPS_ERROR_CODES.ORDER_MARGIN_INSUFFICIENT],
  ['insufficient margin', PERPS_ERROR_CODES.ORDER_MARGIN_INSUFFICIENT],
  ['insufficient balance for withdrawal', PERPS_ERROR_CODES.WITHDRAW_INSUFFICIENT_BALANCE],
];

/** Replaces an error's message with its code, or else keeps the exchange's own text. */
export function mapError(error: unknown): Error {
  // The client library wraps the wallet's errors.
  for (let inner = error; inner instanceof Error; inner = inner.cause) if (CODES.includes(inner.message)) return inner;
  if (isHyperLiquidUserNotFoundError(error)) return perpsError(PERPS_ERROR_CODES.EXCHANGE_ACCOUNT_NOT_FOUND);
  const known = ensureError(error);
  const text = known.message.toLowerCase();
  const mapped = errorMappings.find(([fragment]) => text.includes(fragment));
  return mapped ? perpsError(mapped[1]) : known;
}
