/**
 * `unseen`: the provider reports a refund that the chain does not show. `repeated`: another payment of the account has
 * taken this one's nonce, and nothing was sent.
 */
export type PayErrorCode = 'refunded' | 'unseen' | 'failed' | 'interrupted' | 'spent' | 'repeated' | 'unused';

/** Thrown when a payment will not arrive. */
export class PayError extends Error {
  override readonly name: string = 'PayError';

  constructor(
    message: string,
    readonly code: PayErrorCode,
  ) {
    super(message);
  }
}

/** The money that was sent came back to the account. */
export class PaymentRefundedError extends PayError {
  override readonly name = 'PaymentRefundedError';

  constructor(message = 'The payment could not be completed and was refunded') {
    super(message, 'refunded');
  }
}

/** A coin was bought, but could not be used for the payment. */
export class UnusedPurchaseError extends PayError {
  override readonly name = 'UnusedPurchaseError';
  /** What the user holds now, such as "0.02 ETH". */
  readonly data: { bought: string };

  constructor(bought: string, reason: string) {
    const fate = `The ${bought} are in your account`;
    super(`The purchase arrived, but could not be used for the transaction (${reason}). ${fate}`, 'unused');
    this.data = { bought };
  }
}

/** Adds the prefix to an error's message unless it is there already. */
export function prefixError(error: unknown, prefix: string): Error {
  if (!(error instanceof Error)) return new Error(`${prefix}${String(error)}`);
  if (!error.message.startsWith(prefix)) error.message = `${prefix}${error.message}`;
  return error;
}
