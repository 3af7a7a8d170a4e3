/**
 * Gives the failures of the exchange code a fixed code, so that callers can tell them apart
 * without reading messages.
 */
export type VornExchangeErrorCode =
  | 'RPC_UNAVAILABLE'
  | 'QUOTE_EXPIRED'
  | 'TRADING_PAUSED'
  | 'WRONG_TOKENS'
  | 'INSUFFICIENT_RESERVE'
  | 'INSUFFICIENT_ALLOWANCE'
  | 'INVALID_REQUEST'
  | 'UNFAIR_TRIAL';

export class VornExchangeError extends Error {
  override readonly name = 'VornExchangeError';

  constructor(
    readonly code: VornExchangeErrorCode,
    message: string,
  ) {
    super(message);
  }
}
