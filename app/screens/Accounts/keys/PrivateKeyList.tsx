/*
 * Asks for the password or a passkey, and swaps itself for the list of keys once an export
 * succeeds. The entered password, the warning and the exported keys all live in the state of
 * `GuardedKeys`, so they vanish when it unmounts. `ForgetWhenLeft` wraps it for that purpose, and
 * the `key` on the group id gives another group a fresh, locked screen. Both ways of verifying end
 * in the same `setKeys` call.
 */
import { BannerAlert, Button, ButtonRow, Screen, useControlWords } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { getPasswordWarning, PasswordEntry, UsePasskeyButton } from '~/components/UI/PasswordInput';
import { ForgetWhenLeft } from '~/components/UI/RecoveryPhrase';
import { getUnlockWalletErrorType, UnlockWalletErrorType } from '~/core/Authentication';
import { strings } from '~/locales/i18n';
import { ForgotPasswordButton } from '~/screens/Login';
import { selectInternalAccountsOfGroup } from '~/selectors/accountTreeController';
import { useParams } from '~/util/navigation/navUtils';
import { PrivateKeyListIds as ids } from '../testIds';
import { exportPrivateKeys, exportPrivateKeysWithPasskey, hasPrivateKey } from './exportPrivateKeys';
import { PrivateKeyRows } from './PrivateKeyRows';

/** The private keys of an account group, behind the password. */
export function PrivateKeyList() {
  const { groupId } = useParams<{ groupId: string }>();
  return (
    <ForgetWhenLeft>
      <GuardedKeys key={groupId} groupId={groupId} />
    </ForgetWhenLeft>
  );
}

function GuardedKeys({ groupId }: { groupId: string }) {
  const { goBack } = useNavigation();
  const words = useControlWords();
  // Accounts whose keyring cannot export a key are removed before either export runs. The same
  // filtered list goes to the rows, so its ids match those in the map.
  const accounts = useSelector(selectInternalAccountsOfGroup)(groupId).filter(hasPrivateKey);
  const [password, setPassword] = useState('');
  const [warning, setWarning] = useState('');
  const [isChecking, setIsChecking] = useState(false);
  // Undefined means locked. An empty map already counts as unlocked, because the check below tests
  // for presence and not for size.
  const [keys, setKeys] = useState<Map<string, string>>();

  async function submit(): Promise<void> {
    // The password field submits through this function too, and is not covered by the button's
    // disabled state. The guard therefore stops empty input and a second check while one is
    // running.
    if (!password || isChecking) return;
    setIsChecking(true);
    setWarning('');
    try {
      // State changes after the password check and the export of each account have succeeded, so a
      // failure halfway shows no partial list. The password is then cleared, as it has no further
      // use while the keys are shown; after a failure it stays in the field to be corrected.
      setKeys(await exportPrivateKeys(password, accounts));
      setPassword('');
    } catch (error) {
      // A wrong password gets this screen's own wording; other failures get the shared password
      // warnings.
      const isWrong = getUnlockWalletErrorType(error) === UnlockWalletErrorType.INVALID_PASSWORD;
      setWarning(isWrong ? strings('multichain_accounts.private_key_list.wrong_password') : getPasswordWarning(error));
    } finally {
      setIsChecking(false);
    }
  }

  const banner = (
    <BannerAlert
      testID={ids.BANNER}
      severity="danger"
      twClassName="mb-6"
      description={strings('multichain_accounts.private_key_list.warning')}
    />
  );
  // Comes after all the hooks, so their order is the same whether the screen is locked or not.
  if (keys) return <PrivateKeyRows accounts={accounts} keys={keys} banner={banner} />;
  return (
    <Screen
      onBack={goBack}
      backButtonProps={{ testID: ids.GO_BACK }}
      footer={
        <ButtonRow>
          <Button isFullWidth testID={ids.CANCEL_BUTTON} variant="secondary" onPress={goBack}>
            {words.cancel}
          </Button>
          <Button
            isFullWidth
            testID={ids.CONTINUE_BUTTON}
            isDisabled={!password}
            isLoading={isChecking}
            onPress={submit}
          >
            {strings('multichain_accounts.private_key_list.continue')}
          </Button>
        </ButtonRow>
      }
    >
      <PageTitle
        titleTestID={ids.PASSWORD_TITLE}
        title={strings('multichain_accounts.private_key_list.title')}
        description={strings('multichain_accounts.private_key_list.enter_password')}
      />
      {banner}
      <PasswordEntry
        testID={ids.PASSWORD_INPUT}
        warningTestID={ids.PASSWORD_ERROR}
        password={password}
        onPasswordChange={setPassword}
        onSubmit={submit}
        warningMessage={warning}
      />
      <UsePasskeyButton
        isDisabled={isChecking}
        onAnswer={async (answer) => setKeys(await exportPrivateKeysWithPasskey(answer, accounts))}
        onFailure={(error) => setWarning(getPasswordWarning(error))}
      />
      <ForgotPasswordButton />
    </Screen>
  );
}
