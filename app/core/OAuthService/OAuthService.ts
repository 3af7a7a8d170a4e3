/*
 * Takes a user from the choice of a provider to an open session of the backup. A handler gets the
 * provider's answer, the login server exchanges it for tokens, and the controller authenticates
 * with these. `localState` carries the user id and account name from the exchange to the
 * authentication, and `#login` tells the current login from an abandoned one. The marketing
 * methods take their access token from the controller, so they need a session that is already
 * open.
 */
import type { TraceSpan } from '@nembra/controller-host';
import { getSocialAccountType } from '~/constants/onboarding';
import { KestlyticsEvents } from '~/core/Analytics';
import {
  messageOf,
  SeedlessOnboardingControllerError,
  SeedlessOnboardingControllerErrorType,
} from '~/core/Authentication';
import { EngineHolder } from '~/core/Engine/holder';
import { socialProviders } from '~/platform/build-settings';
import { googleAccounts } from '~/platform/google-accounts';
import { eventTracker, whenEngineReady } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { endTrace, TraceName, TraceOperation, trace } from '~/util/trace';
import { type CodeFlowTokens, exchangeLogin, fetchMarketingOptIn, sendMarketingOptIn } from './authServer';
import {
  AuthConnection,
  hasUserGoneBack,
  isSocialLoginAuthSessionDismissed,
  OAuthError,
  OAuthErrorType,
  shouldAttemptAndroidGoogleBrowserFallback,
} from './constants';
import {
  createGoogleSheetHandler,
  createLoginHandler,
  type LoginHandler,
  type ProviderLogin,
} from './createLoginHandler';
import { beginOAuthLifecycle, getOAuthBackgroundAnalyticsProperties, OAUTH_RESUME_OUTCOME } from './lifecycle';

export const OAuthLoginResultType = { SUCCESS: 'success', ERROR: 'error' } as const;

/**
 * Failures reach the caller as exceptions, so success is the only type of result.
 */
export type OAuthLoginResult = {
  type: typeof OAuthLoginResultType.SUCCESS;
  /** Whether the login already has a wallet in the backup. */
  existingUser: boolean;
  accountName: string;
};

/**
 * The user id and account name are missing until the login server has answered.
 */
type LocalState = {
  userId?: string;
  accountName?: string;
  /** Whether the login is meant to restore a wallet, not to create one. */
  userClickedRehydration: boolean;
  loginInProgress: boolean;
};

/**
 * The starting value and each reset share this object, so it must not be changed in place.
 * `updateLocalState` makes a copy instead.
 */
const INITIAL: LocalState = { userClickedRehydration: false, loginInProgress: false };

/** Logs users in at a provider, and opens the session of their backup with that login. */
export class OAuthService {
  localState = INITIAL;
  /** Identifies the current login, so that an abandoned one cannot end the next. */
  #login = 0;

