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

let pending: (() => Promise<void>) | undefined;

/** Runs the follow that waits for the sheet, once. */
export function runPendingFollow(): void {
  const action = pending;
  pending = undefined;
  void action?.();
}

/** Offers the set-up at a follow while no signal would reach the user. It then takes charge of the follow. */
export function useOpenTradingSignalsSetup() {
  const navigation = useNavigation<NavigationReference>();
  const { preferences } = useNotificationStoragePreferences();
  const channels = useNotificationPreferences();
  return (action: () => Promise<void>): boolean => {
    // Before notifications were ever on there is nothing to choose among.
    if (!preferences || !areTradingSignalsChannelsDisabled(channels)) return false;
    runPendingFollow();
    pending = action;
    navigateWithDetails(navigation, createTradingSignalsSetupNavigationDetails());
    return true;
  };
}
