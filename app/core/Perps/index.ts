export {
  PERPS_CONNECTION_SOURCE,
  type PerpsConnectionSource,
  type PerpsConnectionState,
  type PerpsConnectOptions,
  type PerpsLineState,
} from './connection/types';
export { createMobileClientConfig } from './createMobileClientConfig';
export { createMobileInfrastructure } from './createMobileInfrastructure';
export { findLostDeposit } from './findLostDeposit';
export { getAggregatedOrderBookConnection } from './getAggregatedOrderBookConnection';
export { getPerpsAddress, getPerpsController } from './getPerpsAccount';
export { getStreamManagerInstance, PerpsConnectionManager } from './live';
export { PerpsCacheInvalidator } from './PerpsCacheInvalidator';
export {
  enrichWithPerpsMode,
  getPerpsModeAnalyticsProperties,
  PERPS_MODE_ANALYTICS_PROPERTY,
} from './perpsModeAnalytics';
export type { PerpsStreamManager } from './streams/PerpsStreamManager';
export { toAccountScope, toMarketScope } from './streams/scopes';
export type { PriceMap, PriceUpdate, TopOfBook } from './streams/types';
export { getTerminalGlobalSnapshotUrl, resolveTerminalApiUrl } from './terminalAddresses';
export {
  buildPerpsCufStartTags,
  PERPS_CUF_BOUNDARY,
  PERPS_CUF_END_REASON,
  PERPS_CUF_TAG,
  PERPS_CUF_VARIANT,
} from './traces/cufTags';
export {
  acceptPerpsCufRequest,
  armPerpsPlaceOrderCuf,
  clearPendingPerpsCufTraces,
  endPerpsCufRequestAfter,
  endPerpsCufTrace,
  PERPS_CUF_STREAM_TIMEOUT_MS,
  startPerpsCufTrace,
  waitForPerpsPlaceOrderPositionRendered,
  watchPerpsCufOrderAbsent,
  watchPerpsCufOrderPresentOrFilled,
  watchPerpsCufOrderPriceUpdated,
  watchPerpsCufPositionClosed,
  watchPerpsCufTpslChanged,
} from './traces/cufTraces';
export {
  cancelPerpsForegroundSpan,
  settlePerpsForegroundOnSpan,
  startPerpsForegroundSpan,
} from './traces/foregroundSpan';
