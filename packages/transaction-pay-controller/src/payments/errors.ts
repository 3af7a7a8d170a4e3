export type PayErrorCode = 'refunded' | 'failed' | 'interrupted';

/** A payment that will not arrive. */
export class PayError extends Error {
  override readonly name: string = 'PayError';

  constructor(
    message: string,
    readonly code: PayErrorCode,
  ) {
    super(message);
  }
}

/** What had left came back to the account. */
export class PaymentRefundedError extends PayError {
  override readonly name = 'PaymentRefundedError';

  constructor(message = 'The payment could not be completed and was refunded') {
    super(message, 'refunded');
  }
}

/** Puts the prefix in front of an error's message, once. */
export function prefixError(error: unknown, prefix: string): Error {
  if (!(error instanceof Error)) return new Error(`${prefix}${String(error)}`);
  if (!error.message.startsWith(prefix)) error.message = `${prefix}${error.message}`;
  return error;
}
