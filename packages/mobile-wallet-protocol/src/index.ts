/** Encrypted sessions with dapps and other wallets on another device, over a relay. */

export { answerCodeShare, type CodeProof, type PairedKeys } from './codeExchange';
export { type Content, type Offer, openContent, openOffer, sealContent, sealOffer } from './envelopes';
export { KeyManager } from './KeyManager';
export { SessionStore } from './SessionStore';
export { isPublicKey, isRelayChannel, isSessionId, isSessionRequest } from './sessionRequest';
export {
  type KeyManagerLike,
  type KeyPair,
  type Session,
  SessionError,
  type SessionErrorCode,
  type SessionKeyValueStore,
  type SessionRequest,
  type Transport,
  type WalletClientEvents,
} from './types';
export { WalletClient, type WalletClientOptions } from './WalletClient';
export { WebSocketTransport, type WebSocketTransportOptions } from './WebSocketTransport';
