/*
 * Collects a password in a bottom sheet and hands it to the caller's onConfirm. The button and the
 * submit key of the field both lead to confirm, which closes the sheet on success and turns a
 * rejection into a warning. While the promise is pending, the busy state blocks a second attempt
 * and makes the sheet not interactable.
 */
import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { PasswordEntry } from '~/components/UI/PasswordInput';
import { getUnlockWalletErrorType, UnlockWalletErrorType } from '~/core/Authentication';
import { strings } from '~/locales/i18n';

type PasswordSheetProps = {
  title: string;
  description: string;
  confirmLabel: string;
  /** A failure is told below the field, and the sheet stays. */
  onConfirm: (password: string) => Promise<void>;
  onClose: () => void;
  inputTestID: string;
  buttonTestID: string;
};

/** Asks for the password before a setting changes who gets into the wallet. */
export function PasswordSheet(props: PasswordSheetProps) {
  const { title, description, confirmLabel, onConfirm, onClose, inputTestID, buttonTestID } = props;
  const sheet = useRef<BottomSheetRef>(null);
  const [password, setPassword] = useState('');
  const [warning, setWarning] = useState('');
  const [isBusy, setIsBusy] = useState(false);

  async function confirm(): Promise<void> {
    // The disabled button does not cover the submit key of the field, so an empty password is
    // stopped here as well.
    if (!password || isBusy) return;
    setIsBusy(true);
    try {
      await onConfirm(password);
      sheet.current?.onCloseBottomSheet();
    } catch (error) {
      // Tells a wrong password apart from other failures, which get the general text.
      const isWrongPassword = getUnlockWalletErrorType(error) === UnlockWalletErrorType.INVALID_PASSWORD;
      setWarning(
        strings(isWrongPassword ? 'reveal_credential.warning_incorrect_password' : 'app_settings.change_failed'),
      );
    }
    // Runs after success and failure alike; if it were skipped, a failed attempt could not be
    // repeated.
    setIsBusy(false);
  }

  return (
    <TitledSheet
      ref={sheet}
      title={title}
      isInteractable={!isBusy}
      onClose={onClose}
      footer={
        <Button isFullWidth testID={buttonTestID} isDisabled={!password} isLoading={isBusy} onPress={confirm}>
          {confirmLabel}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative} twClassName="pb-4">
        {description}
      </Text>
      <PasswordEntry
        testID={inputTestID}
        password={password}
        onPasswordChange={(text) => {
          setPassword(text);
          // The warning belonged to the former text, so the first edit removes it.
          setWarning('');
        }}
        onSubmit={confirm}
        warningMessage={warning}
      />
    </TitledSheet>
  );
}
