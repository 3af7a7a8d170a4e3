export { createMobileClientConfig } from './createMobileClientConfig';
export { createMobileInfrastructure } from './createMobileInfrastructure';
export { PerpsCacheInvalidator } from './PerpsCacheInvalidator';
export { getStreamManagerInstance, type PerpsStreams, setStreamManagerInstance } from './streamManager';
export { getTerminalGlobalSnapshotUrl, resolveTerminalApiUrl } from './terminalAddresses';
