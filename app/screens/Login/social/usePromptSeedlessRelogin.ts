import { useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import {
  AuthConnection,
  finalizeOAuthLifecycle,
  hasUserGoneBack,
  OAUTH_RESUME_OUTCOME,
  oauthService,
} from '~/core/OAuthService';
import { strings } from '~/locales/i18n';
import { selectSeedlessOnboardingAuthConnection } from '~/selectors/seedlessOnboardingController';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';

/** Logs in again at the wallet's own provider after the session has ended. The login of another account is refused. */
export function usePromptSeedlessRelogin(onLoggedIn: () => void) {
  const stored = useSelector(selectSeedlessOnboardingAuthConnection);
  const connection = Object.values(AuthConnection).find((known) => known === stored);
  const [isLoggingIn, setIsLoggingIn] = useState(false);
  const isRunning = useRef(false);

  async function logInAgain(): Promise<void> {
    if (!connection || isRunning.current) return;
    isRunning.current = true;
    setIsLoggingIn(true);
    try {
      await oauthService.logIn(connection, true);
      onLoggedIn();
    } catch (error) {
      if (hasUserGoneBack(error)) return;
      AppLogger.error(error, 'The new login of a social wallet failed');
      // An alert and not a sheet: a locked wallet closes all sheets except those of the login.
      showAlert({ title: strings('login.relogin_failed'), message: strings('login.relogin_failed_description') });
    } finally {
      finalizeOAuthLifecycle(OAUTH_RESUME_OUTCOME.SUCCESS).catch(() => undefined);
      isRunning.current = false;
      setIsLoggingIn(false);
    }
  }

  return { connection, isLoggingIn, logInAgain };
}
