import { CardProviderIds, type NextImmersveAction } from '@nembra/card-controller';
import { Screen, Spinner, useTailwind } from '@nembra/design-system';
import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectCardActiveProviderId, selectIsCardAuthenticated } from '~/selectors/cardController';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { getErrorMessage } from '../rules/issuerErrors';
import { CheckPage } from '../steps/CheckPage';
import { ImmersveContact } from './ImmersveContact';
import { ImmersveExpectedSpend } from './ImmersveExpectedSpend';
import { ImmersveFundingApproval } from './ImmersveFundingApproval';
import { ImmersveSignIn } from './ImmersveSignIn';
import { ensureImmersveCard, KYC_REDIRECT_URL, useNextImmersveAction } from './useImmersveApplication';

/** The application with the issuer that says after each step what it needs next. */
export function ImmersveOnboarding() {
  const isActive = useSelector(selectCardActiveProviderId) === CardProviderIds.Immersve;
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  return isActive && isAuthenticated ? <NextStep /> : <ImmersveSignIn />;
}

function NextStep() {
  const navigation = useOnboardingNavigation();
  const { data: action, isError, error, refetch } = useNextImmersveAction();
  const goOn = async () => {
    const { error: failure } = await refetch();
    if (failure) throw failure;
  };
  if (!action && isError) {
    return (
      <Notice title={strings('card.card_onboarding.resume.failed')} description={getErrorMessage(error)}>
        <NoticeAction label={strings('card.card_onboarding.retry')} onPress={() => void refetch()} />
      </Notice>
    );
  }
  if (!action) return <Waiting onBack={navigation.goBack} />;
  return <Step action={action} goOn={goOn} />;
}

export type StepProps<Type extends NextImmersveAction['type']> = {
  action: Extract<NextImmersveAction, { type: Type }>;
  /** Requests the next step from the issuer. */
  goOn(): Promise<void>;
};

function Step({ action, goOn }: { action: NextImmersveAction; goOn(): Promise<void> }) {
  switch (action.type) {
    case 'contact':
      return <ImmersveContact action={action} goOn={goOn} />;
    case 'kyc':
      return <IdentityCheck url={action.url} goOn={goOn} />;
    case 'rejected':
      return <IdentityCheck url={action.retryUrl} isRejected goOn={goOn} />;
    case 'expected_spend':
      return <ImmersveExpectedSpend goOn={goOn} />;
    case 'funding':
      return <ImmersveFundingApproval action={action} goOn={goOn} />;
    case 'pending':
      return (
        <Notice
          title={strings('card.card_onboarding.verifying.title')}
          description={strings('card.card_onboarding.verifying.description')}
        />
      );
    case 'active':
      return <CardCreation />;
  }
}

type IdentityCheckProps = { url: string | undefined; isRejected?: boolean; goOn(): Promise<void> };

/** Shows the issuer's identity check, after a screen that explains it. */
function IdentityCheck({ url, isRejected, goOn }: IdentityCheckProps) {
  // Every answer of the issuer can name another address. The opened page must not start again when the applicant comes
  // back from the camera or another app.
  const [openUrl, setOpenUrl] = useState<string>();
  const [isLookingUp, setIsLookingUp] = useState(false);
  const leave = async () => {
    setOpenUrl(undefined);
    setIsLookingUp(true);
    // If this fails, the earlier data stay, and the page can be opened again.
    await goOn().catch(() => undefined);
    setIsLookingUp(false);
  };
  if (openUrl) {
    return (
      <CheckPage
        url={openUrl}
        redirectUrl={KYC_REDIRECT_URL}
        onLeave={() => void leave()}
        onError={() => void leave()}
      />
    );
  }
  const words = isRejected ? 'kyc_failed' : 'verify_identity';
  return (
    <Notice
      severity={isRejected ? 'danger' : undefined}
      title={strings(`card.card_onboarding.${words}.title`)}
      description={strings(`card.card_onboarding.${words}.description`)}
    >
      {isSafePage(url) ? (
        <NoticeAction
          label={strings(isRejected ? 'card.card_onboarding.kyc_failed.retry' : 'card.card_onboarding.continue_button')}
          isLoading={isLookingUp}
          onPress={() => setOpenUrl(url)}
        />
      ) : null}
    </Notice>
  );
}

/** The last step: the issuer creates the card. */
function CardCreation() {
  const { startAt, goBack } = useOnboardingNavigation();
  const [error, setError] = useState<string>();
  const create = useEffectEvent(async () => {
    setError(undefined);
    try {
      await ensureImmersveCard();
      startAt(RouteNames.CARD.ONBOARDING.COMPLETE);
    } catch (failure) {
      setError(getErrorMessage(failure));
    }
  });
  const [attempt, setAttempt] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new attempt creates the card again
  useEffect(() => {
    void create();
  }, [attempt]);
  if (!error) return <Waiting onBack={goBack} />;
  return (
    <Notice severity="danger" title={strings('card.card_onboarding.immersve.no_card')} description={error}>
      <NoticeAction label={strings('card.card_onboarding.retry')} onPress={() => setAttempt(attempt + 1)} />
    </Notice>
  );
}

function Notice(props: Omit<Parameters<typeof NoticeScreen>[0], 'onBack' | 'barTitle'>) {
  const { goBack } = useOnboardingNavigation();
  return <NoticeScreen {...props} barTitle={strings('card.card_onboarding.bar_title')} onBack={goBack} />;
}

function Waiting({ onBack }: { onBack(): void }) {
  const tw = useTailwind();
  return (
    <Screen onBack={onBack} isScrollable={false}>
      <View style={tw('flex-1 items-center justify-center')}>
        <Spinner />
      </View>
    </Screen>
  );
}

const isSafePage = (url: string | undefined): url is string => /^https?:\/\//i.test(url ?? '');
