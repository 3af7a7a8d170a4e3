/** The performance API's response is invalid. */
export class VedaResponseValidationError extends Error {
  override readonly name = 'VedaResponseValidationError';
}

export class VaultConfigNotAvailableError extends Error {
  override readonly name = 'VaultConfigNotAvailableError';

  constructor() {
    super('The vault configuration is not available');
  }
}

export class MoneyAccountBalanceValidationError extends Error {
  override readonly name = 'MoneyAccountBalanceValidationError';
}

/** The money API's response contains no balance. */
export class MoneyAccountBalanceUnavailableError extends Error {
  override readonly name = 'MoneyAccountBalanceUnavailableError';
}

/** No source returned the balance. */
export class MoneyAccountBalanceFetchError extends Error {
  override readonly name = 'MoneyAccountBalanceFetchError';

  /** The errors of the sources, the primary one first. */
  constructor(readonly errors: readonly unknown[]) {
    super(`The balance could not be read from ${errors.length === 1 ? 'its source' : 'any source'}`);
  }
}
