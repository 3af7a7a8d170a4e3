import { Input } from '@nembra/design-system';
import { useState } from 'react';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { StepScreen } from './StepScreen';
import { mailSignInCode } from './signIn';
import { EnterEmailSelectorsIDs as ids } from './testIds';
import type { SignInParams } from './types';
import { useNativeStep } from './useNativeStep';

/** Asks for the e-mail address to which the provider sends its code. */
export function EnterEmail() {
  const next = useParams<SignInParams>();
  const { navigation, isBusy, error, setError, run } = useNativeStep(next.headlessSessionId);
  const [text, setText] = useState('');

  const submit = () => {
    const email = text.trim();
    if (!/^[^\s@]{1,64}@[^\s@]{1,190}\.[^\s@.]{1,60}$/.test(email)) {
      setError(strings('deposit.enter_email.invalid'));
      return;
    }
    void run(async () => {
      await mailSignInCode(email);
      navigation.navigate(RouteNames.RAMP.OTP_CODE, next);
    });
  };

  return (
    <StepScreen
      step={1}
      onBack={navigation.goBack}
      title={strings('deposit.enter_email.title')}
      description={strings('deposit.enter_email.description')}
      error={error}
      action={{
        label: strings('deposit.enter_email.send'),
        isLoading: isBusy,
        isDisabled: !text.trim(),
        onPress: submit,
        testID: ids.SEND_EMAIL_BUTTON,
      }}
    >
      <LabeledField label={strings('deposit.enter_email.label')}>
        <Input
          testID={ids.EMAIL_INPUT}
          value={text}
          onChangeText={(typed) => {
            setError(undefined);
            setText(typed);
          }}
          accessibilityLabel={strings('deposit.enter_email.label')}
          placeholder="name@example.com"
          autoFocus
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="email"
          inputMode="email"
          onSubmitEditing={submit}
        />
      </LabeledField>
    </StepScreen>
  );
}
