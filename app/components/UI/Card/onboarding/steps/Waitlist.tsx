import { useState } from 'react';
import { TextField } from '~/components/UI/FormSteps';
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { getErrorMessage } from '../rules/issuerErrors';
import { validateEmail } from '../rules/validateApplicant';
import { CardOnboardingSelectors as ids } from '../testIds';
import { OnboardingStep } from './OnboardingStep';

/** Shown to applicants whose country no issuer serves yet. */
export function Waitlist() {
  const navigation = useOnboardingNavigation();
  const { country } = useParams<{ country: string }>();
  const [email, setEmail] = useState('');
  const [error, setError] = useState<string>();
  const [standing, setStanding] = useState<'asking' | 'sending' | 'joined'>('asking');

  const join = async () => {
    if (!validateEmail(email.trim())) {
      setError(strings('card.card_onboarding.sign_up.email_invalid'));
      return;
    }
    setError(undefined);
    setStanding('sending');
    try {
      await EngineHolder.context.CardController.joinWaitlist({ email: email.trim(), country });
      setStanding('joined');
    } catch (failure) {
      setError(getErrorMessage(failure));
      setStanding('asking');
    }
  };

  if (standing === 'joined') {
    return (
      <NoticeScreen
        severity="success"
        title={strings('card.card_onboarding.waitlist.joined')}
        description={strings('card.card_onboarding.waitlist.joined_description')}
      >
        <NoticeAction label={strings('card.card_onboarding.waitlist.done')} onPress={navigation.goBack} />
      </NoticeScreen>
    );
  }
  return (
    <OnboardingStep
      onBack={navigation.goBack}
      title={strings('card.card_onboarding.waitlist.title')}
      description={strings('card.card_onboarding.waitlist.description')}
      error={error}
      action={{
        label: strings('card.card_onboarding.sign_up.join_waitlist'),
        onPress: () => void join(),
        isDisabled: !email,
        isLoading: standing === 'sending',
      }}
    >
      <TextField
        testID={ids.SIGN_UP_EMAIL}
        label={strings('card.card_onboarding.sign_up.email')}
        value={email}
        onChangeText={setEmail}
        placeholder="name@example.com"
        autoCapitalize="none"
        autoComplete="email"
        inputMode="email"
      />
    </OnboardingStep>
  );
}
