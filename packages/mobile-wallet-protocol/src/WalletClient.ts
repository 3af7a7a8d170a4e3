import { correctedNow, Mutex, withTimeLimit } from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';
import { base64 } from '@scure/base';
import { CodeExchange } from './codeExchange';
import { type Content, openContent, sealContent, sealOffer } from './envelopes';
import type { SessionStore } from './SessionStore';
import { isSessionRequest } from './sessionRequest';
import {
  type KeyManagerLike,
  type Session,
  SessionError,
  type SessionRequest,
  type Transport,
  type WalletClientEvents,
} from './types';

export type WalletClientOptions = {
  transport: Transport;
  sessionstore: SessionStore;
  keymanager: KeyManagerLike;
  /** Delays messages while the wallet cannot accept them. They stay at the relay, even if the app ends meanwhile. */
  admit?(): Promise<void>;
  sessionLifeMs?: number;
};

const SESSION_LIFE_MS = 30 * 86_400_000;
/** How long the other side has to answer. With a code it gets more time, because its user has to type it. */
const ANSWER_LIMIT_MS = 60_000;
const OTP_LIMIT_MS = 120_000;

type Answer = Extract<Content, { type: 'accept' | 'refuse' }>;
type Attempt = {
  resolve(answer: Answer | 'ended'): void;
  reject(error: unknown): void;
  /** Set for an untrusted request: the other side has to prove that it knows the code. */
  exchange: CodeExchange | undefined;
  isRefused?: boolean;
};
type Handlers = { [Event in keyof WalletClientEvents]: Set<WalletClientEvents[Event]> };

