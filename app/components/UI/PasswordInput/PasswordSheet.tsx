import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { TitledSheet, type TitledSheetProps } from '~/component-library/components/BottomSheets/TitledSheet';
import { getUnlockWalletErrorType, UnlockWalletErrorType } from '~/core/Authentication';
import { strings } from '~/locales/i18n';
import { PasswordEntry } from './PasswordEntry';

type PasswordSheetProps = Pick<TitledSheetProps, 'title' | 'onClose' | 'goBack'> & {
  description: string;
  confirmLabel: string;
  /** When it fails, the sheet stays open and shows the error below the field. */
  onConfirm: (password: string) => Promise<unknown>;
  /** Shown for errors other than a wrong password. */
  failureText: string;
  /** Runs after the password was accepted and the sheet has closed. */
  onConfirmed?: () => void;
  inputTestID: string;
  buttonTestID: string;
};

/** Asks for the wallet's password before a protected action. */
export function PasswordSheet(props: PasswordSheetProps) {
  const { description, confirmLabel, onConfirm, failureText, onConfirmed, inputTestID, buttonTestID, ...rest } = props;
  const sheet = useRef<BottomSheetRef>(null);
  const [password, setPassword] = useState('');
  const [warning, setWarning] = useState('');
  const [isBusy, setIsBusy] = useState(false);

  async function confirm(): Promise<void> {
    if (!password || isBusy) return;
    setIsBusy(true);
    try {
      await onConfirm(password);
      setPassword('');
      sheet.current?.onCloseBottomSheet(onConfirmed);
    } catch (error) {
      const isWrongPassword = getUnlockWalletErrorType(error) === UnlockWalletErrorType.INVALID_PASSWORD;
      setWarning(isWrongPassword ? strings('reveal_credential.warning_incorrect_password') : failureText);
    }
    setIsBusy(false);
  }

  return (
    <TitledSheet
      {...rest}
      ref={sheet}
      isInteractable={!isBusy}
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
          setWarning('');
        }}
        onSubmit={confirm}
        warningMessage={warning}
      />
    </TitledSheet>
  );
}
