export { eraseRelay, openRelay, type Relay } from './openRelay';
export { SessionBridge, type SessionBridgeOptions } from './SessionBridge';
