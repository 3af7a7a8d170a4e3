import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  Messenger,
} from '@nembra/controller-host';
import type { Hex, Json } from '@nembra/primitives';
import type { BearerTokenAction } from '@nembra/vigilo-api-service';

export const ClientId = { Mobile: 'mobile' } as const;
export type ClientId = (typeof ClientId)[keyof typeof ClientId];

// These values are stored: never change one.
export const SmartTransactionStatuses = {
  PENDING: 'pending',
  SUCCESS: 'success',
  REVERTED: 'reverted',
  CANCELLED: 'cancelled',
  /** The relay no longer reports a status. */
  UNKNOWN: 'unknown',
} as const;
export type SmartTransactionStatuses = (typeof SmartTransactionStatuses)[keyof typeof SmartTransactionStatuses];

export type SmartTransactionUpdate = {
  uuid: string;
  status: SmartTransactionStatuses;
  statusMetadata: { minedHash?: Hex };
};

export type SmartTransaction = SmartTransactionUpdate & {
  chainId: Hex;
  /** In milliseconds. */
  creationTime: number;
  /** The ids of the wallet's transactions that it contains. */
  transactionIds: string[];
};

export type SmartTransactionsControllerState = {
  smartTransactionsState: {
    smartTransactions: Record<Hex, SmartTransaction[]>;
    /** The relay's last reported status, by chain. */
    livenessByChainId: Record<Hex, boolean>;
  };
};

/** In wei per gas, as decimal strings. */
export type SmartTransactionFee = { maxFeePerGas: string; maxPriorityFeePerGas: string };
export type SmartTransactionFees = { tradeTxFees: { fees: SmartTransactionFee[] } };

export type TradeTransaction = { from: Hex; to?: Hex; value?: Hex; data?: Hex; gas?: Hex; chainId: Hex };

export type SubmitSignedTransactionsRequest = {
  chainId: Hex;
  /** One list for each transaction, in order: its versions share a nonce, and the relay publishes one of them. */
  signedTransactions: Hex[][];
  /** Replaces a single transaction that was not included, by using its nonce. */
  signedCanceledTransaction?: Hex;
  transactionIds: string[];
};
export type SubmitSignedTransactionsResponse = { uuid: string; txHash?: Hex; txHashes?: Hex[] };

export type SmartTransactionsControllerMethods = {
  getFees(
    tradeTx: TradeTransaction,
    approvalTx?: TradeTransaction,
    options?: { networkClientId?: string },
  ): Promise<SmartTransactionFees>;
  /** In milliseconds. This also continues polling for transactions of an earlier run. */
  setStatusRefreshInterval(interval: number): void;
  submitSignedTransactions(request: SubmitSignedTransactionsRequest): Promise<SubmitSignedTransactionsResponse>;
  fetchLiveness(request: { chainId: Hex }): Promise<boolean>;
};

export type SmartTransactionsControllerActions =
  | ControllerGetStateAction<'SmartTransactionsController', SmartTransactionsControllerState>
  | ActionsOf<'SmartTransactionsController', SmartTransactionsControllerMethods>;
export type SmartTransactionsControllerEvents =
  | ControllerStateChangeEvent<'SmartTransactionsController', SmartTransactionsControllerState>
  | EventsOf<'SmartTransactionsController', { smartTransaction: [update: SmartTransactionUpdate] }>;

export type SmartTransactionsControllerMessenger = Messenger<
  'SmartTransactionsController',
  SmartTransactionsControllerActions | BearerTokenAction,
  SmartTransactionsControllerEvents
>;

export type SmartTransactionEvent = {
  event: { category: string };
  properties: Record<string, Json>;
  sensitiveProperties?: Record<string, Json>;
};
