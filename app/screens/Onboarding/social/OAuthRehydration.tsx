import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useDispatch } from 'react-redux';
import { setDataCollectionForMarketing } from '~/actions/security';
import { seedphraseBackedUp } from '~/actions/user';
import { getSocialAccountType, ONBOARDING_SUCCESS_FLOW, OnboardingScreenIds } from '~/constants/onboarding';
import { KestlyticsEvents } from '~/core/Analytics';
import { Authentication, AuthenticationType, containsErrorMessage } from '~/core/Authentication';
import { type AuthConnection, oauthService } from '~/core/OAuthService';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { describeSocialError, isSocialError, SocialPassword, useDeviceAuthentication } from '~/screens/Login';
import { analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { UserProfileProperty } from '~/util/metrics';
import { useParams } from '~/util/navigation/navUtils';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';
import { TraceName } from '~/util/trace';
import { finishSetup } from '../finishSetup';
import { setUpWallet } from '../setUpWallet';
import { endJourney, traceLoginError } from '../tracking/journey';
import { trackOnboardingStep } from '../tracking/trackOnboarding';
import { useNavigationPerformance } from '../tracking/useNavigationPerformance';
import { useSetupSteps } from '../useSetupSteps';
import { PROVIDERS } from './providers';
import { tellOfEndedLogin } from './tellOfEndedLogin';

/** Restores the wallet of a social login on a new phone, for which only its password is missing. */
export function OAuthRehydration() {
  const navigation = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  const { provider } = useParams<{ provider: AuthConnection }>();
  const accountType = getSocialAccountType(provider, true);
  const { goBack, isBusy, runOnce } = useSetupSteps();
  const [wish, setWish] = useState<boolean>();
  const { way } = useDeviceAuthentication();
  const usesDevice = wish ?? true;
  const [failures, setFailures] = useState<{ count: number; last?: unknown }>({ count: 0 });
  useNavigationPerformance({ destinationScreenId: OnboardingScreenIds.SOCIAL_REHYDRATE, destinationReady: true });

  const onRefused = (error: unknown) => {
    traceLoginError(error);
    if (tellOfEndedLogin(navigation, error)) return true;
    if (!isSocialError(error)) return false;
    const count = failures.count + 1;
    setFailures({ count, last: error });
    trackOnboardingStep(KestlyticsEvents.REHYDRATION_PASSWORD_FAILED, {
      account_type: accountType,
      failed_attempts: count,
      error_type: containsErrorMessage(error, 'password') ? 'incorrect_password' : 'unknown_error',
    });
    return true;
  };

  const restore = (password: string) =>
    runOnce(async () => {
      const currentAuthType = way && usesDevice ? way.type : AuthenticationType.PASSWORD;
      const makeWallet = () => Authentication.newWalletAndRehydrate(password, { currentAuthType, oauth2Login: true });
      if (!(await setUpWallet({ navigation, type: 'import', accountType, onRefused }, makeWallet))) return;
      dispatch(seedphraseBackedUp());
      void copyMarketingConsent(accountType);
      endJourney(TraceName.OnboardingExistingSocialLogin);
      finishSetup(navigation, ONBOARDING_SUCCESS_FLOW.IMPORT_FROM_SEED_PHRASE, accountType);
    });

  const explainForgottenPassword = () =>
    navigateToSuccessErrorSheet(navigation, {
      type: 'error',
      icon: 'Info',
      iconColor: 'icon-default',
      title: strings('login.forgot_password_desc'),
      description: strings('login.forgot_password_of_login'),
      primaryButtonLabel: strings('onboarding.use_different_method'),
      closeOnPrimaryButtonPress: true,
      onPrimaryButtonPress: navigation.goBack,
    });

  return (
    <SocialPassword
      title={strings('login.title')}
      description={strings('login.password_of_login', { provider: PROVIDERS[provider].name })}
      error={failures.last ? describeSocialError(failures.last) : undefined}
      isBusy={isBusy}
      onChange={() => setFailures(({ count }) => ({ count }))}
      onSubmit={restore}
      deviceAuthentication={{ way, isWanted: usesDevice, setWish }}
      other={{ label: strings('login.forgot_password'), onPress: explainForgottenPassword }}
      onBack={goBack}
    />
  );
}

/** Applies the consent to marketing messages that the user gave on their first phone. */
async function copyMarketingConsent(accountType: string): Promise<void> {
  try {
    const { is_opt_in: isOptedIn } = await oauthService.getMarketingOptInStatus();
    ReduxService.store.dispatch(setDataCollectionForMarketing(isOptedIn));
    const trait = { [UserProfileProperty.HAS_MARKETING_CONSENT]: isOptedIn };
    analytics.identify(trait);
    trackOnboardingStep(KestlyticsEvents.ANALYTICS_PREFERENCE_SELECTED, {
      ...trait,
      updated_after_onboarding: true,
      location: 'oauth_rehydration',
      account_type: accountType,
    });
  } catch (error) {
    AppLogger.error(error, 'OAuthRehydration: Marketing opt-in sync failed');
  }
}
