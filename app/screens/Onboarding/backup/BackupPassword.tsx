/*
 * Asks for the password before a backup goes on. Only the typed text is kept here; the check, its
 * warning and the ready flag belong to the parent, which receives the text through
 * `confirmPassword`.
 */
import { Screen } from '@nembra/design-system';
import { type ReactNode, useState } from 'react';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { PasswordEntry } from '~/components/UI/PasswordInput';
import { strings } from '~/locales/i18n';
import { ManualBackUpStepsSelectorsIDs as IDs } from '../testIds';

type BackupPasswordProps = {
  /** False while the password is being checked by the phone or the vault. */
  isReady: boolean;
  warning: string;
  clearWarning: () => void;
  confirmPassword: (password: string) => void;
  onBack?: () => void;
  skipButton: ReactNode;
};

/**
 * An empty field disables the button only while `isReady` is true; during a check the button shows
 * that it is loading instead.
 */
export function BackupPassword({
  isReady,
  warning,
  clearWarning,
  confirmPassword,
  onBack,
  skipButton,
}: BackupPasswordProps) {
  const [password, setPassword] = useState('');
  // Shared by the button and the password field, so both submit the text of the latest render.
  const submit = () => confirmPassword(password);
  return (
    <Screen
      testID={IDs.STEP_1_CONTAINER}
      onBack={onBack}
      backButtonProps={{ testID: IDs.BACK_BUTTON }}
      footer={
        <>
          <NoticeAction
            label={strings('reveal_credential.confirm')}
            isDisabled={isReady && password === ''}
            isLoading={!isReady}
            onPress={submit}
            testID={IDs.SUBMIT_BUTTON}
          />
          {skipButton}
        </>
      }
    >
      <PageTitle
        title={strings('manual_backup_step_1.password_title')}
        description={strings('manual_backup_step_1.password_description')}
      />
      <PasswordEntry
        password={password}
        onPasswordChange={(text) => {
          setPassword(text);
          // A warning belongs to the password that was refused, so it goes away with the first
          // change to the text.
          clearWarning();
        }}
        onSubmit={submit}
        warningMessage={warning}
        testID={IDs.CONFIRM_PASSWORD_INPUT}
      />
    </Screen>
  );
}
