import { RouteNames } from '~/navigation/routes';
import { createStack, passParams, type ScreenTable } from '~/util/navigation/createStack';
import { ActivityView } from './ActivityView';
import { ActivityDetails, BridgeTransactionDetails } from './details/ActivityDetails';
import { ActivityNetworkFilterSheet } from './filters/ActivityNetworkFilterSheet';
import { ActivityTypeFilterSheet } from './filters/ActivityTypeFilterSheet';
import { PerpsActivityFilterSheet } from './filters/PerpsActivityFilterSheet';
import { CancelSpeedupModal } from './replace/CancelSpeedupModal';

export const ActivityTab = createStack({
  [RouteNames.TRANSACTIONS_VIEW]: { getComponent: () => ActivityView, initialParams: passParams },
});

export const ACTIVITY_SCREENS: ScreenTable = {
  [RouteNames.ACTIVITY_DETAILS]: { getComponent: () => ActivityDetails },
};

/** Joins the stack of the swap screens. */
export const TRADE_DETAILS_SCREENS: ScreenTable = {
  [RouteNames.BRIDGE.BRIDGE_TRANSACTION_DETAILS]: { getComponent: () => BridgeTransactionDetails },
};

export const ACTIVITY_SHEETS: ScreenTable = {
  [RouteNames.SHEET.ACTIVITY_NETWORK_FILTER]: { getComponent: () => ActivityNetworkFilterSheet },
  [RouteNames.SHEET.ACTIVITY_TYPE_FILTER]: { getComponent: () => ActivityTypeFilterSheet },
  [RouteNames.SHEET.PERPS_ACTIVITY_FILTER]: { getComponent: () => PerpsActivityFilterSheet },
  [RouteNames.SHEET.CANCEL_SPEEDUP]: { getComponent: () => CancelSpeedupModal },
};
