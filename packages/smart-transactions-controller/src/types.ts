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

// Stored: never change a value.
export const SmartTransactionStatuses = {
  PENDING: 'pending',
  SUCCESS: 'success',
  REVERTED: 'reverted',
  CANCELLED: 'cancelled',
  /** The relay has stopped telling. */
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
  /** The wallet's records that it carries. */
  transactionIds: string[];
};

export type SmartTransactionsControllerState = {
  smartTransactionsState: {
    smartTransactions: Record<Hex, SmartTransaction[]>;
    /** By chain, as the relay said last. */
    livenessByChainId: Record<Hex, boolean>;
  };
};

/** In wei per gas, as decimal texts. */
export type SmartTransactionFee = { maxFeePerGas: string; maxPriorityFeePerGas: string };
export type SmartTransactionFees = { tradeTxFees: { fees: SmartTransactionFee[] } };

export type TradeTransaction = { from: Hex; to?: Hex; value?: Hex; data?: Hex; gas?: Hex; chainId: Hex };

export type SubmitSignedTransactionsRequest = {
  chainId: Hex;
  /** In their order: of each the forms with one nonce, of which the relay publishes one. */
  signedTransactions: Hex[][];
  /** Uses the nonce of a single transaction that has not come through. */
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
  /** In milliseconds. Also takes up again what an earlier run was following. */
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
