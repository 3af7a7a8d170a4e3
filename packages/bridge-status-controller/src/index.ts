/** Submits the chosen quote of a swap or bridge, and follows the trade to its end. */

export {
  BridgeStatusController,
  type BridgeStatusControllerOptions,
  DEFAULT_BRIDGE_STATUS_CONTROLLER_STATE,
} from './BridgeStatusController';
export {
  ALLOWED_FEATURE_IDS_FOR_STATUS_EVENTS,
  BRIDGE_STATUS_CONTROLLER_NAME,
  BridgeClientId,
  BridgeId,
  BridgeStatusAction,
  DEFAULT_MAX_PENDING_HISTORY_ITEM_AGE_MS,
  MAX_ATTEMPTS,
  PollingStatus,
  REFRESH_INTERVAL_MS,
  SubmitStep,
} from './constants';
export { findBridgeHistoryItem, getBatchSellHistoryItemsForTxHash } from './history';
export type { SubmittedTrade } from './submission';
export type {
  BridgeHistoryItem,
  BridgeStatusControllerActions,
  BridgeStatusControllerEvents,
  BridgeStatusControllerMessenger,
  BridgeStatusControllerState,
} from './types';
export { UncertainTradeError } from './UncertainTradeError';
