/** What the performance API answered makes no sense. */
export class VedaResponseValidationError extends Error {
  override readonly name = 'VedaResponseValidationError';
}

/** Nobody has told yet where the vault is. */
export class VaultConfigNotAvailableError extends Error {
  override readonly name = 'VaultConfigNotAvailableError';

  constructor() {
    super('The vault configuration is not available');
  }
}

export class MoneyAccountBalanceValidationError extends Error {
  override readonly name = 'MoneyAccountBalanceValidationError';
}

/** The money API answered, but without a balance. */
export class MoneyAccountBalanceUnavailableError extends Error {
  override readonly name = 'MoneyAccountBalanceUnavailableError';
}

/** No source could tell the balance. */
export class MoneyAccountBalanceFetchError extends Error {
  override readonly name = 'MoneyAccountBalanceFetchError';

  /** The primary source's failure first. */
  constructor(readonly errors: readonly unknown[]) {
    super(`The balance could not be read from ${errors.length === 1 ? 'its source' : 'any source'}`);
  }
}
