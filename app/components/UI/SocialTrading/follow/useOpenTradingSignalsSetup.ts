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
 * Offers the set-up at a follow while no signal would reach the user. It then takes charge of the follow, which goes out
 * at once: however the sheet is left, also by the lock, it is not lost.
 */
export function useOpenTradingSignalsSetup() {
  const navigation = useNavigation<NavigationReference>();
  const { preferences } = useNotificationStoragePreferences();
  const channels = useNotificationPreferences();
  return (action: () => Promise<void>): boolean => {
    // Before notifications were ever on there is nothing to choose among.
    if (!preferences || !areTradingSignalsChannelsDisabled(channels)) return false;
    void action();
    navigateWithDetails(navigation, createTradingSignalsSetupNavigationDetails());
    return true;
  };
}
