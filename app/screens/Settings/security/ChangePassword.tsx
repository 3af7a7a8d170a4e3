/*
 * Leads the user through a password change in two steps that share one piece of state, the proof
 * of who the user is. While there is no proof, a form asks for the current password, the one
 * stored on the phone or a passkey; once there is one, the form for the new password takes its
 * place. Submitting that form opens a warning first, and the change runs only when the warning is
 * accepted. The kind of proof decides which authentication call makes the change and which texts
 * describe its outcome.
 */
import { Screen, TextButton, toast } from '@nembra/design-system';
import type { AuthenticationResponse } from '@nembra/passkey-controller';
import { isLoginEndedError } from '@nembra/seedless-onboarding-controller';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { getPasswordWarning, PasswordEntry, UsePasskeyButton } from '~/components/UI/PasswordInput';
import {
  Authentication,
  containsErrorMessage,
  isBiometricUnlockCancelledByUser,
  ReauthenticateErrorType,
} from '~/core/Authentication';
import { useBackButton } from '~/hooks/useBackButton';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useDeviceAuthentication } from '~/screens/Login';
import { PasswordStep, useNewPassword } from '~/screens/Onboarding';
import { ChoosePasswordSelectorsIDs } from '~/screens/Onboarding/testIds';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectIsPasskeyEnrolled } from '~/selectors/passkeyController';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';
import { useHandedOverSecret } from '~/util/secretHandover';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

/** How the user was verified. */
type Proof = { password: string } | { authenticationResponse: AuthenticationResponse };

/** Changes the wallet's password: asks for the present one, unless it was handed over, and then for the new one. */
export function ChangePassword() {
  // The route carries only a key, and the password itself is fetched with it. Without a
  // handed-over password the result is undefined, and the user has to confirm first.
  const { passwordKey } = useParams<{ passwordKey?: string }>();
  const password = useHandedOverSecret(passwordKey);
  // The handed-over password counts only as the initial state. After the proof has been cleared it
  // is not used again, so the user must confirm anew.
  const [proof, setProof] = useState<Proof | undefined>(password === undefined ? undefined : { password });
  // When this goes from true to false, React runs the cleanup that the effect returned while the
  // wallet was unlocked. That clears the proof, which unmounts the new-password form together with
  // what was typed into it.
  const isUnlocked = useSelector(selectIsUnlocked);
  // The screen is still there after a lock, and then somebody else may hold the phone.
  useEffect(() => (isUnlocked ? () => setProof(undefined) : undefined), [isUnlocked]);
  return proof ? <ResetForm proof={proof} /> : <ConfirmCurrent onConfirmed={setProof} />;
}

/**
 * Obtains the proof and hands it to the parent, which then replaces this form. A typed password
 * and the stored one both go through confirm, while a passkey's answer is passed on directly.
 */
function ConfirmCurrent({ onConfirmed }: { onConfirmed: (proof: Proof) => void }) {
  const { goBack } = useNavigation();
  const [password, setPassword] = useState('');
  const [warning, setWarning] = useState('');
  const [isReady, setIsReady] = useState(true);
  const { way } = useDeviceAuthentication();

  /** Without a typed password, the phone releases the stored one to its owner. */
  async function confirm(typedPassword?: string): Promise<void> {
    // A check that is still running blocks another one, whichever control started it: the footer
    // button, the keyboard's submit or the device button.
    if (!isReady) return;
    setIsReady(false);
    setWarning('');
    try {
      // Whichever way is used, the result holds the password itself, so the later change can pass
      // it on as the old password.
      onConfirmed(await Authentication.reauthenticate(typedPassword));
    } catch (error) {
      // With an empty field and no stored password, there is no error to show.
      const isNothingStored = containsErrorMessage(error, ReauthenticateErrorType.PASSWORD_NOT_SET_WITH_BIOMETRICS);
      // Two failures stay silent: nothing is stored on the phone, or the user cancelled the
      // biometric prompt. Any other error becomes a warning under the field.
      if (!isNothingStored && !isBiometricUnlockCancelledByUser(error)) setWarning(getPasswordWarning(error));
    }
    // Reached after a failure too, because the catch does not rethrow, so the user can try again.
    setIsReady(true);
  }

  // The footer button is disabled for an empty field only while no check is running. During a
  // check started with the device button the field may be empty, and the button then shows its
  // loading state instead.
  return (
    <Screen
      onBack={goBack}
      footer={
        <NoticeAction
          label={strings('reset_password.confirm')}
          isDisabled={!password && isReady}
          isLoading={!isReady}
          onPress={() => confirm(password)}
          testID={ids.CONFIRM_CURRENT_BUTTON}
        />
      }
    >
      <PageTitle
        title={strings('reset_password.current_title')}
        description={strings('reset_password.current_description')}
      />
      <PasswordEntry
        password={password}
        onPasswordChange={(text) => {
          // A warning belongs to the text that was refused, so the first edit removes it.
          setPassword(text);
          setWarning('');
        }}
        onSubmit={() => confirm(password)}
        warningMessage={warning}
        testID={ids.CURRENT_PASSWORD_INPUT}
        warningTestID={ids.CURRENT_PASSWORD_WARNING}
      />
      {way?.isSetUp ? (
        <TextButton
          startIconName={way.iconName}
          twClassName="mt-3 self-start"
          isDisabled={!isReady}
          onPress={() => confirm()}
          testID={ids.CONFIRM_WITH_DEVICE_BUTTON}
        >
          {way.label}
        </TextButton>
      ) : null}
      <UsePasskeyButton
        isDisabled={!isReady}
        onAnswer={async (authenticationResponse) => onConfirmed({ authenticationResponse })}
        onFailure={(error) => setWarning(getPasswordWarning(error))}
      />
    </Screen>
  );
}

