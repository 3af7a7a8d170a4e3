/*
 * Lets the user start one provider login at a time and turns its outcome into the next screen or
 * an error sheet. The hook checks that the engine is ready and the provider may be used, then
 * awaits the service; a result goes to goOn and an error to handleFailure. Refs shared with
 * useAbandonedLogin say whether an attempt is running and of which kind, and a counter tells the
 * attempts apart when an abandoned one ends late. Each way out also notes an outcome for the
 * login's lifecycle, except when the attempt stops before the login begins.
 */
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { setAccountType } from '~/actions/onboarding';
import { getSocialAccountType, ONBOARDING, PREVIOUS_SCREEN } from '~/constants/onboarding';
import { KestlyticsEvents } from '~/core/Analytics';
import { mayLogInWithGoogle } from '~/core/IosGoogleLogin';
import {
  AuthConnection,
  finalizeOAuthLifecycle,
  getOAuthBackgroundAnalyticsProperties,
  hasUserGoneBack,
  OAUTH_RESUME_OUTCOME,
  OAuthError,
  type OAuthLoginResult,
  oauthService,
} from '~/core/OAuthService';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { appInfo } from '~/platform/app-info';
import { getWalletSetupAttributionPropsFromStore, selectMarketingConsent } from '~/selectors/attribution';
import { analytics } from '~/util/analytics';
import { captureException } from '~/util/errorReports';
import { AppLogger } from '~/util/logger';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';
import { annotateTrace, TraceName } from '~/util/trace';
import { askForAnalyticsAnew, isEngineReady } from '../landing/startSetup';
import { startOnboardingCtaNavigation } from '../tracking/ctaNavigation';
import { getJourney, startJourneyStep } from '../tracking/journey';
import { trackOnboardingStep } from '../tracking/trackOnboarding';
import { PROVIDERS } from './providers';
import { useAbandonedLogin } from './useAbandonedLogin';

/** Logs in with a provider, then opens the screen that fits the account. */
export function useSocialLogin() {
  const navigation = useNavigation<NavigationReference>();
  // The state drives what the caller draws, while isRunning below changes at once and is what
  // guards against a second tap before the next render.
  const [waitingFor, setWaitingFor] = useState<AuthConnection>();
  const isRunning = useRef(false);
  const isRehydration = useRef(false);

  // Grows by one with each attempt and is never set back, so a number held by an older attempt
  // cannot match again.
  const newestAttempt = useRef(0);

  /** An abandoned attempt may end while a newer one is running, which must continue. */
  const endAttempt = (attempt = newestAttempt.current) => {
    // If attempt 1 was abandoned and attempt 2 is running, the end of attempt 1 compares 1 with 2
    // and leaves the flags alone.
    if (attempt !== newestAttempt.current) return;
    isRunning.current = false;
    setWaitingFor(undefined);
  };
  useAbandonedLogin({
    isRunning,
    isRehydration,
    onAbandoned() {
      // Called without a number, it ends whichever attempt is newest. The counter stays as it is,
      // so until another attempt starts, a late end of this one still counts as current.
      endAttempt();
      // The result may still arrive and is then used; until then the user may log in again.
      oauthService.updateLocalState({ loginInProgress: false });
      tellUnfinished(navigation);
    },
  });

  async function continueWith(connection: AuthConnection, createWallet: boolean): Promise<void> {
    // A second press during a login is ignored. The flag must be set before the first await, or
    // two quick presses would both get through.
    if (isRunning.current) return;
    isRunning.current = true;
    const attempt = ++newestAttempt.current;
    isRehydration.current = !createWallet;
    setWaitingFor(connection);
    // Set by the service's callback during the login and read only if it fails, as a tag on the
    // error report.
    let isFallback = false;
    try {
      const isGoogle = connection === AuthConnection.Google;
      // Providers other than Google pass without a check. It is a function so that the Google
      // check starts only once the engine is ready.
      const mayLogIn = async () => !isGoogle || mayLogInWithGoogle({ isRehydration: !createWallet });
      // Stopping here shows no message from this hook and finalizes nothing, as the service has
      // not been asked to log in yet.
      if (!(await isEngineReady()) || !(await mayLogIn())) {
        endAttempt(attempt);
        return;
      }
      await askForAnalyticsAnew();
      const onFallback = () => {
        isFallback = true;
      };
      const result = await oauthService.logIn(connection, !createWallet, { parentContext: getJourney(), onFallback });
      // The flags are cleared before navigating, so the login choice is usable again if the user
      // comes back to it. The result is used even when the attempt was abandoned earlier.
      endAttempt(attempt);
      goOn(navigation, { result, connection, createWallet });
    } catch (error) {
      const isCurrent = attempt === newestAttempt.current;
      endAttempt(attempt);
      // An older attempt that fails while a newer one exists stays silent, so no error sheet
      // covers the newer login.
      if (isCurrent) handleFailure(navigation, error, { connection, isFallback });
    }
  }

  return { waitingFor, continueWith };
}

