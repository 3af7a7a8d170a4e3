import { CardProviderIds, CardStatus } from '@nembra/card-controller';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectCardActiveProviderId, selectIsCardAuthenticated } from '~/selectors/cardController';
import { AppLogger } from '~/util/logger';
import { useCardHomeData } from '../../hooks/useCardHomeData';
import { useApplicant } from '../hooks/Applicant';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';

const { CARD } = RouteNames;

/** Shown when the account is open. The user still has to choose a token for the card. */
export function OnboardingComplete() {
  const navigation = useOnboardingNavigation();
  const { getCredentials, setCredentials } = useApplicant();
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const isImmersve = useSelector(selectCardActiveProviderId) === CardProviderIds.Immersve;
  const [isSigningIn, setIsSigningIn] = useState(false);
  const { data } = useCardHomeData();
  const isMaking = isImmersve && data?.card?.status !== CardStatus.ACTIVE;

  /** The password that was just chosen signs the user in without another prompt. */
  const signIn = async (): Promise<boolean> => {
    const credentials = getCredentials();
    setCredentials(undefined);
    if (!credentials) return false;
    const { CardController } = EngineHolder.context;
    try {
      await CardController.initiateAuth({ country: CardController.state.selectedCountry ?? '' });
      return (await CardController.submitCredentials({ type: 'email_password', ...credentials })).done;
    } catch (error) {
      AppLogger.error(error, 'Card onboarding: the new cardholder could not be signed in');
      return false;
    }
  };
  const goOn = async () => {
    if (isAuthenticated && isImmersve) return navigation.leaveFor(CARD.HOME, { isNew: true });
    setIsSigningIn(true);
    const isSignedIn = isAuthenticated || (await signIn());
    setIsSigningIn(false);
    if (isSignedIn) navigation.leaveFor(CARD.SPENDING_LIMIT, { flow: 'onboarding' });
    else navigation.leaveFor(CARD.AUTHENTICATION);
  };

  return (
    <NoticeScreen
      severity="success"
      barTitle={strings('card.card_onboarding.bar_title')}
      title={strings(isMaking ? 'card.alerts.card_provisioning' : 'card.card_onboarding.complete.title')}
      description={strings(
        isMaking
          ? 'card.alerts.card_provisioning_text'
          : isImmersve
            ? 'card.card_onboarding.complete.description_ready'
            : 'card.card_onboarding.complete.description',
      )}
    >
      <NoticeAction
        label={strings('card.card_onboarding.continue_button')}
        isLoading={isSigningIn}
        onPress={() => void goOn()}
      />
    </NoticeScreen>
  );
}
