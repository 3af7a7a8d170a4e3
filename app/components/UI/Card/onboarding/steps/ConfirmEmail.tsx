/*
 * Sends the emailed code together with the credentials, the chosen country and the
 * contactVerificationId, and acts on the answer. An onboardingId is kept and leads to the phone
 * step, while an existing account leads through a dialog to sign-in. A code reaches submit either
 * from change, once it is complete, or from the button. Resending keeps the contactVerificationId
 * that comes with the new email.
 */
import { CardProviderIds } from '@nembra/card-controller';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { CODE_LENGTH, CodeEntry } from '~/components/UI/FormSteps';
import { forgetOnboardingProgress, keepOnboardingProgress } from '~/core/Card';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectContactVerificationId, selectOnboardingCountry } from '~/selectors/card';
import { CardActions } from '~/util/card';
import { trackCardButton } from '../../util/trackCardButton';
import { useApplicant } from '../hooks/Applicant';
import { useEmailVerificationSend, useEmailVerificationVerify } from '../hooks/useCardOperation';
import { useOnboardingNavigation } from '../hooks/useOnboardingNavigation';
import { CONTACT_EXPIRED, isIssuerSaying, isUnanswered } from '../rules/issuerErrors';
import { CardOnboardingSelectors as ids } from '../testIds';
import { OnboardingStep } from './OnboardingStep';

const { CARD } = RouteNames;

/** Asks for the code from the email. With it the application begins. */
export function ConfirmEmail() {
  const navigation = useOnboardingNavigation();
  const { navigate } = useNavigation<NavigationReference>();
  // The function is passed uncalled, so React uses it for the initial state only and the
  // credentials stay the same while this screen is mounted.
  const [credentials] = useState(useApplicant().getCredentials);
  const { email = '', password } = credentials ?? {};
  const contactVerificationId = useSelector(selectContactVerificationId);
  const country = useSelector(selectOnboardingCountry);
  const [code, setCode] = useState('');
  const { verifyEmailCode, isLoading, error, clearError } = useEmailVerificationVerify();
  const { sendEmailVerification, error: resendError } = useEmailVerificationSend();

  // Closing the dialog does the same as confirming it, so the user ends at sign-in either way.
  const tellOfAccount = () => {
    const goToSignIn = () => navigation.leaveFor(CARD.AUTHENTICATION);
    const params = {
      title: strings('card.card_onboarding.account_exists.title'),
      description: strings('card.card_onboarding.account_exists.description', { email }),
      icon: 'UserCheck',
      confirmAction: { label: strings('card.card_onboarding.account_exists.confirm_button'), onPress: goToSignIn },
      onClose: goToSignIn,
    };
    navigate(CARD.MODALS.ID, { screen: CARD.MODALS.CONFIRM_MODAL, params });
  };

  // Takes the code as an argument because change calls it right after setCode, when the code of
  // this render still lacks the last characters.
  const submit = async (verificationCode: string) => {
    if (!country || !email || !password || !verificationCode || !contactVerificationId || isLoading) return;
    trackCardButton(CardProviderIds.Baanx, { action: CardActions.CONFIRM_EMAIL_BUTTON });
    try {
      const { onboardingId, hasAccount } = await verifyEmailCode({
        email,
        password,
        verificationCode,
        contactVerificationId,
        countryOfResidence: country,
        allowMarketing: true,
        allowSms: true,
      });
      if (onboardingId) {
        await keepOnboardingProgress({ onboardingId });
        navigation.startAt(CARD.ONBOARDING.SET_PHONE_NUMBER, { countryKey: country });
      } else if (hasAccount) {
        tellOfAccount();
        await forgetOnboardingProgress();
      }
    } catch (failure) {
      // Without an answer the typed code stays, so the button can send it again. Any other failure
      // empties the field, and a complete new code is then submitted by itself.
      if (!isUnanswered(failure)) setCode('');
      if (isIssuerSaying(failure, CONTACT_EXPIRED)) await navigation.startOver();
    }
  };
  const change = (typed: string) => {
    clearError();
    setCode(typed);
    // Submits only on the change from incomplete to complete: pasting a whole code into the empty
    // field sends it, while editing one that is already complete waits for the button.
    if (typed.length === CODE_LENGTH && code.length < CODE_LENGTH) void submit(typed);
  };
  const resend = async () => {
    try {
      const sent = await sendEmailVerification(email);
      await keepOnboardingProgress({ contactVerificationId: sent.contactVerificationId });
      return true;
    } catch {
      return false;
    }
  };

  return (
    <OnboardingStep
      step={1}
      onBack={navigation.goBack}
      title={strings('card.card_onboarding.confirm_email.title')}
      description={strings('card.card_onboarding.confirm_email.description', { email })}
      error={error ?? resendError}
      action={{ onPress: () => void submit(code), isDisabled: code.length < CODE_LENGTH, isLoading }}
    >
      <CodeEntry code={code} onChange={change} onResend={resend} testIDs={{ INPUT: ids.CODE_INPUT }} />
    </OnboardingStep>
  );
}
