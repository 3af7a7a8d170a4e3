import { IconName, TextButton } from '@nembra/design-system';
import type { AuthenticationResponse } from '@nembra/passkey-controller';
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { arePasskeysSupported, askForPasskey } from '~/core/Passkeys';
import { strings } from '~/locales/i18n';
import { selectIsPasskeyEnrolled } from '~/selectors/passkeyController';

type UsePasskeyButtonProps = {
  isDisabled?: boolean;
  /** Receives the passkey's answer, which can be used only once. */
  onAnswer: (answer: AuthenticationResponse) => Promise<void>;
  onFailure: (error: unknown) => void;
};

/** Offers the wallet's passkey instead of the password. Hidden when no passkey is enrolled. */
export function UsePasskeyButton({ isDisabled, onAnswer, onFailure }: UsePasskeyButtonProps) {
  const isOffered = useSelector(selectIsPasskeyEnrolled) && arePasskeysSupported();
  const isRunning = useRef(false);
  if (!isOffered) return null;

  async function use(): Promise<void> {
    if (isRunning.current) return;
    isRunning.current = true;
    try {
      const answer = await askForPasskey();
      if (answer) await onAnswer(answer);
    } catch (error) {
      onFailure(error);
    } finally {
      isRunning.current = false;
    }
  }

  return (
    <TextButton
      startIconName={IconName.SecurityKey}
      twClassName="mt-3 self-start"
      isDisabled={isDisabled}
      onPress={use}
      testID="use-passkey-button"
    >
      {strings('reset_password.use_passkey')}
    </TextButton>
  );
}
