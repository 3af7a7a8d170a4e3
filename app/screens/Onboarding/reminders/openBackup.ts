import { PREVIOUS_SCREEN, PROTECT } from '~/constants/onboarding';
import { KestlyticsEvents } from '~/core/Analytics';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { AnalyticsEventBuilder } from '~/util/analytics';
import { trackOnboarding } from '../tracking/trackOnboarding';

/** Follows a reminder. It never leads to the choice of a password, which would make a new wallet. */
export function openBackup({ navigate }: NavigationReference): void {
  const params = { screen: 'AccountBackupStep1', params: { [PREVIOUS_SCREEN]: PROTECT } };
  // By way of the main screen: the sheet stands outside of the stack that holds the backup.
  navigate(RouteNames.MAIN_FLOW, { screen: 'SetPasswordFlow', params }, { pop: true });
  const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.WALLET_SECURITY_PROTECT_ENGAGED);
  trackOnboarding(event.addProperties({ wallet_protection_required: true, source: 'Modal' }).build());
}