type FinishedLogin = { result: OAuthLoginResult; connection: AuthConnection; createWallet: boolean };

/**
 * The account type is stored and put on the journey's trace before the completion event and the
 * navigation, and the success properties are gathered before the lifecycle is finalized.
 */
function goOn(navigation: NavigationReference, { result, connection, createWallet }: FinishedLogin): void {
  const { existingUser, accountName } = result;
  const { store } = ReduxService;
  const accountType = getSocialAccountType(connection, existingUser);
  store.dispatch(setAccountType({ accountType, onboardingVersion: appInfo.version }));
  annotateTrace(getJourney(), { account_type: accountType });
  trackOnboardingStep(KestlyticsEvents.SOCIAL_LOGIN_COMPLETED, {
    account_type: accountType,
    ...getWalletSetupAttributionPropsFromStore(selectMarketingConsent(store.getState())),
    ...getOAuthBackgroundAnalyticsProperties(OAUTH_RESUME_OUTCOME.SUCCESS),
  });
  finalize(OAUTH_RESUME_OUTCOME.SUCCESS);
  startOnboardingCtaNavigation(PROVIDERS[connection].ctaId);

  const came = { [PREVIOUS_SCREEN]: ONBOARDING, oauthLoginSuccess: true, provider: connection };
  // The two differ when the wish fits the account. Creating with no existing user (true, false)
  // opens ChoosePassword, and logging in with one (false, true) opens the rehydration screen. If
  // they are equal, (true, true) leads to AccountAlreadyExists and (false, false) to
  // AccountNotFound, where the user has to decide again.
  if (createWallet !== existingUser) {
    startJourneyStep(
      createWallet ? TraceName.OnboardingNewSocialCreateWallet : TraceName.OnboardingExistingSocialLogin,
    );
    navigation.navigate(createWallet ? 'ChoosePassword' : RouteNames.ONBOARDING.ONBOARDING_OAUTH_REHYDRATE, came);
  } else {
    const params = { oauthLoginSuccess: true, provider: connection, accountName };
    navigation.navigate(createWallet ? 'AccountAlreadyExists' : 'AccountNotFound', params);
  }
}

/**
 * Going back is a choice and not a fault: it is noted as dismissed, gets the milder sheet and is
 * neither logged as an error nor reported.
 */
function handleFailure(
  navigation: NavigationReference,
  error: unknown,
  { connection, isFallback }: { connection: AuthConnection; isFallback: boolean },
): void {
  if (hasUserGoneBack(error)) {
    finalize(OAUTH_RESUME_OUTCOME.DISMISSED);
    tellUnfinished(navigation);
    return;
  }
  finalize(OAUTH_RESUME_OUTCOME.FAILED);
  AppLogger.error(error, 'OAuth login failed');
  // The error is written to the log in any case, but the report is sent only while analytics are
  // enabled.
  if (analytics.isEnabled()) {
    // Errors of other classes share the code 'unknown'. As the code is part of the fingerprint,
    // they form one group per provider.
    const code = error instanceof OAuthError ? error.code : 'unknown';
    captureException(error, {
      tags: {
        view: 'Onboarding',
        context: 'OAuth login failed - user consented to analytics',
        oauth_platform: 'android',
        oauth_provider: connection,
        oauth_error_code: code,
        oauth_is_fallback: String(isFallback),
      },
      fingerprint: ['oauth-login-error', 'android', connection, code],
    });
  }
  navigateToSuccessErrorSheet(navigation, {
    type: 'error',
    title: strings('onboarding.login_failed'),
    description: strings('onboarding.login_failed_description'),
    primaryButtonLabel: strings('onboarding.login_failed_confirm'),
  });
}

/**
 * Serves both a login the user left and one that was abandoned by the countdown, so its icon is
 * neutral although the sheet's type is 'error'.
 */
function tellUnfinished(navigation: NavigationReference): void {
  navigateToSuccessErrorSheet(navigation, {
    type: 'error',
    icon: 'Info',
    iconColor: 'icon-alternative',
    title: strings('onboarding.login_not_finished'),
    description: strings('onboarding.login_not_finished_description'),
    primaryButtonLabel: strings('onboarding.login_failed_confirm'),
  });
}

/**
 * Callers go on without waiting; a failure to note the outcome is only logged and never blocks the
 * next screen or sheet.
 */
function finalize(outcome: Parameters<typeof finalizeOAuthLifecycle>[0]): void {
  finalizeOAuthLifecycle(outcome).catch((error) => AppLogger.log('The end of a login was not noted', error));
}
