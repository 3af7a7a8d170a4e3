/*
 * Confirms that the vault was restored and sends the user to the login, where the password is
 * still needed.
 */
import { Button, ButtonSize } from '@nembra/design-system';
import { NoticeScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

export function WalletRestored() {
  // A reset instead of a push drops the recovery screens from the history, so the user cannot go
  // back into them.
  const goToLogin = () => NavigationHolder.navigation?.reset({ routes: [{ name: RouteNames.ONBOARDING.LOGIN }] });
  return (
    <NoticeScreen
      severity="success"
      title={strings('restore_wallet.restored_title')}
      description={strings('restore_wallet.restored_description')}
    >
      <Button size={ButtonSize.Lg} isFullWidth onPress={goToLogin}>
        {strings('restore_wallet.restored_action')}
      </Button>
    </NoticeScreen>
  );
}