  /**
   * For Google, uses the phone's own account sheet. Other providers, and phones without such a sheet, use the browser.
   */
  async logIn(
    connection: AuthConnection,
    userClickedRehydration: boolean,
    { parentContext, onFallback }: { parentContext?: TraceSpan; onFallback?: () => void } = {},
  ): Promise<OAuthLoginResult> {
    const logInWith = (handler: LoginHandler) => this.handleOAuthLogin(handler, userClickedRehydration, parentContext);
    const first = connection === AuthConnection.Google ? createGoogleSheetHandler() : createLoginHandler(connection);
    const attempt = logInWith(first);
    // An async method runs at once up to its first `await`, so `#login` already holds this
    // attempt's number. Read after awaiting the attempt, it could be the number of a later login.
    const login = this.#login;
    try {
      return await attempt;
    } catch (error) {
      // No page may open for a login that the user has given up.
      if (login !== this.#login || !shouldAttemptAndroidGoogleBrowserFallback(error, connection)) throw error;
    }
    onFallback?.();
    // The failed attempt has cleared `loginInProgress` in its `finally`, so this one is let in. It
    // counts as a new login, with its own number and lifecycle record.
    return logInWith(createLoginHandler(connection));
  }

  /** Only one login runs at a time. It also throws when the user goes back; `hasUserGoneBack` recognises that. */
  async handleOAuthLogin(
    handler: LoginHandler,
    userClickedRehydration: boolean,
    parentContext?: TraceSpan,
  ): Promise<OAuthLoginResult> {
    // No `await` stands between this check and setting the flag, so two calls cannot both get
    // through.
    if (this.localState.loginInProgress) {
      throw new OAuthError('Login already in progress', OAuthErrorType.LoginInProgress);
    }
    // Replacing the whole state also drops the user id and name of an earlier login, which must
    // not be authenticated with the new tokens.
    this.localState = { userClickedRehydration, loginInProgress: true };
    // A reset raises the number too. If this login gets 5, a reset makes it 6 and the next login
    // 7, so the first one finds that 5 is no longer current.
    this.#login += 1;
    const login = this.#login;
    beginOAuthLifecycle(handler.authConnection);
    try {
      const providerLogin = await this.#logInAtProvider(handler, parentContext);
      const exchanged = await trace(
        {
          name: TraceName.OnboardingOAuthBYOAServerGetAuthTokens,
          op: TraceOperation.OnboardingSecurityOp,
          parentContext,
        },
        () => exchangeLogin(handler, providerLogin),
      );
      // The user may have given up this login and started another one.
      if (login !== this.#login) throw new OAuthError('The login was given up', OAuthErrorType.UserCancelled);
      // Stored only after the check above, so an abandoned login cannot replace the user of the
      // next one. `handleSeedlessAuthenticate` reads both values from here.
      this.updateLocalState({ userId: exchanged.userId, accountName: exchanged.accountName });
      // Without `await`, the `finally` below would clear `loginInProgress` while the controller is
      // still authenticating.
      return await trace(
        { name: TraceName.OnboardingOAuthSeedlessAuthenticate, op: TraceOperation.OnboardingSecurityOp, parentContext },
        () => this.handleSeedlessAuthenticate(exchanged.tokens, handler.authConnection, handler.options.clientId),
      );
    } finally {
      if (login === this.#login) this.updateLocalState({ loginInProgress: false });
    }
  }

  /** Opens the session of the backup. */
  async handleSeedlessAuthenticate(
    tokens: CodeFlowTokens,
    authConnection: AuthConnection,
    clientId: string,
  ): Promise<OAuthLoginResult> {
    try {
      // Both are read before the first `await`, so a reset during this call does not change whom
      // it authenticates.
      const { userId, accountName = '' } = this.localState;
      if (!userId) throw new Error('No user id found');
      const connection = getAuthConnectionIdFromClientId(clientId, authConnection);
      if (!connection) throw refuse(`No auth connection config found for ${authConnection}`);
      // `LoginSchema` lets the server leave out these two tokens, but a session is not opened
      // without them.
      if (!tokens.refresh_token) throw refuse('No refresh token found');
      if (!tokens.revoke_token) throw refuse('No revoke token found');
      await whenEngineReady();
      const { vault, userId: owner } = EngineHolder.context.SeedlessOnboardingController.state;
      // A wallet on this phone may only be opened with its own owner's login.
      if (vault && owner !== userId) throw refuse('The wallet belongs to another login');
      // The key nodes get one token each if the server sent such a list; otherwise the single
      // `id_token` is passed as a list of one.
      const { isNewUser } = await EngineHolder.context.SeedlessOnboardingController.authenticate({
        ...connection,
        idTokens: tokens.node_id_tokens ?? [tokens.id_token],
        authConnection,
        userId,
        socialLoginEmail: accountName,
        refreshToken: tokens.refresh_token,
        revokeToken: tokens.revoke_token,
        accessToken: tokens.access_token,
        metadataAccessToken: tokens.metadata_access_token,
      });
      return { type: OAuthLoginResultType.SUCCESS, existingUser: !isNewUser, accountName };
    } catch (error) {
      // Refusals from the checks above are logged here as well, then passed on unchanged.
      AppLogger.error(error, 'handleCodeFlow');
      throw error;
    }
  }

  async getMarketingOptInStatus(): Promise<{ is_opt_in: boolean }> {
    return fetchMarketingOptIn(await this.getValidAccessToken());
  }

  async updateMarketingOptInStatus(isOptedIn: boolean): Promise<void> {
    await sendMarketingOptIn(await this.getValidAccessToken(), isOptedIn);
  }

  /**
   * An expired token is refreshed before it is read, so the new one is returned. A missing token
   * throws here, because `request` would otherwise send the call without an `Authorization`
   * header.
   */
  async getValidAccessToken(): Promise<string> {
    const { SeedlessOnboardingController } = EngineHolder.context;
    if (SeedlessOnboardingController.checkAccessTokenExpired()) await SeedlessOnboardingController.refreshAuthTokens();
    const token = await SeedlessOnboardingController.getAccessToken();
    if (!token) throw new Error('The social login has no open session');
    return token;
  }

  updateLocalState(changes: Partial<LocalState>): void {
    this.localState = { ...this.localState, ...changes };
  }

  /**
   * This does not close an open page. The running login finds out by its number, either before
   * falling back to the browser or after the exchange, and then throws.
   */
  resetOauthState(): void {
    this.#login += 1;
    this.localState = INITIAL;
  }

  async #logInAtProvider(handler: LoginHandler, parentContext: TraceSpan | undefined): Promise<ProviderLogin> {
    const startedAt = Date.now();
    const name = TraceName.OnboardingOAuthProviderLogin;
    // Without a callback the trace stays open until `endTrace` is called with the same name, which
    // the `finally` does for success and failure alike.
    trace({ name, op: TraceOperation.OnboardingSecurityOp, parentContext });
    let success = false;
    try {
      const login = await handler.login();
      // `LoginHandler` allows an empty result, which becomes an error here so that the exchange
      // always has something to send.
      if (!login) throw new OAuthError('Login handler return empty result', OAuthErrorType.LoginError);
      success = true;
      return login;
    } catch (error) {
      this.#trackFailure(error, handler.authConnection, Date.now() - startedAt);
      throw error;
    } finally {
      endTrace({ name, data: { success } });
      // The account choice is forgotten, because the next login may be another person's.
      if (handler.authConnection === AuthConnection.Google) {
        // Not awaited, so a failure to forget is logged and neither delays nor fails the login. It
        // also runs after a Google login in the browser.
        googleAccounts.forget().catch((error) => AppLogger.log('acmSignOut: failed to clear cached credential', error));
      }
    }
  }

  /**
   * Going back leaves no error trace, but is still counted: a closed page has its own event, while
   * a refusal is sent as `SOCIAL_LOGIN_FAILED` with the code `user_cancelled`.
   */
  #trackFailure(error: unknown, authConnection: AuthConnection, elapsedMs: number): void {
    const { userClickedRehydration } = this.localState;
    if (!hasUserGoneBack(error)) {
      const name = TraceName.OnboardingOAuthProviderLoginError;
      trace({ name, op: TraceOperation.OnboardingError, tags: { errorMessage: messageOf(error) || 'Unknown error' } });
      endTrace({ name });
    }
    if (isSocialLoginAuthSessionDismissed(error)) {
      eventTracker.track(KestlyticsEvents.SOCIAL_LOGIN_AUTH_BROWSER_DISMISSED, {
        auth_connection: authConnection,
        account_type: getSocialAccountType(authConnection, userClickedRehydration),
        surface: userClickedRehydration ? 'rehydration' : 'onboarding',
        elapsed_ms: elapsedMs,
        ...getOAuthBackgroundAnalyticsProperties(OAUTH_RESUME_OUTCOME.DISMISSED),
      });
      return;
    }
    // The login goes on in the browser, so it has not failed yet. A failure there is tracked by
    // that second attempt.
    if (shouldAttemptAndroidGoogleBrowserFallback(error, authConnection)) return;
    eventTracker.track(KestlyticsEvents.SOCIAL_LOGIN_FAILED, {
      auth_connection: authConnection,
      is_rehydration: String(userClickedRehydration),
      error_category: 'provider_login',
      error_code: error instanceof OAuthError ? error.code : 'unknown',
    });
  }
}

/** Returns the name under which the key network knows a provider's users. */
export function getAuthConnectionIdFromClientId(clientId: string, authConnection: AuthConnection) {
  // The ids are given only for the client id in the settings. Any other one yields `undefined`,
  // which the caller turns into a refusal.
  const provider = socialProviders[authConnection];
  if (!provider || provider.clientId !== clientId) return undefined;
  const { authConnectionId, groupedAuthConnectionId } = provider;
  return { authConnectionId, groupedAuthConnectionId };
}

/**
 * Only builds the error; the caller has to throw it.
 */
const refuse = (message: string) =>
  new SeedlessOnboardingControllerError(SeedlessOnboardingControllerErrorType.AuthenticationError, message);
