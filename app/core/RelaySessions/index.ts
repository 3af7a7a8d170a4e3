export { eraseRelay, hasRelay, openRelay, type Relay } from './openRelay';
export { SessionBridge, type SessionBridgeOptions } from './SessionBridge';
export { showConnectionError } from './showConnectionError';
