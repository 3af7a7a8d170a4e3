import { CardProviderIds } from '@nembra/card-controller';
import { isRecord } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { getCardSDK } from '~/core/Card';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectOnboardingCountry, selectOnboardingId } from '~/selectors/card';
import { CardActions } from '~/util/card';
import { AppLogger } from '~/util/logger';
import { trackCardButton } from '../../util/trackCardButton';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { APPLICATION_UNKNOWN, getErrorMessage, isIssuerSaying } from '../rules/issuerErrors';
import { CheckPage } from './CheckPage';
import { OnboardingStep } from './OnboardingStep';

const { ONBOARDING } = RouteNames.CARD;

/** Asks for documents and a photo, on the page of the verification service. */
export function VerifyIdentity() {
  const navigation = useOnboardingNavigation();
  const onboardingId = useSelector(selectOnboardingId);
  const country = useSelector(selectOnboardingCountry);
  const [isOpen, setIsOpen] = useState(false);
  const [isLookingUp, setIsLookingUp] = useState(false);
  const session = useQuery({
    queryKey: ['card', 'onboarding', 'verification', onboardingId],
    queryFn: () => getCardSDK().startUserVerification({ onboardingId: onboardingId ?? '' }),
    enabled: onboardingId !== null,
    // A used address is not opened again.
    staleTime: 0,
    gcTime: 0,
  });
  const { sessionUrl } = session.data ?? {};

  const report = (error: unknown, data: object) =>
    AppLogger.error(error, {
      tags: { feature: 'card', provider: CardProviderIds.Baanx },
      context: { name: 'VerifyIdentity', data: { method: 'veriffSdk', ...data, country } },
    });
  const open = () => {
    trackCardButton(CardProviderIds.Baanx, { action: CardActions.VERIFY_IDENTITY_BUTTON });
    if (session.isError) {
      if (isIssuerSaying(session.error, APPLICATION_UNKNOWN)) void navigation.startOver();
      else void session.refetch();
    } else if (sessionUrl) setIsOpen(true);
  };
  /** The user may have finished before closing the page. Only the issuer knows. */
  const leave = async () => {
    setIsOpen(false);
    setIsLookingUp(true);
    const registration = await getCardSDK()
      .getRegistrationStatus(onboardingId ?? '')
      .catch(() => undefined);
    setIsLookingUp(false);
    const isSeen = registration && registration.verificationState !== 'UNVERIFIED';
    if (isSeen) navigation.startAt(ONBOARDING.VERIFYING_VERIFF_KYC);
    else void session.refetch();
  };
  const hear = (message: unknown) => {
    const { status, errorCode } = isRecord(message) ? message : {};
    if (status === 'done') navigation.startAt(ONBOARDING.VERIFYING_VERIFF_KYC);
    else if (status === 'cancelled') void leave();
    else if (status === 'error') {
      report(new Error('Veriff verification failed'), { status, errorCode });
      void leave();
    }
  };

  if (isOpen && sessionUrl) {
    return (
      <CheckPage
        url={sessionUrl}
        onMessage={hear}
        onLeave={() => void leave()}
        onError={({ code }) => {
          report(new Error('The page of the identity check did not open'), { status: 'launch_failed', code });
          setIsOpen(false);
        }}
      />
    );
  }
  return (
    <OnboardingStep
      step={3}
      onBack={navigation.goBack}
      title={strings('card.card_onboarding.verify_identity.title')}
      description={strings('card.card_onboarding.verify_identity.description')}
      error={session.isError ? getErrorMessage(session.error) : undefined}
      action={{ onPress: open, isLoading: session.isFetching || isLookingUp }}
    />
  );
}
