/** The fee cannot be paid as the user approved it, and is not paid otherwise unasked. Nothing was signed. */
export class RelayUnavailableError extends Error {
  override readonly name = 'RelayUnavailableError';

  constructor() {
    super('No relay takes the payment at the moment. Nothing was signed or paid.');
  }
}

/** The relay has looked at the payment and said no. */
export class RelayRefusedError extends Error {
  override readonly name = 'RelayRefusedError';

  constructor() {
    super('The relay refused the payment. Nothing was paid.');
  }
}

/** The payment did not come about, and cannot any more. */
export class RelayExpiredError extends Error {
  override readonly name = 'RelayExpiredError';

  constructor() {
    super('The relay did not send the payment in time. Nothing was paid, and it cannot be sent any more.');
  }
}
