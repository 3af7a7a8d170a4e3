import { NOTIFICATION_SECTIONS } from '@nembra/notification-services-controller';
import { useSelector } from 'react-redux';
import { areTradingSignalsChannelsEnabled } from '~/components/UI/TradingSignals';
import { useNotificationStoragePreferences } from '~/hooks/notifications/useNotificationStoragePreferences';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';

/** Whether the trades of followed traders reach the user by any way. Nothing while that cannot be read. */
export function useHearsOfTrades(): boolean | undefined {
  const isNotifying = useSelector(selectIsNembraNotificationsEnabled);
  const { preferences, getSectionChannels } = useNotificationStoragePreferences();
  if (!isNotifying) return false;
  return preferences
    ? areTradingSignalsChannelsEnabled(getSectionChannels(NOTIFICATION_SECTIONS.SOCIAL_AI))
    : undefined;
}
