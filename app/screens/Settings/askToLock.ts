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
    // Biometric unlock stays on. "Remember me" is turned off, or anybody could open the wallet by restarting the app.
    await Authentication.lockApp({ reset: false, allowRememberMe: false, locked: true });
  } catch (error) {
    AppLogger.error(error, 'The wallet could not be locked');
  }
}
