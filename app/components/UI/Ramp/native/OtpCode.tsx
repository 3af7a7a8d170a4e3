import { HttpError } from '@nembra/controller-host';
import { useRef, useState } from 'react';
import { CODE_LENGTH, CodeEntry } from '~/components/UI/FormSteps';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { StepScreen } from './StepScreen';
import { getMailedAddress, isHttpUnauthorized, mailSignInCode, signInToNativeProvider } from './signIn';
import { OtpCodeSelectorsIDs as ids } from './testIds';
import type { SignInParams } from './types';
import { useNativeStep } from './useNativeStep';

/** Asks for the e-mailed code, then continues with the purchase or the order. */
export function OtpCode() {
  const next = useParams<SignInParams>();
  const [email] = useState(getMailedAddress);
  const { navigation, isBusy, error, setError, run, resume } = useNativeStep(next.headlessSessionId);
  const [code, setCode] = useState('');
  const isSignedIn = useRef(false);

  const submit = (typed = code) =>
    run(
      async () => {
        // A code works only once, so if the next step fails, only that step is repeated.
        if (!isSignedIn.current) {
          try {
            await signInToNativeProvider(typed);
            isSignedIn.current = true;
          } catch (refusal) {
            // If the request never reached the server, the same code can be sent again.
            if (refusal instanceof HttpError) setCode('');
            throw refusal;
          }
        }
        if ('orderId' in next) navigation.advance(RouteNames.RAMP.BANK_DETAILS, next);
        else await resume(next);
      },
      (failure) => (isHttpUnauthorized(failure) ? strings('deposit.otp_code.invalid') : undefined),
    );

  const change = (typed: string) => {
    setError(undefined);
    setCode(typed);
    if (typed.length === CODE_LENGTH && code.length < CODE_LENGTH) void submit(typed);
  };
  const resend = async () => {
    let isSent = false;
    await run(async () => {
      await mailSignInCode(email);
      isSent = true;
    });
    return isSent;
  };

  return (
    <StepScreen
      step={2}
      testID={ids.OTP_CODE_SCREEN}
      onBack={navigation.goBack}
      title={strings('deposit.otp_code.title')}
      description={strings('deposit.otp_code.description', { email })}
      error={error}
      action={{
        label: strings('deposit.otp_code.submit'),
        isLoading: isBusy,
        isDisabled: code.length < CODE_LENGTH,
        onPress: () => void submit(),
        testID: ids.SUBMIT_BUTTON,
      }}
    >
      <CodeEntry
        code={code}
        onChange={change}
        onResend={resend}
        testIDs={{ INPUT: ids.OTP_CODE_INPUT, PASTE: ids.PASTE_BUTTON }}
      />
    </StepScreen>
  );
}
