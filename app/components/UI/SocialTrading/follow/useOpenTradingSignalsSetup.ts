import { useNavigation } from '@react-navigation/native';
import { areTradingSignalsChannelsDisabled, useNotificationPreferences } from '~/components/UI/TradingSignals';
import { useNotificationStoragePreferences } from '~/hooks/notifications/useNotificationStoragePreferences';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails, navigateWithDetails } from '~/util/navigation/navUtils';

const { MODAL, SHEET } = RouteNames;

export const createTradingSignalsSetupNavigationDetails = createNavigationDetails(
  MODAL.ROOT_MODAL_FLOW,
  SHEET.TRADING_SIGNALS_SETUP,
);

/**
 * Opens the notification set-up when the user follows a trader but all signals are off. It also runs the follow
 * `action`, at once, so that it is not lost when the sheet closes or the wallet locks.
 */
export function useOpenTradingSignalsSetup() {
  const navigation = useNavigation<NavigationReference>();
  const { preferences } = useNotificationStoragePreferences();
  const channels = useNotificationPreferences();
  return (action: () => Promise<void>): boolean => {
    // If notifications have never been on, there are no channels to choose.
    if (!preferences || !areTradingSignalsChannelsDisabled(channels)) return false;
    void action();
    navigateWithDetails(navigation, createTradingSignalsSetupNavigationDetails());
    return true;
  };
}
