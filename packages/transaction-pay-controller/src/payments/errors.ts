/**
 * `unseen`: it came back by its provider's word, and the chain does not show that. `repeated`: another device has paid as
 * much meanwhile, and nothing has left.
 */
export type PayErrorCode = 'refunded' | 'unseen' | 'failed' | 'interrupted' | 'spent' | 'repeated' | 'unused';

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

/** A purchase whose coin did not become the payment. */
export class UnusedPurchaseError extends PayError {
  override readonly name = 'UnusedPurchaseError';
  /** What the user now holds, such as "0.02 ETH". */
  readonly data: { bought: string };

  constructor(bought: string, reason: string) {
    const fate = `The ${bought} are in your account`;
    super(`The purchase arrived, but could not be used for the transaction (${reason}). ${fate}`, 'unused');
    this.data = { bought };
  }
}

/** Puts the prefix in front of an error's message, once. */
export function prefixError(error: unknown, prefix: string): Error {
  if (!(error instanceof Error)) return new Error(`${prefix}${String(error)}`);
  if (!error.message.startsWith(prefix)) error.message = `${prefix}${error.message}`;
  return error;
}
