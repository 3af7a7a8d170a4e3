export type VornDailyPoolErrorCode =
  | 'CONTEXT_CHANGED'
  | 'INVALID_RESPONSE'
  | 'ACCOUNT_UNAVAILABLE'
  | 'INVALID_CONFIGURATION'
  | 'QUOTE_EXPIRED'
  | 'MIGRATION_OPEN'
  | 'FEE_UNAVAILABLE'
  | 'INVALID_AMOUNT'
  | 'SOURCE_WINDOW_LIMIT'
  | 'INSUFFICIENT_ETH'
  | 'INSUFFICIENT_RESERVE'
  | 'NO_CURSOR_ADVANCE'
  | 'TRANSACTION_FAILED';

/** Callers use `code` to tell the reasons apart. */
export class VornDailyPoolError extends Error {
  override readonly name = 'VornDailyPoolError';

  constructor(readonly code: VornDailyPoolErrorCode) {
    super(`The VORN daily pool cannot do this: ${code.toLowerCase().replaceAll('_', ' ')}`);
  }
}
