import { RouteNames } from '~/navigation/routes';
import { createStack, passParams, type ScreenTable } from '~/util/navigation/createStack';
import { ActivityDetails, BridgeTransactionDetails, TransactionDetails } from './details/ActivityDetails';
import { ActivityNetworkFilterSheet } from './filters/ActivityNetworkFilterSheet';
import { ActivityTypeFilterSheet } from './filters/ActivityTypeFilterSheet';
import { PerpsActivityFilterSheet } from './filters/PerpsActivityFilterSheet';
import { ImportWalletTipBottomSheet } from './older/ImportWalletTipBottomSheet';
import { TransactionDetailsSheet } from './older/TransactionDetailsSheet';
import { CancelSpeedupModal } from './replace/CancelSpeedupModal';
import { TransactionsView } from './TransactionsView';

export const ActivityTab = createStack({
  [RouteNames.TRANSACTIONS_VIEW]: { getComponent: () => TransactionsView, initialParams: passParams },
});

export const ACTIVITY_SCREENS: ScreenTable = {
  [RouteNames.ACTIVITY_DETAILS]: { getComponent: () => ActivityDetails },
  [RouteNames.TRANSACTION_DETAILS]: { getComponent: () => TransactionDetails },
};

/** These screens are part of the swap navigator. */
export const TRADE_DETAILS_SCREENS: ScreenTable = {
  [RouteNames.BRIDGE.BRIDGE_TRANSACTION_DETAILS]: { getComponent: () => BridgeTransactionDetails },
};

export const ACTIVITY_SHEETS: ScreenTable = {
  [RouteNames.SHEET.ACTIVITY_NETWORK_FILTER]: { getComponent: () => ActivityNetworkFilterSheet },
  [RouteNames.SHEET.ACTIVITY_TYPE_FILTER]: { getComponent: () => ActivityTypeFilterSheet },
  [RouteNames.SHEET.PERPS_ACTIVITY_FILTER]: { getComponent: () => PerpsActivityFilterSheet },
  [RouteNames.SHEET.CANCEL_SPEEDUP]: { getComponent: () => CancelSpeedupModal },
  [RouteNames.SHEET.IMPORT_WALLET_TIP]: { getComponent: () => ImportWalletTipBottomSheet },
  [RouteNames.SHEET.MULTICHAIN_TRANSACTION_DETAILS]: { getComponent: () => TransactionDetailsSheet },
  [RouteNames.SHEET.TRANSACTION_DETAILS]: { getComponent: () => TransactionDetailsSheet },
};
