/** The messages of failed requests. */
export const SocialServiceErrorMessage = {
  FETCH_LEADERBOARD_FAILED: 'The leaderboard could not be read',
  FETCH_LEADERBOARD_INVALID_RESPONSE: 'The leaderboard has an unknown form',
  FETCH_TRADER_PROFILE_FAILED: 'The trader could not be read',
  FETCH_TRADER_PROFILE_INVALID_RESPONSE: 'The trader has an unknown form',
  FETCH_OPEN_POSITIONS_FAILED: 'The open positions could not be read',
  FETCH_OPEN_POSITIONS_INVALID_RESPONSE: 'The open positions have an unknown form',
  FETCH_CLOSED_POSITIONS_FAILED: 'The closed positions could not be read',
  FETCH_CLOSED_POSITIONS_INVALID_RESPONSE: 'The closed positions have an unknown form',
  FETCH_FOLLOWERS_FAILED: 'The followers could not be read',
  FETCH_FOLLOWERS_INVALID_RESPONSE: 'The followers have an unknown form',
  FETCH_POSITION_BY_ID_FAILED: 'The position could not be read',
  FETCH_POSITION_BY_ID_INVALID_RESPONSE: 'The position has an unknown form',
  FETCH_FEED_FAILED: 'The feed could not be read',
  FETCH_FEED_INVALID_RESPONSE: 'The feed has an unknown form',
  FETCH_FOLLOWING_FAILED: 'The followed traders could not be read',
  FETCH_FOLLOWING_INVALID_RESPONSE: 'The followed traders have an unknown form',
  FOLLOW_FAILED: 'The trader could not be followed',
  FOLLOW_INVALID_RESPONSE: 'The answer to a follow has an unknown form',
  UNFOLLOW_FAILED: 'The trader could not be unfollowed',
  UNFOLLOW_INVALID_RESPONSE: 'The answer to an unfollow has an unknown form',
  LEADERBOARD_OPT_OUT_FAILED: 'The leaderboard could not be left',
  LEADERBOARD_OPT_IN_FAILED: 'The leaderboard could not be joined',
  NOTIFICATION_PREFERENCES_CACHE_REFRESH_FAILED: 'The notification preferences could not be read anew',
} as const;

/**
 * Follows from the keys above, so a new message is also a new code. Codes that the service builds
 * with `failureOf` are cast, so the compiler does not report it there if a key is renamed.
 */
export type SocialServiceErrorCode = keyof typeof SocialServiceErrorMessage;

/**
 * Carries a code for programs to compare and a message for people to read. The service leaves
 * `status` out when an answer arrived but did not fit its schema.
 */
export class SocialServiceError extends Error {
  /**
   * Without this the error would print under the name `Error`, like any other.
   */
  override readonly name = 'SocialServiceError';

  constructor(
    readonly code: SocialServiceErrorCode,
    /** The HTTP status of a refused request. */
    readonly status?: number,
  ) {
    // The message is looked up from the parameter, because `this.code` is not set until `super`
    // has returned.
    super(SocialServiceErrorMessage[code]);
  }
}
