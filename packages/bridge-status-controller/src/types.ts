import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type {
  BridgeControllerActions,
  BridgeControllerEvents,
  FeatureId,
  Quote,
  QuoteStatusBackendValues,
  StatusResponse,
} from '@nembra/bridge-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import type { MultichainTransactionsControllerActions } from '@nembra/multichain-transactions-controller';
import type { BalanceNote, NetworkControllerActions } from '@nembra/network-controller';
import type { CaipAssetType, Hex } from '@nembra/primitives';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import type { RemoteFeatureFlagControllerActions } from '@nembra/remote-feature-flag-controller';
import type { TransactionControllerActions, TransactionControllerEvents } from '@nembra/transaction-controller';
import type { QuoteStatusState } from './quoteStatus/states';

/** One submitted trade. */
export type BridgeHistoryItem = {
  quote: Quote;
  quoteId?: string;
  status: StatusResponse;
  account: string;
  /** The receiver on the destination chain. */
  recipient?: string;
  /** The recipient's balance there before the trade, to recognise an arrival whose hash is unknown. */
  recipientHad?: BalanceNote;
  /** The id of the trade's record; on a non-EVM chain, the source hash. */
  txMetaId?: string;
  /** The id of the first record that the item belonged to. */
  originalTransactionId?: string;
  actionId: string;
  /** The batch that contains the trade; `batchIndex` is the trade's place in it. */
  batchId?: Hex;
  batchIndex?: number;
  /** The gas fee of the whole batch, deducted from its proceeds. Set only on the first trade of a batch. */
  proceedsFee?: { amount: string; asset: Pick<Quote['destAsset'], 'assetId' | 'decimals' | 'symbol'> };
  featureId?: FeatureId;
  startTime: number;
  completionTime?: number;
  attempts?: { counter: number };
  /** When the service first reported the trade as failed. The chains have some time to show another result. */
  reportedFailedAt?: number;
  pricingData?: {
    amountSentInUsd?: string;
    quotedGasInUsd?: string;
    quotedGasAmount?: string;
    quotedReturnInUsd?: string;
  };
  slippagePercentage?: number;
  isStxEnabled?: boolean;
  estimatedProcessingTimeInSeconds?: number;
  tokenSecurityTypeDestination?: string | null;
  hasApprovalTx?: boolean;
  approvalTxId?: string;
  /** A signed order that others fill. */
  intentOrder?: { id: Hex; protocol: string; validTo: number };
  location?: string;
  abTests?: Record<string, string>;
  activeAbTests?: { key: string; value: string }[];
};

export type QuoteStatusRecord = {
  quoteId: string;
  srcChainId: number;
  srcTxHash?: string;
  state: QuoteStatusState;
  acknowledgedState?: QuoteStatusState;
  /** The result to report. It is separate from the state, which moves on to `Completed`. */
  backendStatus: QuoteStatusBackendValues;
  startTime: number;
};

export type BridgeStatusControllerState = {
  txHistory: Record<string, BridgeHistoryItem>;
  /** By the id of the trade's record. If a batch has sold several tokens, only its first quote has this key. */
  quoteUpdateStatusStore: Record<string, QuoteStatusRecord>;
};

export type BridgeStatusControllerActions =
  | ControllerGetStateAction<'BridgeStatusController', BridgeStatusControllerState>
  | ActionsOf<
      'BridgeStatusController',
      { getBridgeHistoryItemByTxMetaId(txMetaId: string): BridgeHistoryItem | undefined }
    >;

export type BridgeStatusControllerEvents =
  | ControllerStateChangeEvent<'BridgeStatusController', BridgeStatusControllerState>
  | EventsOf<'BridgeStatusController', { destinationTransactionCompleted: [assetId: CaipAssetType] }>;

export type BridgeStatusControllerMessenger = Messenger<
  'BridgeStatusController',
  | BridgeStatusControllerActions
  | AccountsControllerActions
  | AuthenticationControllerActions
  | BridgeControllerActions
  | KeyringControllerActions
  | MoxelControllerActions
  | MultichainTransactionsControllerActions
  | NetworkControllerActions
  | RemoteFeatureFlagControllerActions
  | TransactionControllerActions,
  BridgeControllerEvents | BridgeStatusControllerEvents | TransactionControllerEvents
>;