/** The wallet's side of an encrypted session. */
export class WalletClient {
  readonly #options: WalletClientOptions;
  readonly #turns = new Mutex();
  readonly #handlers: Handlers = {
    display_otp: new Set(),
    connected: new Set(),
    disconnected: new Set(),
    message: new Set(),
    presence: new Set(),
    error: new Set(),
  };
  #session: Session | undefined;
  #isConnected = false;
  #tellListening = () => {};
  readonly #isHeard = new Promise<void>((resolve) => {
    this.#tellListening = resolve;
  });
  #stops: (() => void)[] = [];
  /** The connection attempt, until the session is open. */
  #attempt: Attempt | undefined;

  constructor(options: WalletClientOptions) {
    this.#options = options;
  }

  get expiresAt(): number | undefined {
    return this.#session?.expiresAt;
  }

  on<Event extends keyof WalletClientEvents>(event: Event, handler: WalletClientEvents[Event]): void {
    this.#handlers[event].add(handler);
    if (event === 'message') this.#tellListening();
  }

  off<Event extends keyof WalletClientEvents>(event: Event, handler: WalletClientEvents[Event]): void {
    this.#handlers[event].delete(handler);
  }

  /** Answers a request, and resolves when the session is open. A failure is a `SessionError`; nothing stays stored. */
  async connect({ sessionRequest }: { sessionRequest: SessionRequest }): Promise<void> {
    if (this.#session) throw new SessionError('The client has a session already', 'invalid');
    if (!isSessionRequest(sessionRequest)) throw new SessionError('The request is not of the protocol', 'invalid');
    if (sessionRequest.expiresAt < correctedNow()) throw new SessionError('The request has expired', 'expired');
    const { keymanager, sessionstore, sessionLifeMs = SESSION_LIFE_MS } = this.#options;
    const { publicKeyB64, id, channel, mode } = sessionRequest;
    try {
      keymanager.validatePeerKey(base64.decode(publicKeyB64));
    } catch {
      throw new SessionError('The request has no valid key', 'invalid');
    }
    const keys = keymanager.generateKeyPair();
    const session: Session = {
      id,
      ownChannel: `wallet:${crypto.randomUUID()}`,
      ownPrivateKeyB64: base64.encode(keys.privateKey),
      peerChannel: channel,
      peerPublicKeyB64: publicKeyB64,
      secret: base64.encode(crypto.getRandomValues(new Uint8Array(32))),
      sent: 0,
      received: 0,
      expiresAt: Date.now() + sessionLifeMs,
    };
    this.#session = session;
    try {
      const answer = await this.#offer(session, { mode, publicKey: keys.publicKey });
      if (answer === 'ended') throw new SessionError('The connection was ended meanwhile', 'ended');
      if (answer.type === 'refuse') {
        const code = answer.reason === 'wrong-code' ? 'wrong-code' : 'refused';
        throw new SessionError('The other side has refused the connection', code);
      }
      await sessionstore.set(session);
      // The session ended while it was being stored.
      if (this.#session !== session) throw new SessionError('The connection was ended meanwhile', 'ended');
    } catch (error) {
      this.#stop();
      // The other side has already accepted, and would still seem connected.
      if (session.peerChannel !== channel) void this.#bidFarewell(session).catch(() => undefined);
      await sessionstore.delete(id).catch(() => undefined);
      throw error instanceof SessionError ? error : new SessionError('The relay cannot be reached', 'timed-out');
    } finally {
      this.#attempt = undefined;
    }
    this.#goOn(session);
  }

  /** Continues a stored session. Returns whether there was one. */
  async resume(id: string): Promise<boolean> {
    if (this.#session) return this.#session.id === id;
    const session = await this.#options.sessionstore.get(id);
    if (!session || this.#session) return false;
    this.#session = session;
    this.#listen(session);
    this.#goOn(session);
    return true;
  }

  /** Resolves once the relay has the message. If the relay cannot be reached now, the message is sent later. */
  async sendMessage(message: Json, { expiresAt }: { expiresAt?: number } = {}): Promise<void> {
    if (!this.#isConnected) throw new SessionError('There is no session', 'ended');
    const { delivery } = await this.#send({ type: 'message', data: message, ...(expiresAt && { expiresAt }) });
    await delivery;
  }

  /**
   * Ends the session for good. Its keys are deleted when this resolves, even while offline. `told` resolves with
   * whether the relay has received the message for the other side.
   */
  async disconnect(): Promise<{ told: Promise<boolean> }> {
    const session = this.#session;
    if (!session) return { told: Promise.resolve(false) };
    const farewell = this.#isConnected ? await this.#seal(session, { type: 'end' }).catch(() => undefined) : undefined;
    this.#attempt?.resolve('ended');
    this.#stop();
    await this.#options.sessionstore.delete(session.id);
    if (!farewell) return { told: Promise.resolve(false) };
    const delivery = this.#options.transport.publish(session.peerChannel, farewell, { isKept: true });
    return {
      told: delivery.then(
        () => true,
        () => false,
      ),
    };
  }

  /** Stops listening, but keeps the session. */
  close(): void {
    this.#stop();
  }

  async #offer(session: Session, { mode, publicKey }: { mode: SessionRequest['mode']; publicKey: Uint8Array }) {
    const { keymanager, transport } = this.#options;
    const { id: sessionId, ownChannel: channel, secret, peerPublicKeyB64: otherKeyB64 } = session;
    const publicKeyB64 = base64.encode(publicKey);
    const exchange =
      mode === 'untrusted' ? new CodeExchange({ sessionId, walletKeyB64: publicKeyB64, otherKeyB64 }) : undefined;
    const limitMs = exchange ? OTP_LIMIT_MS : ANSWER_LIMIT_MS;
    const deadline = correctedNow() + limitMs;
    const answered = new Promise<Answer | 'ended'>((resolve, reject) => {
      this.#attempt = { resolve, reject, exchange };
    });
    this.#listen(session);
    const shareB64 = exchange?.nextShare();
    const offer = { type: 'offer' as const, sessionId, channel, publicKeyB64, secret, shareB64, deadline };
    const delivery = transport.publish(
      session.peerChannel,
      await sealOffer(keymanager, offer, session.peerPublicKeyB64),
    );
    // If the attempt is ended, do not wait for the relay.
    await Promise.race([delivery, answered]);
    if (exchange && this.#session === session) this.#emit('display_otp', exchange.code, Date.now() + limitMs);
    return withTimeLimit(answered, limitMs, () => {
      throw new SessionError('Nobody has answered', 'timed-out');
    });
  }

  #listen(session: Session): void {
    this.#stops.push(this.#options.transport.subscribe(session.ownChannel, (data) => this.#take(session, data)));
  }

  #goOn(session: Session): void {
    this.#isConnected = true;
    this.#stops.push(
      this.#options.transport.watch(session.peerChannel, (isPresent) => this.#emit('presence', isPresent)),
    );
    this.#emit('connected');
  }

  async #take(session: Session, data: string): Promise<void> {
    const { keymanager, sessionstore, admit } = this.#options;
    const envelope = await openContent(keymanager, session, data);
    // The message is forged, or was already delivered.
    if (!envelope || envelope.number <= session.received) return;
    const { number, content } = envelope;
    if (this.#attempt) {
      session.received = number;
      await this.#takeAnswer(session, this.#attempt, content);
      return;
    }
    // Answers count only during a connection attempt.
    if (content.type !== 'message' && content.type !== 'end') return;
    if (content.type === 'message') {
      // The first message may arrive before there is a listener.
      await this.#isHeard;
      await admit?.();
    }
    if (this.#session !== session) throw new SessionError('The session has ended', 'ended');
    session.received = number;
    // Store the message's number before anything handles it, so that it is not signed again after a restart.
    await sessionstore.set(session);
    if (this.#session !== session) {
      // The session ended while it was being stored.
      await sessionstore.delete(session.id);
      return;
    }
    if (content.type === 'end') {
      this.#stop();
      await sessionstore.delete(session.id);
      this.#emit('disconnected');
    } else if (content.expiresAt === undefined || content.expiresAt > correctedNow()) {
      this.#emit('message', content.data as Json, { expiresAt: content.expiresAt });
    }
  }

  /** Until both sides have agreed only an answer counts, and after a refusal nothing does. */
  async #takeAnswer(session: Session, attempt: Attempt, content: Content): Promise<void> {
    if (attempt.isRefused) return;
    if (content.type === 'refuse' || content.type === 'end') return refuse(attempt);
    if (content.type !== 'accept') return;
    const { exchange } = attempt;
    const proofB64 = exchange?.check(content);
    if (!exchange || proofB64) session.peerChannel = content.channel;
    if (!exchange) return this.#open(attempt, content);
    const shareB64 = proofB64 ? undefined : exchange.nextShare();
    const reply: Content = proofB64
      ? { type: 'confirm', proofB64 }
      : { type: 'refuse', reason: 'wrong-code', ...(shareB64 && { shareB64 }) };
    try {
      await this.#options.transport.publish(content.channel, await this.#seal(session, reply));
    } catch (error) {
      attempt.reject(error);
      return;
    }
    if (proofB64) this.#open(attempt, content);
    else if (!shareB64) refuse(attempt, 'wrong-code');
  }

  /** From now on the other side's messages are accepted. */
  #open(attempt: Attempt, answer: Answer): void {
    if (this.#attempt === attempt) this.#attempt = undefined;
    attempt.resolve(answer);
  }

  /** Sends in order: an overtaken message would look like a repeated one, and be ignored. */
  async #send(content: Content): Promise<{ delivery: Promise<void> }> {
    const session = this.#session;
    if (!session) throw new SessionError('There is no session', 'ended');
    return this.#turns.run(async () => {
      const data = await this.#seal(session, content);
      if (this.#session !== session) throw new SessionError('The session has ended', 'ended');
      return { delivery: this.#options.transport.publish(session.peerChannel, data, { isKept: true }) };
    });
  }

  async #bidFarewell(session: Session): Promise<void> {
    const data = await this.#seal(session, { type: 'end' });
    await this.#options.transport.publish(session.peerChannel, data, { isKept: true });
  }

  async #seal(session: Session, content: Content): Promise<string> {
    const { keymanager, sessionstore } = this.#options;
    session.sent += 1;
    const number = session.sent;
    if (this.#isConnected && content.type !== 'end') {
      await sessionstore.set(session);
      if (this.#session !== session) await sessionstore.delete(session.id);
    }
    return sealContent(keymanager, session, { number, content });
  }

  #stop(): void {
    this.#session = undefined;
    this.#isConnected = false;
    for (const stop of this.#stops.splice(0)) stop();
  }

  #emit<Event extends keyof WalletClientEvents>(event: Event, ...args: Parameters<WalletClientEvents[Event]>): void {
    for (const handler of [...this.#handlers[event]] as ((...all: unknown[]) => unknown)[]) {
      try {
        const work = handler(...args);
        if (work instanceof Promise) work.catch((error: Error) => this.#report(event, error));
      } catch (error) {
        this.#report(event, error as Error);
      }
    }
  }

  #report(event: keyof WalletClientEvents, error: Error): void {
    if (event !== 'error') this.#emit('error', error);
  }
}

function refuse(attempt: Attempt, reason?: 'wrong-code'): void {
  attempt.isRefused = true;
  attempt.resolve({ type: 'refuse', reason });
}
