import { Button, ButtonSize } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { RecoveryPage } from './RecoveryPage';

export function WalletRestored() {
  const goToLogin = () => NavigationHolder.navigation?.reset({ routes: [{ name: RouteNames.ONBOARDING.LOGIN }] });
  return (
    <RecoveryPage
      severity="success"
      title={strings('restore_wallet.restored_title')}
      description={strings('restore_wallet.restored_description')}
    >
      <Button size={ButtonSize.Lg} isFullWidth onPress={goToLogin}>
        {strings('restore_wallet.restored_action')}
      </Button>
    </RecoveryPage>
  );
}
