import { PREVIOUS_SCREEN, PROTECT } from '~/constants/onboarding';
import { KestlyticsEvents } from '~/core/Analytics';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { AnalyticsEventBuilder } from '~/util/analytics';
import { trackOnboarding } from '../tracking/trackOnboarding';

/** Follows a reminder. It never leads to the choice of a password, which would make a new wallet. */
export function openBackup({ navigate }: NavigationReference): void {
  navigate('SetPasswordFlow', { screen: 'AccountBackupStep1', params: { [PREVIOUS_SCREEN]: PROTECT } });
  const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.WALLET_SECURITY_PROTECT_ENGAGED);
  trackOnboarding(event.addProperties({ wallet_protection_required: true, source: 'Modal' }).build());
}
