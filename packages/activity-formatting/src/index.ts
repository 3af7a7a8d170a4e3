/** Turns transactions, orders and history into the items of Activity. */

export { ActivityReader, type ActivitySources, type ActivitySubject, type ActivityWindow } from './ActivityReader';
export {
  addTokenAmounts,
  applyDisplaySign,
  formatTokenDisplayAmount,
  getDisplaySignPrefix,
  getHumanReadableTokenAmount,
} from './amounts';
export { type AccountHistory, withNewestPage, withOlderPage } from './api/history';
export { mapApiTransaction } from './api/mapApiTransaction';
export { isSpendingCapKind, isUnlimitedApprovalAmount, withApprovalCall } from './approvals';
export {
  type ChainRecord,
  getChainById,
  getChainByName,
  getChainByNetworkId,
  getChainByShortName,
  rawChainData,
} from './chains';
export { createFormatters, type Formatters } from './createFormatters';
export { getLocalActivityFees } from './fees';
export {
  type ChainRates,
  feeToFiatNumber,
  feeToTokenAmount,
  getActivityTokenAddress,
  getMarketPrice,
  isResourceFee,
  tokenToFiatNumber,
} from './fiat';
export { getLabelKeys } from './getLabelKeys';
export { getGroupedActivityListItemKey, groupActivityListItems } from './groupActivityListItems';
export { describeNativeAsset, getKnownTokenMetadata, isNativeAssetId, PREDICTIONS_DOLLAR } from './knownTokens';
export { findReceivedTokens } from './local/findReceivedTokens';
export {
  buildTransactionGroup,
  computeIsEarliestNonce,
  getTransactionGroupKey,
  isCancellation,
  wasCancelTooLate,
} from './local/groups';
export { mapLocalTransaction } from './local/mapLocalTransaction';
export { hasMovedNothing } from './local/readSentAmount';
export { toActivityStatus } from './local/status';
export { TransactionGroupIndex } from './local/TransactionGroupIndex';
export { mapKeyringTransaction, toSmallestUnits } from './mapKeyringTransaction';
export { mergeActivityItems, shouldPreferLocalActivityItem } from './mergeActivityItems';
export {
  activityMatchesAssetId,
  getActivityFromTo,
  getActivityTokens,
  getActivityValue,
  getLocalGroup,
  getMainToken,
  isUnacknowledged,
} from './readers';
export { findTrades, isTradeUnderWay, type TradeHistory } from './trades';
export {
  type ActivityData,
  type ActivityDirection,
  type ActivityFee,
  type ActivityItem,
  type ActivityKind,
  type ActivityRaw,
  type ActivityStatus,
  type ActivityTokenAmount,
  GAS_FEE_SPONSORED,
  type GroupedActivityListItem,
  isPerpsOrderKind,
  type LocalTransactionGroup,
  PERPS_ORDER_KINDS,
  type PerpsActivityKind,
  type TokenMetadata,
} from './types';
export { readWholeNumber } from './values';
