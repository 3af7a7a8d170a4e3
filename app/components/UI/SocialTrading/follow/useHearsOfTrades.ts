import { useSelector } from 'react-redux';
import { areTradingSignalsChannelsEnabled, useNotificationPreferences } from '~/components/UI/TradingSignals';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';

/** Whether the trades of followed traders reach the user by any way. Nothing while that is not known. */
export function useHearsOfTrades(): boolean | undefined {
  const isNotifying = useSelector(selectIsNembraNotificationsEnabled);
  const preferences = useNotificationPreferences();
  if (!isNotifying) return false;
  return preferences.isLoading ? undefined : areTradingSignalsChannelsEnabled(preferences);
}
