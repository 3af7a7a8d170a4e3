/*
 * Checks the code for the phone number that came as route params, together with the application
 * and contact ids from the store. Success leads on to the identity check. Among the failures, a
 * number mismatch goes to the RESUME step, and an expired contact or an unknown application starts
 * onboarding over. Others leave the user here with the error.
 */
import { CardProviderIds } from '@nembra/card-controller';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { CODE_LENGTH, CodeEntry } from '~/components/UI/FormSteps';
import { strings } from '~/locales/i18n';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { selectContactVerificationId, selectOnboardingId } from '~/selectors/card';
import { CardActions } from '~/util/card';
import { useParams } from '~/util/navigation/navUtils';
import { trackCardButton } from '../../util/trackCardButton';
import { usePhoneVerificationSend, usePhoneVerificationVerify } from '../hooks/useCardOperation';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import {
  APPLICATION_UNKNOWN,
  CONTACT_EXPIRED,
  isIssuerSaying,
  isUnanswered,
  PHONE_MISMATCH,
} from '../rules/issuerErrors';
import { CardOnboardingSelectors as ids } from '../testIds';
import { OnboardingStep } from './OnboardingStep';

const { ONBOARDING } = RouteNames.CARD;

/** Asks for the code that was sent to the phone. */
export function ConfirmPhoneNumber() {
  const navigation = useOnboardingNavigation();
  const phone = useParams<RouteParams[typeof ONBOARDING.CONFIRM_PHONE_NUMBER]>();
  const { phoneCountryCode, phoneNumber } = phone;
  const onboardingId = useSelector(selectOnboardingId);
  const contactVerificationId = useSelector(selectContactVerificationId);
  const [code, setCode] = useState('');
  const { verifyPhoneVerification, isLoading, error, clearError } = usePhoneVerificationVerify();
  const { sendPhoneVerification, error: resendError } = usePhoneVerificationSend();

  const submit = async (verificationCode: string) => {
    const isComplete = verificationCode.length === CODE_LENGTH && phoneNumber && phoneCountryCode;
    // Missing ids or a request still shown as loading make this a silent return, so a tap during
    // loading sends nothing.
    if (!isComplete || !onboardingId || !contactVerificationId || isLoading) return;
    trackCardButton(CardProviderIds.Baanx, { action: CardActions.CONFIRM_PHONE_NUMBER_BUTTON });
    try {
      const { user } = await verifyPhoneVerification({
        onboardingId,
        phoneNumber,
        phoneCountryCode,
        verificationCode,
        contactVerificationId,
      });
      if (user) navigation.startAt(ONBOARDING.VERIFY_IDENTITY);
    } catch (failure) {
      // After a lost answer the code stays for another try with the button. Any other failure
      // clears it, which also lets change submit the next complete code.
      if (!isUnanswered(failure)) setCode('');
      // If an answer was lost, the issuer may have accepted the code, and waits for the next step.
      if (isIssuerSaying(failure, PHONE_MISMATCH)) navigation.startAt(ONBOARDING.RESUME);
      else if (isIssuerSaying(failure, CONTACT_EXPIRED, APPLICATION_UNKNOWN)) await navigation.startOver();
    }
  };
  const change = (typed: string) => {
    clearError();
    setCode(typed);
    // Here code still holds the value from before this change. Typing the last character therefore
    // submits, and correcting a complete code does not.
    if (typed.length === CODE_LENGTH && code.length < CODE_LENGTH) void submit(typed);
  };
  // Both outcomes end as a boolean: the success flag of the answer, or false if the request
  // failed. The rejection is handled here, and the reason reaches the screen through resendError.
  // Unlike in the email step, no new contactVerificationId is kept.
  const resend = () =>
    sendPhoneVerification({ ...phone, contactVerificationId: contactVerificationId ?? '' }).then(
      ({ success }) => success,
      () => false,
    );

  return (
    <OnboardingStep
      step={2}
      onBack={navigation.goBack}
      title={strings('card.card_onboarding.confirm_phone_number.title')}
      description={strings('card.card_onboarding.confirm_phone_number.description', {
        phone: `+${phoneCountryCode} ${phoneNumber}`,
      })}
      error={error ?? resendError}
      action={{ onPress: () => void submit(code), isDisabled: code.length < CODE_LENGTH, isLoading }}
    >
      <CodeEntry code={code} onChange={change} onResend={resend} testIDs={{ INPUT: ids.CODE_INPUT }} />
    </OnboardingStep>
  );
}
