/** The access token of a subscription was refused. Signing in again may help. */
export class AuthorizationFailedError extends Error {
  override readonly name = 'AuthorizationFailedError';
}

/** The time in a signed text is too far from that of the back end. */
export class InvalidTimestampError extends Error {
  override readonly name = 'InvalidTimestampError';

  /** `timestamp`: the back end's own time, in whole seconds. */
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

/** The account belongs to a subscription already: signing in leads to it. */
export class AccountAlreadyRegisteredError extends Error {
  override readonly name = 'AccountAlreadyRegisteredError';

  constructor() {
    super('Account is already registered');
  }
}

/** The back end has answered, and refused. Any other failure may be the line's. */
export class RewardsRefusalError extends Error {
  override readonly name = 'RewardsRefusalError';

  constructor(
    message: string,
    readonly status: number,
  ) {
    super(message);
  }
}

/** Nothing was asked: the account could not prove itself. */
export class SigningFailedError extends Error {
  override readonly name = 'SigningFailedError';
}

/** There is no such season, as between two. */
export class NoSeasonError extends Error {
  override readonly name = 'NoSeasonError';

  constructor(kind: string) {
    super(`No valid season metadata could be found for type: ${kind}`);
  }
}

/** Whether the back end, or the account before it, has said no: nothing has come of the request. */
export const isRewardsRefusal = (error: unknown): boolean =>
  error instanceof SigningFailedError ||
  error instanceof InvalidTimestampError ||
  (error instanceof RewardsRefusalError && error.status < 500);
