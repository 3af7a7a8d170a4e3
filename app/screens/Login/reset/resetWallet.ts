import { KestlyticsEvents } from '~/core/Analytics';
import { Authentication } from '~/core/Authentication';
import { webViews } from '~/platform/web-view';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';

/** Erases the wallet from this phone. Rejects only if its keys are still there. */
export async function resetWallet(): Promise<void> {
  // Not awaited: a phone without a working web view never answers.
  webViews.clearCookies?.().catch((error) => AppLogger.error(error, 'The cookies could not be cleared'));
  await Authentication.deleteWallet();
  try {
    analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.RESET_WALLET_CONFIRMED).build());
  } catch (error) {
    AppLogger.error(error, 'The reset of the wallet could not be tracked');
  }
}
