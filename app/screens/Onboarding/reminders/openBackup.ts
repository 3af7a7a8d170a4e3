import { PREVIOUS_SCREEN, PROTECT } from '~/constants/onboarding';
import { KestlyticsEvents } from '~/core/Analytics';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { AnalyticsEventBuilder } from '~/util/analytics';
import { trackOnboarding } from '../tracking/trackOnboarding';

/** Opens the backup from a reminder. It never opens the password step, which would create a new wallet. */
export function openBackup({ navigate }: NavigationReference): void {
  const params = { screen: 'AccountBackupStep1', params: { [PREVIOUS_SCREEN]: PROTECT } };
  // Navigates through the main flow, because the sheet is outside the navigator that contains the backup.
  navigate(RouteNames.MAIN_FLOW, { screen: 'SetPasswordFlow', params }, { pop: true });
  const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.WALLET_SECURITY_PROTECT_ENGAGED);
  trackOnboarding(event.addProperties({ wallet_protection_required: true, source: 'Modal' }).build());
}
