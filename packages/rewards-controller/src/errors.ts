/** The subscription's access token was refused. Signing in again may help. */
export class AuthorizationFailedError extends Error {
  override readonly name = 'AuthorizationFailedError';
}

/** The signed time differs too much from the back end's clock. */
export class InvalidTimestampError extends Error {
  override readonly name = 'InvalidTimestampError';

  /** `timestamp`: the back end's time, in whole seconds. */
  constructor(readonly timestamp: number) {
    super('Invalid timestamp. Please try again with a new timestamp.');
  }
}

export class SeasonNotFoundError extends Error {
  override readonly name = 'SeasonNotFoundError';

  constructor() {
    super('Season not found. Please try again with a different season.');
  }
}

/** The account already belongs to a subscription: signing in leads to it. */
export class AccountAlreadyRegisteredError extends Error {
  override readonly name = 'AccountAlreadyRegisteredError';

  constructor() {
    super('Account is already registered');
  }
}

/** The back end answered and refused. Other failures may come from the connection. */
export class RewardsRefusalError extends Error {
  override readonly name = 'RewardsRefusalError';

  constructor(
    message: string,
    readonly status: number,
  ) {
    super(message);
  }
}

/** The account could not sign, so no request was sent. */
export class SigningFailedError extends Error {
  override readonly name = 'SigningFailedError';
}

/** There is no such season, for example between two seasons. */
export class NoSeasonError extends Error {
  override readonly name = 'NoSeasonError';

  constructor(kind: string) {
    super(`No valid season metadata could be found for type: ${kind}`);
  }
}

/** Whether the request was certainly refused, or never sent because the account could not sign. */
export const isRewardsRefusal = (error: unknown): boolean =>
  error instanceof SigningFailedError ||
  error instanceof InvalidTimestampError ||
  (error instanceof RewardsRefusalError && error.status < 500);
