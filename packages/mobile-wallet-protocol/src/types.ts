import type { Json } from '@nembra/primitives';

/** The storage of a session or transport. The one for sessions must be encrypted. */
export type SessionKeyValueStore = {
  get(key: string): Promise<string | undefined>;
  set(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
};

/** The content of a link or QR code that a wallet answers. */
export type SessionRequest = {
  /** A UUID, which is also the session's id. */
  id: string;
  /** The mailbox where the other side waits for the wallet's offer. */
  channel: string;
  /** The other side's compressed secp256k1 key. */
  publicKeyB64: string;
  /** Anyone who has seen the QR code of an untrusted request could answer it, so the user confirms a one-time code. */
  mode: 'trusted' | 'untrusted';
  expiresAt: number;
};

/** An open session, with its keys. */
export type Session = {
  id: string;
  ownChannel: string;
  ownPrivateKeyB64: string;
  peerChannel: string;
  peerPublicKeyB64: string;
  /** Proves that a message comes from the other side: anyone could encrypt to its public key. */
  secret: string;
  /** The numbers of the last sent and received messages. */
  sent: number;
  received: number;
  expiresAt: number;
};

export type KeyPair = { privateKey: Uint8Array; publicKey: Uint8Array };

export type KeyManagerLike = {
  generateKeyPair(): KeyPair;
  validatePeerKey(publicKey: Uint8Array): void;
  encrypt(text: string, publicKey: Uint8Array): Promise<string>;
  decrypt(encryptedB64: string, privateKey: Uint8Array): Promise<string>;
};

/** Delivers texts between mailboxes. Their content is encrypted elsewhere. */
export type Transport = {
  /**
   * Listens to a mailbox, one message at a time. The relay keeps a message until the listener has handled it. Returns
   * the function that stops listening.
   */
  subscribe(channel: string, listener: (data: string) => Promise<void> | void): () => void;
  /** Reports whether anyone is reading a mailbox. Returns the function that stops it. */
  watch(channel: string, listener: (isPresent: boolean) => void): () => void;
  /**
   * Resolves once the relay has the message, and throws after a time-out. With `isKept` the message is sent later
   * anyway, even after a restart.
   */
  publish(channel: string, data: string, options?: { isKept?: boolean }): Promise<void>;
};

/**
 * - expired: the request or the session is too old
 * - wrong-code: the other side was given a wrong one-time code
 * - refused: the other side does not want the connection
 * - timed-out: the other side did not answer
 * - unreachable: a service that the connection needs does not answer
 * - ended: the session was ended meanwhile
 * - invalid: the request or an answer does not follow the protocol
 */
export type SessionErrorCode = 'expired' | 'wrong-code' | 'refused' | 'timed-out' | 'unreachable' | 'ended' | 'invalid';

export class SessionError extends Error {
  override readonly name = 'SessionError';

  constructor(
    message: string,
    readonly code: SessionErrorCode,
  ) {
    super(message);
  }
}

export type WalletClientEvents = {
  /** The code that the other side asks for, and its deadline by the phone's clock. */
  display_otp: (code: string, deadline: number) => void;
  connected: () => void;
  /** The other side has ended the session. */
  disconnected: () => void;
  /** Emitted once for each message, even after a restart. */
  message: (message: Json, info: { expiresAt?: number }) => Promise<void> | void;
  /** Whether the other side is listening at the moment. */
  presence: (isPresent: boolean) => void;
  error: (error: Error) => void;
};
