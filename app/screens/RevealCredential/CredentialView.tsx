import {
  BannerAlert,
  BannerAlertSeverity,
  Box,
  Button,
  ButtonRow,
  ButtonSize,
  ButtonVariant,
  Screen,
} from '@nembra/design-system';
import { useState } from 'react';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { PasswordEntry, UsePasskeyButton } from '~/components/UI/PasswordInput';
import { ScreenshotDeterrent } from '~/components/UI/RecoveryPhrase';
import { strings } from '~/locales/i18n';
import { ForgotPasswordButton } from '~/screens/Login';
import { passwordRequirementsMet } from '~/util/password';
import { SRPTabView } from './SRPTabView';
import { RevealSeedViewSelectorsIDs as IDs } from './testIds';
import { useCredentialActions } from './useCredentialActions';
import { useRevealCredential } from './useRevealCredential';

export type CredentialViewProps = {
  keyringId?: string;
  /** Only passed if the phone holds several phrases. */
  walletName?: string;
  onLeave: () => void;
};

/** Asks for the password, then shows the recovery phrase. */
export function CredentialView({ keyringId, walletName, onLeave }: CredentialViewProps) {
  const credential = useRevealCredential(keyringId);
  const { password, changePassword, phrase, warning, isChecking, tryUnlock } = credential;
  const { copy, onTabChange } = useCredentialActions();
  const [isShown, setIsShown] = useState(false);
  const isLocked = phrase === undefined;
  const submit = () => {
    setIsShown(false);
    return tryUnlock();
  };

  return (
    <Screen
      testID={IDs.REVEAL_CREDENTIAL_CONTAINER_ID}
      title={walletName}
      onBack={onLeave}
      backButtonProps={{ testID: IDs.REVEAL_CREDENTIAL_BACK_BUTTON_ID }}
      footer={
        <ButtonRow>
          <Button
            variant={isLocked ? ButtonVariant.Secondary : ButtonVariant.Primary}
            size={ButtonSize.Lg}
            isFullWidth
            onPress={onLeave}
            testID={IDs.SECRET_RECOVERY_PHRASE_CANCEL_BUTTON_ID}
          >
            {strings(isLocked ? 'reveal_credential.cancel' : 'reveal_credential.done')}
          </Button>
          {isLocked ? (
            <Button
              size={ButtonSize.Lg}
              isFullWidth
              isDisabled={!passwordRequirementsMet(password)}
              isLoading={isChecking}
              onPress={submit}
              testID={IDs.SECRET_RECOVERY_PHRASE_NEXT_BUTTON_ID}
            >
              {strings('reveal_credential.confirm')}
            </Button>
          ) : null}
        </ButtonRow>
      }
    >
      <ScreenshotDeterrent />
      <Box testID={IDs.REVEAL_CREDENTIAL_SCROLL_ID}>
        <PageTitle
          title={strings('reveal_credential.title')}
          description={strings(
            isLocked ? 'reveal_credential.introduction' : 'reveal_credential.reveal_srp_description',
          )}
        />
        {isLocked ? (
          <Box gap={6}>
            <BannerAlert
              severity={BannerAlertSeverity.Danger}
              description={strings('reveal_credential.seed_phrase_warning_explanation')}
              testID={IDs.SEED_PHRASE_WARNING_ID}
            />
            <PasswordEntry
              password={password}
              onPasswordChange={changePassword}
              onSubmit={submit}
              warningMessage={warning}
              testID={IDs.PASSWORD_INPUT_BOX_ID}
              warningTestID={IDs.PASSWORD_WARNING_ID}
            />
            <UsePasskeyButton
              isDisabled={isChecking}
              onAnswer={credential.revealWithPasskey}
              onFailure={credential.warn}
            />
            <ForgotPasswordButton />
          </Box>
        ) : (
          <SRPTabView
            clipboardPrivateCredential={phrase}
            showSeedPhrase={isShown}
            onRevealSeedPhrase={() => setIsShown(!isShown)}
            onCopyToClipboard={() => copy(phrase)}
            onTabChange={onTabChange}
          />
        )}
      </Box>
    </Screen>
  );
}
