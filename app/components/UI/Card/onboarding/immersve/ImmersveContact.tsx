import { useState } from 'react';
import { TextField } from '~/components/UI/FormSteps';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { dropTrunkZero } from '~/util/dropTrunkZero';
import { useCardRegions } from '../hooks/useCardRegions';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { validateEmail, validatePhoneNumber } from '../rules/validateApplicant';
import { OnboardingStep } from '../steps/OnboardingStep';
import { CardOnboardingSelectors as ids } from '../testIds';
import type { StepProps } from './ImmersveOnboarding';
import { useStepWork } from './useStepWork';

/** Asks for the email address and the phone number, if the issuer does not know them yet. */
export function ImmersveContact({ action: { needsEmail, needsPhone }, goOn }: StepProps<'contact'>) {
  const { goBack } = useOnboardingNavigation();
  const { run, isBusy, error, setError } = useStepWork();
  const country = EngineHolder.context.CardController.state.selectedCountry?.toUpperCase();
  const areaCode = useCardRegions().regions.find(({ key }) => key === country)?.areaCode;
  const [email, setEmail] = useState('');
  const [typedPhone, setTypedPhone] = useState<string>();
  const phone = typedPhone ?? (areaCode ? `+${areaCode}` : '');

  const submit = () => {
    const typed = phone.replace(/[\s().-]/g, '');
    const prefix = `+${areaCode}`;
    const number =
      areaCode && typed.startsWith(prefix) ? prefix + dropTrunkZero(typed.slice(prefix.length), areaCode) : typed;
    if (needsEmail && !validateEmail(email.trim())) {
      return setError(strings('card.card_onboarding.sign_up.email_invalid'));
    }
    if (needsPhone && !(number.startsWith('+') && validatePhoneNumber(number.slice(1)))) {
      return setError(strings('card.card_onboarding.immersve.phone_invalid'));
    }
    void run(async () => {
      await EngineHolder.context.CardController.patchContactDetails({
        ...(needsEmail && { email: email.trim() }),
        ...(needsPhone && { phone: number }),
      });
      await goOn();
    });
  };
  return (
    <OnboardingStep
      onBack={goBack}
      title={strings('card.card_onboarding.immersve.contact_title')}
      description={strings('card.card_onboarding.immersve.contact_description')}
      error={error}
      action={{ onPress: submit, isLoading: isBusy }}
    >
      {needsEmail ? (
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
      ) : null}
      {needsPhone ? (
        <TextField
          testID={ids.PHONE_INPUT}
          label={strings('card.card_onboarding.set_phone_number.label')}
          value={phone}
          onChangeText={setTypedPhone}
          inputMode="tel"
          autoComplete="tel"
        />
      ) : null}
    </OnboardingStep>
  );
}
