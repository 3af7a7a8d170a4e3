import { tryParseJson } from '@nembra/primitives';

export const CardProviderErrorCode = {
  InvalidCredentials: 'InvalidCredentials',
  InvalidOtp: 'InvalidOtp',
  AccountDisabled: 'AccountDisabled',
  Network: 'Network',
  Timeout: 'Timeout',
  ServerError: 'ServerError',
  Forbidden: 'Forbidden',
  NotFound: 'NotFound',
  Conflict: 'Conflict',
  NoCard: 'NoCard',
  MoneyAccountLinkedToDifferentCard: 'MoneyAccountLinkedToDifferentCard',
  Unknown: 'Unknown',
} as const;
export type CardProviderErrorCode = (typeof CardProviderErrorCode)[keyof typeof CardProviderErrorCode];

/** A failed request to a card issuer, in the same form for every issuer. */
export class CardProviderError extends Error {
  override readonly name = 'CardProviderError';

  constructor(
    readonly code: CardProviderErrorCode,
    message: string,
    readonly statusCode?: number,
    /** The issuer's own error code. */
    readonly errorCode?: string,
  ) {
    super(message);
  }
}

const LONG_ID = /\/(?=[^/]*\d)[^/]{8,}/g;

/** A failed request of a card client. Status 0: no answer; 408: time-out. */
export class CardApiError extends Error {
  override readonly name = 'CardApiError';
  readonly errorCode: string | undefined;
  readonly #responseBody: string;

  constructor(
    readonly statusCode: number,
    path: string,
    responseBody = '',
  ) {
    // Keep secrets out of the message: a query can hold a key, a path the id of an application, and the answer what the
    // user typed.
    super(`${path.split('?')[0]?.replace(LONG_ID, '/…')} failed with status ${statusCode}`);
    this.#responseBody = responseBody;
    const body = tryParseJson(responseBody) as { errorCode?: unknown; code?: unknown } | undefined;
    const code = body?.errorCode ?? body?.code;
    this.errorCode = typeof code === 'string' ? code : undefined;
  }

  get responseBody(): string {
    return this.#responseBody;
  }
}

/** Whether the issuer has refused the access token, so that renewing it may help. */
export function isCardAuthTokenError(error: unknown): boolean {
  return (
    (error instanceof CardProviderError && error.code === CardProviderErrorCode.InvalidCredentials) ||
    (error instanceof CardApiError && error.statusCode === 401)
  );
}

/**
 * Whether no usable answer came, so that the issuer may or may not have processed the request. That includes the error
 * page of a server between the wallet and the issuer.
 */
export function isAnswerLost(error: unknown): boolean {
  const { Network, ServerError, Timeout } = CardProviderErrorCode;
  const lost: CardProviderErrorCode[] = [Network, ServerError, Timeout];
  return lost.includes(mapApiError(error, '').code);
}

/** Converts a failed operation into the error type that all issuers share. */
export function mapApiError(error: unknown, operation: string): CardProviderError {
  if (error instanceof CardProviderError) return error;
  if (error instanceof CardApiError) {
    const { statusCode, errorCode } = error;
    const isUnusable = statusCode >= 200 && statusCode < 300;
    const known = STATUSES[statusCode] ?? (statusCode >= 500 || isUnusable ? STATUSES[500] : undefined);
    if (known) return new CardProviderError(known[0], `${known[1]} ${operation}`, statusCode, errorCode);
    // The status tells screens that the issuer has refused what the user typed, such as a new PIN.
    return new CardProviderError(CardProviderErrorCode.Unknown, error.message, statusCode, errorCode);
  }
  const message = (error instanceof Error && error.message) || `Unknown error on ${operation}`;
  return new CardProviderError(CardProviderErrorCode.Unknown, message);
}

const STATUSES: Record<number, [code: CardProviderErrorCode, message: string]> = {
  0: [CardProviderErrorCode.Network, 'Network error on'],
  401: [CardProviderErrorCode.InvalidCredentials, 'Authentication failed on'],
  403: [CardProviderErrorCode.Forbidden, 'Forbidden on'],
  404: [CardProviderErrorCode.NotFound, 'Not found:'],
  408: [CardProviderErrorCode.Timeout, 'Request timeout on'],
  409: [CardProviderErrorCode.Conflict, 'Conflict on'],
  429: [CardProviderErrorCode.Unknown, 'Rate limited on'],
  500: [CardProviderErrorCode.ServerError, 'Server error on'],
};

export const CardErrorType = {
  API_KEY_MISSING: 'API_KEY_MISSING',
  CONFLICT_ERROR: 'CONFLICT_ERROR',
  INVALID_CREDENTIALS: 'INVALID_CREDENTIALS',
  NETWORK_ERROR: 'NETWORK_ERROR',
  NOT_FOUND: 'NOT_FOUND',
  SERVER_ERROR: 'SERVER_ERROR',
  TIMEOUT_ERROR: 'TIMEOUT_ERROR',
  UNKNOWN_ERROR: 'UNKNOWN_ERROR',
  VALIDATION_ERROR: 'VALIDATION_ERROR',
} as const;
export type CardErrorType = (typeof CardErrorType)[keyof typeof CardErrorType];

/** A failure in the card application. The message can be the issuer's own, which screens match. */
export class CardError extends Error {
  override readonly name = 'CardError';

  constructor(
    readonly type: CardErrorType,
    message: string,
    options?: { cause?: unknown },
  ) {
    super(message, options);
  }
}
