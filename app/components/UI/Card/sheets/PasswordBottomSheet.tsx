import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { PasswordEntry } from '~/components/UI/PasswordInput';
import { getUnlockWalletErrorType, UnlockWalletErrorType, useAuthentication } from '~/core/Authentication';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { PasswordBottomSheetSelectors as ids } from '../testIds';

type Params = RouteParams[typeof RouteNames.CARD.MODALS.PASSWORD];

/** Asks for the wallet's password where the phone keeps none, and then goes on with what it was asked for. */
export function PasswordBottomSheet() {
  const { goBack } = useNavigation();
  const { reauthenticate } = useAuthentication();
  // Callbacks do not outlive a reload of the page.
  const { onSuccess, description } = useParams<Partial<Params>>();
  const sheet = useRef<BottomSheetRef>(null);
  const [password, setPassword] = useState('');
  const [warning, setWarning] = useState('');
  const [isBusy, setIsBusy] = useState(false);

  async function confirm(): Promise<void> {
    if (!password || isBusy) return;
    setIsBusy(true);
    try {
      await reauthenticate(password);
    } catch (error) {
      const isWrong = getUnlockWalletErrorType(error) === UnlockWalletErrorType.INVALID_PASSWORD;
      setWarning(strings(isWrong ? 'reveal_credential.warning_incorrect_password' : 'card.password_sheet.failed'));
      setIsBusy(false);
      return;
    }
    setPassword('');
    sheet.current?.onCloseBottomSheet(() => {
      onSuccess?.().catch((error) => AppLogger.error(error, 'What a password was asked for has failed'));
    });
  }

  return (
    <TitledSheet
      ref={sheet}
      title={strings('card.password_sheet.title')}
      isInteractable={!isBusy}
      goBack={goBack}
      footer={
        <Button isFullWidth isDisabled={!password} isLoading={isBusy} onPress={confirm} testID={ids.CONFIRM_BUTTON}>
          {strings('controls.confirm')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative} twClassName="pb-4">
        {description ?? strings('card.password_sheet.description')}
      </Text>
      <PasswordEntry
        testID={ids.PASSWORD_INPUT}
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
