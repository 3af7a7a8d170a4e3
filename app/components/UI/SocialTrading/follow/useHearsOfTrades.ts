import { NOTIFICATION_SECTIONS } from '@nembra/notification-services-controller';
import { useSelector } from 'react-redux';
import { areTradingSignalsChannelsEnabled } from '~/components/UI/TradingSignals';
import { useNotificationStoragePreferences } from '~/hooks/notifications/useNotificationStoragePreferences';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';

/** Whether any channel notifies the user of followed traders' trades. Undefined while the settings cannot be read. */
export function useHearsOfTrades(): boolean | undefined {
  const isNotifying = useSelector(selectIsNembraNotificationsEnabled);
  const { preferences, getSectionChannels } = useNotificationStoragePreferences();
  if (!isNotifying) return false;
  return preferences
    ? areTradingSignalsChannelsEnabled(getSectionChannels(NOTIFICATION_SECTIONS.SOCIAL_AI))
    : undefined;
}
