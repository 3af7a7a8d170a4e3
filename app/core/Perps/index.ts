export { createMobileClientConfig } from './createMobileClientConfig';
export { createMobileInfrastructure } from './createMobileInfrastructure';
export { findLostDeposit } from './findLostDeposit';
export { PerpsCacheInvalidator } from './PerpsCacheInvalidator';
export {
  enrichWithPerpsMode,
  getPerpsModeAnalyticsProperties,
  PERPS_MODE_ANALYTICS_PROPERTY,
} from './perpsModeAnalytics';
export { getStreamManagerInstance, type PerpsStreams, setStreamManagerInstance } from './streamManager';
export { getTerminalGlobalSnapshotUrl, resolveTerminalApiUrl } from './terminalAddresses';
