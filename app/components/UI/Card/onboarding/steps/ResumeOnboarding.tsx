import { CardProviderIds } from '@nembra/card-controller';
import { Screen, Spinner, useTailwind } from '@nembra/design-system';
import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { forgetOnboardingProgress, getCardSDK, keepOnboardingProgress, readOnboardingProgress } from '~/core/Card';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectCardActiveProviderId, selectIsCardAuthenticated } from '~/selectors/cardController';
import { useParams } from '~/util/navigation/navUtils';
import { storeOnboardingUser } from '../hooks/storeOnboardingUser';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { APPLICATION_UNKNOWN, getErrorMessage, isIssuerSaying } from '../rules/issuerErrors';
import { findOnboardingStep } from '../rules/phases';

const { ONBOARDING } = RouteNames.CARD;

/** Finds the step at which an application continues. */
export function ResumeOnboarding() {
  const tw = useTailwind();
  const navigation = useOnboardingNavigation();
  const { cardUserPhase } = useParams<{ cardUserPhase?: string }>();
  const isImmersve = useSelector(selectCardActiveProviderId) === CardProviderIds.Immersve;
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const [error, setError] = useState<string>();

  const resume = useEffectEvent(async () => {
    setError(undefined);
    if (isImmersve && isAuthenticated) return navigation.startAt(ONBOARDING.IMMERSVE);
    try {
      const { onboardingId, contactVerificationId, country } = await readOnboardingProgress();
      if (!onboardingId) return navigation.startAt(ONBOARDING.SIGN_UP);
      const registration = await getCardSDK().getRegistrationStatus(onboardingId);
      storeOnboardingUser(onboardingId, registration);
      await keepOnboardingProgress({ country: registration.countryOfResidence?.toUpperCase() ?? country });
      const phase = registration.phase ?? cardUserPhase;
      if (phase) {
        return navigation.startAt(findOnboardingStep({ ...registration, phase, contactVerificationId }));
      }
      // All questions are answered, and the account is open.
      await forgetOnboardingProgress();
      navigation.startAt(ONBOARDING.COMPLETE);
    } catch (failure) {
      if (isIssuerSaying(failure, APPLICATION_UNKNOWN)) await navigation.startOver();
      else setError(getErrorMessage(failure));
    }
  });
  useEffect(() => {
    void resume();
  }, []);

  if (error) {
    return (
      <NoticeScreen
        severity="danger"
        title={strings('card.card_onboarding.resume.failed')}
        description={error}
        onBack={navigation.goBack}
      >
        <NoticeAction
          label={strings('card.card_onboarding.retry')}
          onPress={() => navigation.startAt(ONBOARDING.RESUME, { cardUserPhase })}
        />
      </NoticeScreen>
    );
  }
  return (
    <Screen onBack={navigation.goBack} isScrollable={false}>
      <View style={tw('flex-1 items-center justify-center')}>
        <Spinner />
      </View>
    </Screen>
  );
}
