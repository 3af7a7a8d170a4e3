import type { AreaRoutes } from './AreaRoutes';
import type { NestedTarget } from './index';

const names = {
  ACTIVITY_DETAILS: 'ActivityDetails',
  TRANSACTIONS_VIEW: 'TransactionsView',
  TRANSACTION_DETAILS: 'TransactionDetails',
  SHEET: {
    ACTIVITY_NETWORK_FILTER: 'SheetActivityNetworkFilter',
    ACTIVITY_TYPE_FILTER: 'SheetActivityTypeFilter',
    PERPS_ACTIVITY_FILTER: 'SheetPerpsActivityFilter',
    CANCEL_SPEEDUP: 'SheetCancelSpeedup',
    IMPORT_WALLET_TIP: 'SheetImportWalletTip',
    MULTICHAIN_TRANSACTION_DETAILS: 'SheetMultichainTransactionDetails',
    TRANSACTION_DETAILS: 'SheetTransactionDetails',
  },
} as const;

type Params = {
  [names.ACTIVITY_DETAILS]: { chainId?: string; txIdentifier: string; preloadKey?: string };
  [names.SHEET.ACTIVITY_NETWORK_FILTER]: { selected: string; onSelect(value: string): void };
  [names.SHEET.ACTIVITY_TYPE_FILTER]: { selected: string; onSelect(value: string): void };
  [names.SHEET.PERPS_ACTIVITY_FILTER]: { selected: string; onSelect(value: string): void };
  [names.SHEET.CANCEL_SPEEDUP]: { transactionId: string; isCancel: boolean };
  [names.SHEET.IMPORT_WALLET_TIP]: undefined;
  [names.SHEET.MULTICHAIN_TRANSACTION_DETAILS]: { chainId?: string; txIdentifier: string; preloadKey?: string };
  [names.SHEET.TRANSACTION_DETAILS]: { chainId?: string; txIdentifier: string; preloadKey?: string };
  [names.TRANSACTION_DETAILS]: { transactionId: string };
  [names.TRANSACTIONS_VIEW]:
    | NestedTarget
    | { redirectToOrders?: boolean; entryPoint?: string; initialTypeFilter?: string; initialPerpsFilter?: string }
    | undefined;
};

export const activityRouteNames: AreaRoutes<typeof names, Params> = { names };
