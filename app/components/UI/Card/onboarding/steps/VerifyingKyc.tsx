import { Spinner } from '@nembra/design-system';
import { useEffect, useEffectEvent } from 'react';
import { SECOND } from '~/constants/time';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { useRegistration } from '../hooks/useRegistration';
import { getErrorMessage } from '../rules/issuerErrors';
import { OnboardingStep } from './OnboardingStep';

const { CARD } = RouteNames;
const LOOK_MS = 3 * SECOND;

/**
 * Waits for the issuer's decision about the applicant's identity. That can take a day, and continues after a restart.
 */
export function VerifyingKyc() {
  const navigation = useOnboardingNavigation();
  const { data, isError, error } = useRegistration({ refetchInterval: LOOK_MS });
  const state = data?.verificationState;
  const goOn = useEffectEvent(() => {
    if (state === 'VERIFIED') navigation.startAt(CARD.ONBOARDING.PERSONAL_DETAILS);
    if (state === 'REJECTED') navigation.startAt(CARD.ONBOARDING.KYC_FAILED);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: it waits for the issuer's decision
  useEffect(() => goOn(), [state]);

  return (
    <OnboardingStep
      step={3}
      onBack={navigation.goBack}
      title={strings('card.card_onboarding.verifying.title')}
      description={strings('card.card_onboarding.verifying.description')}
      error={isError ? getErrorMessage(error) : undefined}
      action={
        // The documents may never have arrived.
        state === 'UNVERIFIED'
          ? {
              label: strings('card.card_onboarding.verifying.again'),
              onPress: () => navigation.startAt(CARD.ONBOARDING.VERIFY_IDENTITY),
            }
          : undefined
      }
    >
      <Spinner />
    </OnboardingStep>
  );
}
