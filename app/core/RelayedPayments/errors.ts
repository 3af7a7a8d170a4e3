/**
 * Thrown if the fee cannot be paid as the user approved it. The wallet does not pay it in another way without asking.
 * Nothing was signed.
 */
export class RelayUnavailableError extends Error {
  override readonly name = 'RelayUnavailableError';

  constructor() {
    super('No relay takes the payment at the moment. Nothing was signed or paid.');
  }
}

/**
 * Thrown if the relay does not send the payment. No block contains it so far, but what was signed stays valid, so it
 * must not be called unpaid.
 */
export class RelayGaveUpError extends Error {
  override readonly name = 'RelayGaveUpError';
}

/** Thrown if another transaction has used the payment's nonce: the cancellation, or one from elsewhere. */
export class RelayOvertakenError extends Error {
  override readonly name = 'RelayOvertakenError';
}

/** Thrown if the payment was not sent in time and cannot be sent any more. */
export class RelayExpiredError extends Error {
  override readonly name = 'RelayExpiredError';

  constructor() {
    super('The relay did not send the payment in time. Nothing was paid, and it cannot be sent any more.');
  }
}
