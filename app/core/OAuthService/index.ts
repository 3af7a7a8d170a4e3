import { OAuthService } from './OAuthService';

export {
  AuthConnection,
  hasUserGoneBack,
  isSocialLoginAuthSessionDismissed,
  OAuthError,
  OAuthErrorType,
} from './constants';
export { createLoginHandler, type LoginHandler } from './createLoginHandler';
export {
  detectOAuthProcessRestart,
  finalizeOAuthLifecycle,
  getOAuthBackgroundAnalyticsProperties,
  getOAuthLifecycleAuthConnection,
  OAUTH_RESUME_OUTCOME,
  recordOAuthBackgrounded,
  recordOAuthResumed,
} from './lifecycle';
export { type OAuthLoginResult, OAuthLoginResultType } from './OAuthService';

/** The app's only OAuth service. */
export const oauthService = new OAuthService();
