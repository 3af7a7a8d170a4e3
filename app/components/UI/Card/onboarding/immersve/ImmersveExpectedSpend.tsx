import { Text, TextColor } from '@nembra/design-system';
import { useState } from 'react';
import { TextField } from '~/components/UI/FormSteps';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { OnboardingStep } from '../steps/OnboardingStep';
import { CardOnboardingSelectors as ids } from '../testIds';
import { useStepWork } from './useStepWork';

const MOST_DIGITS = 7;

/** Asks how much the applicant expects to spend. The issuer needs this by law; it is no limit. */
export function ImmersveExpectedSpend({ goOn }: { goOn(): Promise<void> }) {
  const { goBack } = useOnboardingNavigation();
  const { run, isBusy, error } = useStepWork();
  const [amount, setAmount] = useState('');
  const submit = () =>
    run(async () => {
      await EngineHolder.context.CardController.setExpectedSpend(amount);
      await goOn();
    });
  return (
    <OnboardingStep
      onBack={goBack}
      title={strings('card.card_onboarding.immersve.spend_title')}
      description={strings('card.card_onboarding.immersve.spend_description')}
      error={error}
      action={{ onPress: () => void submit(), isDisabled: !(Number(amount) > 0), isLoading: isBusy }}
    >
      <TextField
        testID={ids.SPEND_INPUT}
        label={strings('card.card_onboarding.immersve.spend')}
        value={amount}
        onChangeText={(text) => setAmount(text.replace(/\D/g, '').slice(0, MOST_DIGITS))}
        inputMode="numeric"
        endAccessory={<Text color={TextColor.TextAlternative}>USD</Text>}
      />
    </OnboardingStep>
  );
}
