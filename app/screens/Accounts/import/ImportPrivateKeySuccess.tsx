/*
 * Confirms that a private key was imported and shows the address of the account that is selected
 * in the store. The screen has no back action of its own: its button resets the navigation to the
 * wallet home.
 */
import { Button, Screen } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectSelectedInternalAccountAddress } from '~/selectors/accountsController';
import { AccountInfo } from '../details/AccountInfo';
import { resetToWalletHome } from '../resetToWalletHome';
import { SuccessImportAccountIDs as ids } from '../testIds';

export function ImportPrivateKeySuccess() {
  const navigation = useNavigation<NavigationReference>();
  // No route parameter names the account, so the address follows the current selection. Without a
  // selected account the confirmation appears without the address box.
  const address = useSelector(selectSelectedInternalAccountAddress);
  return (
    <Screen
      testID={ids.CONTAINER}
      footer={
        <Button isFullWidth testID={ids.CLOSE_BUTTON} onPress={() => resetToWalletHome(navigation)}>
          {strings('import_private_key.done')}
        </Button>
      }
    >
      <PageTitle
        title={strings('import_private_key.success_title')}
        description={strings('import_private_key.not_in_phrase')}
      />
      {address ? <AccountInfo address={address} /> : null}
    </Screen>
  );
}