/**
 * Takes the new password and carries out the change with the given proof. The order is submit,
 * warning, change, and then either a toast and the way back or an error sheet that leads to the
 * security settings.
 */
function ResetForm({ proof }: { proof: Proof }) {
  const navigation = useNavigation<NavigationReference>();
  const newPassword = useNewPassword({ isForOldWallet: true });
  const isSocialLogin = useSelector(selectSeedlessOnboardingLoginFlow);
  const hasPasskey = useSelector(selectIsPasskeyEnrolled);
  const [isBusy, setIsBusy] = useState(false);
  // Blocks a second start at once, whereas isBusy takes effect only with the next render. Two
  // presses within the same render would both see isBusy as false.
  const isRunning = useRef(false);
  // Going back is disabled during the change, because the screen has to report its outcome.
  useBackButton(isBusy ? () => true : undefined);

  async function change(): Promise<void> {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsBusy(true);
    // authType is the way of unlocking that the user asks for. The call below returns the one that
    // was really kept, which may differ.
    const next = { newPassword: newPassword.password, authType: newPassword.authData.currentAuthType };
    try {
      // A proof by passkey contributes its authenticationResponse through the spread, and a proof
      // by password is renamed to oldPassword.
      const keptAs = await ('password' in proof
        ? Authentication.changePassword({ oldPassword: proof.password, ...next })
        : Authentication.changePasswordWithPasskey({ ...proof, ...next }));
      // Collects a sentence for each thing the user lost. hasPasskey still has its value from
      // before the change, so the removal is noticed even if the store has been updated since. For
      // a password proof with a passkey enrolled and the requested authType kept, only the passkey
      // sentence remains; with no losses the joined text is empty and the toast gets no
      // description.
      const losses = [
        hasPasskey && 'password' in proof && strings('reset_password.passkey_removed'),
        keptAs !== next.authType && strings('reset_password.biometrics_off'),
      ].filter(Boolean);
      toast({
        title: strings('reset_password.changed'),
        description: losses.join(' ') || undefined,
        severity: 'success',
      });
      navigation.goBack();
    } catch (error) {
      AppLogger.error(error, 'The password could not be changed');
      // The form stays mounted under the error sheet, and the sheet's button leaves it.
      tellOfFailure(error);
    }
    // Runs after success and failure alike, since the catch ends normally. Without it, the form
    // would stay busy and refuse another attempt.
    isRunning.current = false;
    setIsBusy(false);
  }

  function tellOfFailure(error: unknown): void {
    // Replacing the route instead of pushing a new one keeps this form from remaining in the stack
    // behind the settings.
    const leave = () => navigation.dispatch(StackActions.replace(RouteNames.SETTINGS.SECURITY_SETTINGS));
    const kind = isSocialLogin ? 'seedless_change_password_error_modal' : undefined;
    // The order matters: an ended login wins over the social login text, and that wins over the
    // texts chosen by proof. Without a social login, a password proof gives
    // change_failed_description and a passkey proof gives change_unsure.
    const describeFailure = () => {
      // The next screen, the security settings, offers the login.
      if (isLoginEndedError(error)) return 'protect_your_wallet.login_ended';
      if (kind) return `reset_password.${kind}_content` as const;
      return `reset_password.${'password' in proof ? 'change_failed_description' : 'change_unsure'}` as const;
    };
    navigateToSuccessErrorSheet(navigation, {
      type: 'error',
      title: strings(kind ? `reset_password.${kind}_title` : 'reset_password.change_failed'),
      description: strings(describeFailure()),
      primaryButtonLabel: strings('reset_password.seedless_change_password_error_modal_confirm'),
      icon: 'Danger',
      isInteractable: false,
      closeOnPrimaryButtonPress: true,
      onPrimaryButtonPress: leave,
    });
  }

  // This is what the form's submit calls. It changes nothing itself; change starts only from the
  // primary button of the sheet.
  const warn = () =>
    navigateToSuccessErrorSheet(navigation, {
      type: 'error',
      icon: 'Danger',
      title: strings('reset_password.warning_password_change_title'),
      description: `${strings('reset_password.warning_password_change_description')}.`,
      secondaryButtonLabel: strings('reset_password.warning_password_cancel_button'),
      primaryButtonLabel: strings('reset_password.warning_password_change_button'),
      closeOnPrimaryButtonPress: true,
      onPrimaryButtonPress: change,
    });

  return (
    <PasswordStep
      newPassword={newPassword}
      title={strings('reset_password.new_title')}
      description={strings(isSocialLogin ? 'reset_password.new_description_social' : 'reset_password.new_description')}
      offersTerms={false}
      submitLabel={strings('reset_password.save')}
      isSubmitting={isBusy}
      onSubmit={warn}
      onBack={() => navigation.goBack()}
      testIDs={ChoosePasswordSelectorsIDs}
    />
  );
}
