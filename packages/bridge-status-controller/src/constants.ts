import { FeatureId } from '@nembra/bridge-controller';

export const BRIDGE_STATUS_CONTROLLER_NAME = 'BridgeStatusController';

export const REFRESH_INTERVAL_MS = 10_000;
/** After this many failed requests in a row, polling stops until the user or the next start of the app resumes it. */
export const MAX_ATTEMPTS = 7;
/** Older transfers are polled only once after each unlock. They stay pending until an end is reported. */
export const DEFAULT_MAX_PENDING_HISTORY_ITEM_AGE_MS = 48 * 60 * 60 * 1000;

/** The features whose finished trades are reported to analytics. */
export const ALLOWED_FEATURE_IDS_FOR_STATUS_EVENTS: readonly FeatureId[] = [
  FeatureId.QUICK_BUY_FOLLOW_TRADING,
  FeatureId.QUICK_BUY_TOKEN_DETAILS,
  FeatureId.QUICK_BUY_EXPLORE,
  FeatureId.UNIFIED_SWAP_BRIDGE,
  FeatureId.BATCH_SELL,
];

export const BridgeClientId = { EXTENSION: 'extension', MOBILE: 'mobile' } as const;

export const BridgeId = {
  HOP: 'hop',
  CELER: 'celer',
  CELERCIRCLE: 'celercircle',
  CONNEXT: 'connext',
  POLYGON: 'polygon',
  AVALANCHE: 'avalanche',
  MULTICHAIN: 'multichain',
  AXELAR: 'axelar',
  ACROSS: 'across',
  STARGATE: 'stargate',
  RELAY: 'relay',
  MAYAN: 'mayan',
} as const;

export const BridgeStatusAction = {
  StartPollingForBridgeTxStatus: 'StartPollingForBridgeTxStatus',
  WipeBridgeStatus: 'WipeBridgeStatus',
  GetState: 'GetState',
  ResetState: 'ResetState',
  SubmitTx: 'SubmitTx',
  SubmitIntent: 'SubmitIntent',
  RestartPollingForFailedAttempts: 'RestartPollingForFailedAttempts',
  GetBridgeHistoryItemByTxMetaId: 'GetBridgeHistoryItemByTxMetaId',
} as const;

export const SubmitStep = {
  AddHistoryItem: 'addHistoryItem',
  RekeyHistoryItem: 'rekeyHistoryItem',
  StartPolling: 'startPolling',
  PublishCompletedEvent: 'publishCompletedEvent',
  SetTradeMeta: 'setTradeMeta',
  UpdateBatchTransactions: 'updateBatchTransactions',
} as const;

export const PollingStatus = {
  ManuallyRestarted: 'manually_restarted',
  MaxPollingReached: 'max_polling_reached',
} as const;

export const TraceName = {
  BridgeTransactionApprovalCompleted: 'Bridge Transaction Approval Completed',
  BridgeTransactionCompleted: 'Bridge Transaction Completed',
  SwapTransactionApprovalCompleted: 'Swap Transaction Approval Completed',
  SwapTransactionCompleted: 'Swap Transaction Completed',
} as const;
