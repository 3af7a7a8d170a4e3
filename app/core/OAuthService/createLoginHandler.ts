import { base64urlnopad } from '@scure/base';
import { SOCIAL_LOGIN_RETURN_URL } from '~/constants/deeplinks';
import { socialProviders } from '~/platform/build-settings';
import { crypto } from '~/platform/crypto';
import { googleAccounts } from '~/platform/google-accounts';
import { phoneBrowser } from '~/platform/phone-browser';
import { AuthConnection, OAuthError, OAuthErrorType } from './constants';

/** What the login server needs to verify the login with the provider: a code, or the provider's own token. */
export type ProviderLogin = { nonce: string } & (
  | { code: string; codeVerifier: string; redirectUri: string }
  | { idToken: string }
);

export type LoginHandler = {
  authConnection: AuthConnection;
  options: { clientId: string };
  /** Throws an `OAuthError` when the user goes back. */
  login(): Promise<ProviderLogin | undefined>;
};

/** Logs the user in on the provider's page, in the phone's browser, so that the wallet never sees the password. */
export function createLoginHandler(authConnection: AuthConnection): LoginHandler {
  const { loginUrl, clientId } = socialProviders[authConnection];
  return { authConnection, options: { clientId }, login: () => logIn(loginUrl, clientId) };
}

async function logIn(loginUrl: string, clientId: string): Promise<ProviderLogin> {
  const [codeVerifier, state, nonce] = [drawText(), drawText(), drawText()];
  const url = new URL(loginUrl);
  const request = {
    client_id: clientId,
    redirect_uri: SOCIAL_LOGIN_RETURN_URL,
    response_type: 'code',
    scope: 'openid email',
    state,
    nonce,
    // Another app may catch the redirect, but without the verifier the code is useless to it.
    code_challenge: base64urlnopad.encode(await crypto.sha256(new TextEncoder().encode(codeVerifier))),
    code_challenge_method: 'S256',
  };
  for (const [name, value] of Object.entries(request)) url.searchParams.set(name, value);

  const result = await phoneBrowser.openUntilReturn(url.href, SOCIAL_LOGIN_RETURN_URL);
  if (result.type === 'closed') throw new OAuthError('The login page was closed', OAuthErrorType.UserDismissed);
  const answer = new URL(result.url).searchParams;
  // Any app can send such a link with the code of its own account. The wallet would then be backed up in a stranger's
  // account.
  if (answer.get('state') !== state)
    throw new OAuthError('The login was answered by others', OAuthErrorType.LoginError);
  if (answer.get('error') === 'access_denied') {
    throw new OAuthError('The login was cancelled', OAuthErrorType.UserCancelled);
  }
  const code = answer.get('code');
  if (!code) throw new OAuthError('The provider has refused the login', OAuthErrorType.LoginError);
  return { code, codeVerifier, redirectUri: SOCIAL_LOGIN_RETURN_URL, nonce };
}

/** Lets the user choose one of the accounts that the phone is signed in to. */
export function createGoogleSheetHandler(): LoginHandler {
  const { clientId } = socialProviders.google;
  const login = async () => {
    const nonce = drawText();
    const idToken = await googleAccounts.choose({ clientId, nonce }).catch((error) => {
      throw new OAuthError(error, OAuthErrorType.NoAccountSheet);
    });
    if (idToken === undefined) throw new OAuthError('The login was cancelled', OAuthErrorType.UserCancelled);
    return { idToken, nonce };
  };
  return { authConnection: AuthConnection.Google, options: { clientId }, login };
}

const drawText = () => base64urlnopad.encode(crypto.randomBytes(32));
