import { KestlyticsEvents } from '~/core/Analytics';
import { Authentication } from '~/core/Authentication';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';

export function askToLock(): void {
  showAlert({
    title: strings('drawer.lock_title'),
    cancelable: false,
    buttons: [
      { text: strings('drawer.lock_cancel'), style: 'cancel' },
      { text: strings('drawer.lock_ok'), onPress: lock },
    ],
  });
}

async function lock(): Promise<void> {
  analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.NAVIGATION_TAPS_LOGOUT).build());
  try {
    // The fingerprint goes on working. "Remember me" would open the wallet to whoever restarts the app.
    await Authentication.lockApp({ reset: false, allowRememberMe: false, locked: true });
  } catch (error) {
    AppLogger.error(error, 'The wallet could not be locked');
  }
}
