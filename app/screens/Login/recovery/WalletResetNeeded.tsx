/*
 * Offers two ways on after a failed restoration: another attempt with the backup, or erasing the
 * wallet. The first goes back to the restore screen, which returns here if it fails again; the
 * second opens the sheet that erases the wallet after a confirmation.
 */
import { Button, ButtonSize } from '@nembra/design-system';
import { StackActions, useNavigation } from '@react-navigation/native';
import { NoticeScreen } from '~/components/UI/NoticeScreen';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useAnalytics } from '~/util/analytics';
import { generateDeviceAnalyticsMetaData } from '~/util/metrics';
import { createForgotPasswordNavDetails } from '../reset/navigationDetails';
import { createRestoreWalletNavDetails } from './navigationDetails';

/** Shown when the backup cannot be used: only the recovery phrase can restore the wallet. */
export function WalletResetNeeded() {
  const navigation = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();

  // Records the press, then swaps this screen for the restore screen. Since that one replaces
  // itself too, repeated attempts do not pile up in the history.
  function tryAgain(): void {
    const event = createEventBuilder(KestlyticsEvents.VAULT_CORRUPTION_WALLET_RESET_NEEDED_TRY_AGAIN_BUTTON_PRESSED);
    trackEvent(event.addProperties(generateDeviceAnalyticsMetaData()).build());
    const restore = createRestoreWalletNavDetails({ previousScreen: RouteNames.VAULT_RECOVERY.WALLET_RESET_NEEDED });
    navigation.dispatch(StackActions.replace(...restore));
  }

  // `isResetWallet` makes the sheet start at its last question. It is opened with `navigate`, so
  // this screen stays beneath it and cancelling leads back here.
  return (
    <NoticeScreen
      severity="danger"
      title={strings('restore_wallet.reset_title')}
      description={strings('restore_wallet.reset_description')}
    >
      <Button size={ButtonSize.Lg} isFullWidth onPress={tryAgain}>
        {strings('restore_wallet.try_again')}
      </Button>
      <Button
        size={ButtonSize.Lg}
        variant="secondary"
        isDanger
        isFullWidth
        onPress={() => navigation.navigate(...createForgotPasswordNavDetails({ isResetWallet: true }))}
      >
        {strings('login.reset_wallet')}
      </Button>
    </NoticeScreen>
  );
}
