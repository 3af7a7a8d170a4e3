export { endStrays } from './endStrays';
export { eraseRelay, hasRelay, openRelay, type Relay } from './openRelay';
export { recallAnswer } from './recallAnswer';
export { isProviderMessage, SessionBridge, type SessionBridgeOptions } from './SessionBridge';
export { showConnectionError } from './showConnectionError';
