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

export type OAuthLoginResult = {
  type: typeof OAuthLoginResultType.SUCCESS;
  /** The account has a wallet in the backup. */
  existingUser: boolean;
  accountName: string;
};

type LocalState = {
  userId?: string;
  accountName?: string;
  /** The login is to bring a wallet back, not to make one. */
  userClickedRehydration: boolean;
  loginInProgress: boolean;
};

const INITIAL: LocalState = { userClickedRehydration: false, loginInProgress: false };

/** Logs people in at a provider, and opens the session of their backup with that. */
export class OAuthService {
  localState = INITIAL;
  /** Which login is under way: one that was given up must not end the next. */
  #login = 0;

  /** With Google by the phone's own sheet of accounts; in the browser at the others, and where there is no such sheet. */
  async logIn(
    connection: AuthConnection,
    userClickedRehydration: boolean,
    { parentContext, onFallback }: { parentContext?: TraceSpan; onFallback?: () => void } = {},
  ): Promise<OAuthLoginResult> {
    const logInWith = (handler: LoginHandler) => this.handleOAuthLogin(handler, userClickedRehydration, parentContext);
    const first = connection === AuthConnection.Google ? createGoogleSheetHandler() : createLoginHandler(connection);
    const attempt = logInWith(first);
    const login = this.#login;
    try {
      return await attempt;
    } catch (error) {
      // No page may open for a login that was given up.
      if (login !== this.#login || !shouldAttemptAndroidGoogleBrowserFallback(error, connection)) throw error;
    }
    onFallback?.();
    return logInWith(createLoginHandler(connection));
  }

  /** One at a time. Fails when the user goes back, too: `hasUserGoneBack` tells. */
  async handleOAuthLogin(
    handler: LoginHandler,
    userClickedRehydration: boolean,
    parentContext?: TraceSpan,
  ): Promise<OAuthLoginResult> {
    if (this.localState.loginInProgress) {
      throw new OAuthError('Login already in progress', OAuthErrorType.LoginInProgress);
    }
    this.localState = { userClickedRehydration, loginInProgress: true };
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
      // Whoever has given up waiting may have begun another way by now.
      if (login !== this.#login) throw new OAuthError('The login was given up', OAuthErrorType.UserCancelled);
      this.updateLocalState({ userId: exchanged.userId, accountName: exchanged.accountName });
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
      const { userId, accountName = '' } = this.localState;
      if (!userId) throw new Error('No user id found');
      const connection = getAuthConnectionIdFromClientId(clientId, authConnection);
      if (!connection) throw refuse(`No auth connection config found for ${authConnection}`);
      if (!tokens.refresh_token) throw refuse('No refresh token found');
      if (!tokens.revoke_token) throw refuse('No revoke token found');
      await whenEngineReady();
      const { vault, userId: owner } = EngineHolder.context.SeedlessOnboardingController.state;
      // The session of this phone's wallet is its owner's alone.
      if (vault && owner !== userId) throw refuse('The wallet belongs to another login');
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

  resetOauthState(): void {
    this.#login += 1;
    this.localState = INITIAL;
  }

  async #logInAtProvider(handler: LoginHandler, parentContext: TraceSpan | undefined): Promise<ProviderLogin> {
    const startedAt = Date.now();
    const name = TraceName.OnboardingOAuthProviderLogin;
    trace({ name, op: TraceOperation.OnboardingSecurityOp, parentContext });
    let success = false;
    try {
      const login = await handler.login();
      if (!login) throw new OAuthError('Login handler return empty result', OAuthErrorType.LoginError);
      success = true;
      return login;
    } catch (error) {
      this.#trackFailure(error, handler.authConnection, Date.now() - startedAt);
      throw error;
    } finally {
      endTrace({ name, data: { success } });
      // The next login may be somebody else's.
      if (handler.authConnection === AuthConnection.Google) {
        googleAccounts.forget().catch((error) => AppLogger.log('acmSignOut: failed to clear cached credential', error));
      }
    }
  }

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
    if (shouldAttemptAndroidGoogleBrowserFallback(error, authConnection)) return;
    eventTracker.track(KestlyticsEvents.SOCIAL_LOGIN_FAILED, {
      auth_connection: authConnection,
      is_rehydration: String(userClickedRehydration),
      error_category: 'provider_login',
      error_code: error instanceof OAuthError ? error.code : 'unknown',
    });
  }
}

/** The names under which the key network knows the users of a provider. */
export function getAuthConnectionIdFromClientId(clientId: string, authConnection: AuthConnection) {
  const provider = socialProviders[authConnection];
  if (!provider || provider.clientId !== clientId) return undefined;
  const { authConnectionId, groupedAuthConnectionId } = provider;
  return { authConnectionId, groupedAuthConnectionId };
}

const refuse = (message: string) =>
  new SeedlessOnboardingControllerError(SeedlessOnboardingControllerErrorType.AuthenticationError, message);
