import type { Json } from '@nembra/primitives';

/** Where a session or a transport keeps its own. What holds sessions has to be encrypted. */
export type SessionKeyValueStore = {
  get(key: string): Promise<string | undefined>;
  set(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
};

/** What a link or a code says, so that a wallet can answer. */
export type SessionRequest = {
  /** A UUID; the session has the same. */
  id: string;
  /** The mailbox in which the other side waits for the wallet's offer. */
  channel: string;
  /** Its compressed secp256k1 key. */
  publicKeyB64: string;
  /** Whoever might have seen the code of an untrusted request could answer it, so the wallet's owner confirms a one-time code. */
  mode: 'trusted' | 'untrusted';
  expiresAt: number;
};

/** One that is open, with its keys. */
export type Session = {
  id: string;
  ownChannel: string;
  ownPrivateKeyB64: string;
  peerChannel: string;
  peerPublicKeyB64: string;
  /** Tells each side that the other has written a message: anybody could encrypt to a public key. */
  secret: string;
  /** The numbers of the last messages that went out and came in. */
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

/** Carries texts between mailboxes. It neither reads nor writes them. */
export type Transport = {
  /**
   * Takes what comes into a mailbox, one message after the other. The relay keeps a message until the listener has
   * dealt with it. Returns the way to stop.
   */
  subscribe(channel: string, listener: (data: string) => Promise<void> | void): () => void;
  /** Tells whether somebody takes the messages of a mailbox. Returns the way to stop. */
  watch(channel: string, listener: (isPresent: boolean) => void): () => void;
  /**
   * Settles once the relay has the message, and fails after a time. One that is `kept` goes on its way later, also after
   * a restart.
   */
  publish(channel: string, data: string, options?: { isKept?: boolean }): Promise<void>;
};

/**
 * - expired: the request or the session is too old
 * - wrong-code: the other side was given a wrong one-time code
 * - refused: the other side does not want the connection
 * - timed-out: nobody answered
 * - unreachable: a service that the connection needs does not answer
 * - ended: the session was ended meanwhile
 * - invalid: the request or an answer is not of the protocol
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
  /** The code that the other side asks its user for, and until when it does by the phone's clock. */
  display_otp: (code: string, deadline: number) => void;
  connected: () => void;
  /** The other side has ended the session. */
  disconnected: () => void;
  /** Each message comes once, also after a restart. */
  message: (message: Json, info: { expiresAt?: number }) => Promise<void> | void;
  /** Whether the other side is listening at this moment. */
  presence: (isPresent: boolean) => void;
  error: (error: Error) => void;
};
