/*
 * Shows a danger button that opens the wallet reset confirmation. Nothing is erased here; pressing
 * the button only navigates.
 */
import { Button } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createForgotPasswordNavDetails } from '~/screens/Login';
import { Setting } from '../controls/Setting';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

/** Erases the wallet from this phone, after the confirmation that the login screen also uses. */
export function DeleteWalletSetting() {
  // The helper returns the complete argument list for navigate, hence the spread in the press
  // handler. isResetWallet is the parameter that tells the shared confirmation what it was opened
  // for.
  const { navigate } = useNavigation<NavigationReference>();
  return (
    <Setting
      title={strings('app_settings.delete_wallet_title')}
      description={strings('app_settings.delete_wallet_description')}
    >
      <Button
        isFullWidth
        variant="secondary"
        isDanger
        size="md"
        onPress={() => navigate(...createForgotPasswordNavDetails({ isResetWallet: true }))}
        testID={ids.DELETE_WALLET_BUTTON}
      >
        {strings('app_settings.delete_wallet_title')}
      </Button>
    </Setting>
  );
}
