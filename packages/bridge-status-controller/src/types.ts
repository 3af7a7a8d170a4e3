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
  /** On the destination chain. */
  recipient?: string;
  /** What the recipient had there before, by which an arrival is known that no hash names. */
  recipientHad?: BalanceNote;
  /** Of the trade's record; of a trade outside the EVM the source hash. */
  txMetaId?: string;
  /** Of the record that the item was first tied to. */
  originalTransactionId?: string;
  actionId: string;
  /** The trade goes out in this batch; of several trades in one batch `batchIndex` tells which. */
  batchId?: Hex;
  batchIndex?: number;
  /** What the gas of the whole batch has cost, taken out of what it brought. Only the first trade of a batch has it. */
  proceedsFee?: { amount: string; asset: Pick<Quote['destAsset'], 'assetId' | 'decimals' | 'symbol'> };
  featureId?: FeatureId;
  startTime: number;
  completionTime?: number;
  attempts?: { counter: number };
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
  /** What the back end is to be told; kept beside the state, which moves on to its end. */
  backendStatus: QuoteStatusBackendValues;
  startTime: number;
};

export type BridgeStatusControllerState = {
  txHistory: Record<string, BridgeHistoryItem>;
  /** By the id of the trade's record. */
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
  | NetworkControllerActions
  | RemoteFeatureFlagControllerActions
  | TransactionControllerActions,
  BridgeControllerEvents | BridgeStatusControllerEvents | TransactionControllerEvents
>;
