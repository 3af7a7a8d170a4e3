import { ConnectionLostError, HttpError, RequestTimeoutError } from '@nembra/controller-host';

/** Used as the message of an error, or as `lastError`; screens compare them. */
export const PREDICT_ERROR_CODES = {
  MARKETS_FAILED: 'PREDICT_MARKETS_FAILED',
  MARKET_DETAILS_FAILED: 'PREDICT_MARKET_DETAILS_FAILED',
  PRICE_HISTORY_FAILED: 'PREDICT_PRICE_HISTORY_FAILED',
  CRYPTO_PRICE_HISTORY_FAILED: 'PREDICT_CRYPTO_PRICE_HISTORY_FAILED',
  POSITIONS_FAILED: 'PREDICT_POSITIONS_FAILED',
  ACTIVITY_NOT_AVAILABLE: 'PREDICT_ACTIVITY_NOT_AVAILABLE',
  UNKNOWN_ERROR: 'PREDICT_UNKNOWN_ERROR',
  PLACE_ORDER_FAILED: 'PREDICT_PLACE_ORDER_FAILED',
  BUY_ORDER_NOT_FULLY_FILLED: 'PREDICT_BUY_ORDER_NOT_FULLY_FILLED',
  SELL_ORDER_NOT_FULLY_FILLED: 'PREDICT_SELL_ORDER_NOT_FULLY_FILLED',
  NOT_ELIGIBLE: 'PREDICT_NOT_ELIGIBLE',
  PREVIEW_NOT_AVAILABLE: 'PREDICT_PREVIEW_NOT_AVAILABLE',
  PREVIEW_NO_ORDER_BOOK: 'PREDICT_PREVIEW_NO_ORDER_BOOK',
  DEPOSIT_FAILED: 'PREDICT_DEPOSIT_FAILED',
  WITHDRAW_FAILED: 'PREDICT_WITHDRAW_FAILED',
  WALLET_LOCKED: 'PREDICT_WALLET_LOCKED',
} as const;
export type PredictErrorCode = (typeof PREDICT_ERROR_CODES)[keyof typeof PREDICT_ERROR_CODES];

/** The known codes. Any other error text comes from the venue. */
export const predictErrorRegistry: ReadonlySet<string> = new Set(Object.values(PREDICT_ERROR_CODES));

/** A failure for which the screens have a text. */
export class PredictError extends Error {
  override readonly name = 'PredictError';

  constructor(
    readonly code: PredictErrorCode,
    options?: ErrorOptions,
  ) {
    super(code, options);
  }
}

/** Thrown when the venue has resolved a market, but the chain has not. */
export class PendingResolutionError extends Error {
  override readonly name = 'PendingResolutionError';

  constructor() {
    super('The market has not finished resolving');
  }
}

/**
 * The wallet holds no shares any more that could be redeemed: another device with the account may have claimed them.
 */
export class NothingToClaimError extends Error {
  override readonly name = 'NothingToClaimError';

  constructor(message = 'Nothing is left to claim') {
    super(message);
  }
}

export function ensureError(value: unknown): Error {
  if (value instanceof Error) return value;
  try {
    return new Error(String(value));
  } catch {
    return new Error('Unknown error');
  }
}

/** The error message of a request that is not made because basic functionality is off. */
export const SERVICES_OFF = 'Basic functionality is switched off';

/** Whether the phone was offline, or the venue silent or overloaded: no fault of the app. */
export function isNetworkError(error: unknown): boolean {
  if (error instanceof RequestTimeoutError || error instanceof ConnectionLostError) return true;
  if (error instanceof HttpError) return error.httpStatus >= 500;
  return error instanceof Error && [SERVICES_OFF, 'Polymarket request timeout'].includes(error.message);
}
