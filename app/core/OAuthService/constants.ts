/** The providers of a social login. The wallet and its backup are stored under these names: never change one. */
export const AuthConnection = { Google: 'google', Apple: 'apple', Telegram: 'telegram' } as const;
export type AuthConnection = (typeof AuthConnection)[keyof typeof AuthConnection];

export const OAuthErrorType = {
  LoginInProgress: 'login_in_progress',
  LoginError: 'login_error',
  /** The user refused on the provider's page. */
  UserCancelled: 'user_cancelled',
  /** The user closed the provider's page. */
  UserDismissed: 'user_dismissed',
  /** The phone could not show its own sheet of Google accounts. */
  NoAccountSheet: 'no_account_sheet',
} as const;
export type OAuthErrorType = (typeof OAuthErrorType)[keyof typeof OAuthErrorType];

export class OAuthError extends Error {
  override readonly name = 'OAuthError';

  constructor(
    messageOrError: string | Error,
    readonly code: OAuthErrorType,
  ) {
    super(typeof messageOrError === 'string' ? messageOrError : messageOrError.message);
  }
}

export const isSocialLoginAuthSessionDismissed = (error: unknown): boolean =>
  error instanceof OAuthError && error.code === OAuthErrorType.UserDismissed;

/** Whether the user went back on their own, which is no failure. */
export const hasUserGoneBack = (error: unknown): boolean =>
  error instanceof OAuthError &&
  (error.code === OAuthErrorType.UserCancelled || error.code === OAuthErrorType.UserDismissed);

/** Whether a Google login continues in the browser, because the phone has no account sheet. */
export const shouldAttemptAndroidGoogleBrowserFallback = (error: unknown, authConnection: AuthConnection): boolean =>
  authConnection === AuthConnection.Google &&
  error instanceof OAuthError &&
  error.code === OAuthErrorType.NoAccountSheet;

export const AUTH_SERVER_MARKETING_OPT_IN_PATH = '/marketing-opt-in';
