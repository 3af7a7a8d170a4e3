import { withTimeLimit } from '@nembra/controller-host';
import {
  answerCodeShare,
  type Content,
  KeyManager,
  type Offer,
  openContent,
  openOffer,
  type Session,
  type SessionRequest,
  sealContent,
  WebSocketTransport,
} from '@nembra/mobile-wallet-protocol';
import type { Json } from '@nembra/primitives';
import { base64 } from '@scure/base';
import { WebSocket as NodeWebSocket } from 'ws';

export type DappClientOptions = {
  relayUrl: string;
  mode?: SessionRequest['mode'];
  id?: string;
  /** The prefix of the mailbox in which it waits for the wallet, before the ":". */
  mailbox?: string;
  lifeMs?: number;
};

type Verdict = Extract<Content, { type: 'confirm' | 'refuse' }>;
/** How long a code is valid. The phone can sleep while its code is typed, and checks the proof when it wakes. */
const CODE_LIFE_MS = 120_000;

/** The other end of the wallet's remote sessions, for simulated apps and devices. */
export class DappClient {
  readonly request: SessionRequest;
  readonly #keymanager = new KeyManager();
  readonly #leadMs: number;
  readonly #keys: { privateKey: Uint8Array; publicKey: Uint8Array };
  readonly #transport: WebSocketTransport;
  readonly #listeners = new Set<(message: Json) => void>();
  /** Resolves when the wallet ends the session. */
  readonly ended: Promise<void>;
  /** Resolves when the wallet answers the code or link. */
  readonly offered: Promise<Offer>;
  #tellEnd = () => {};
  #tellOffer: (offer: Offer) => void = () => {};
  #session: Session | undefined;
  #hasOffer = false;
  /** The mailbox that it reads after accepting the offer. */
  readonly #channel = `dapp:${crypto.randomUUID()}`;
  /** The wallet's public share for the next attempt with its code. */
  #walletShareB64: string | undefined;
  /** Counts attempts here too: an attacker in the wallet's place would allow endless attempts, and learn from each. */
  #triesLeft = 3;
  #isProvenBy: (walletProofB64: string) => boolean = () => false;
  #takeVerdict: (verdict: Verdict) => void = () => {};
  /** Until the code is proven, it accepts no messages: the peer could be an attacker. */
  #isOpen = false;

  private constructor(
    { mode = 'trusted', id, mailbox = 'dapp', lifeMs = 300_000 }: DappClientOptions,
    { transport, leadMs }: { transport: WebSocketTransport; leadMs: number },
  ) {
    this.#transport = transport;
    this.#leadMs = leadMs;
    this.ended = new Promise((resolve) => {
      this.#tellEnd = resolve;
    });
    this.offered = new Promise((resolve) => {
      this.#tellOffer = resolve;
    });
    this.#keys = this.#keymanager.generateKeyPair();
    const sessionId = id ?? crypto.randomUUID();
    this.request = {
      id: sessionId,
      mode,
      channel: `${mailbox}:${id ?? crypto.randomUUID()}`,
      publicKeyB64: base64.encode(this.#keys.publicKey),
      expiresAt: this.now() + lifeMs,
    };
    transport.subscribe(this.request.channel, (data) => this.#takeOffer(data));
    transport.subscribe(this.#channel, (data) => this.#take(data));
  }

  static async create(options: DappClientOptions): Promise<DappClient> {
    // Node 20 has no built-in WebSocket.
    globalThis.WebSocket ??= NodeWebSocket as unknown as typeof WebSocket;
    const texts = new Map<string, string>();
    const kvstore = {
      get: async (key: string) => texts.get(key),
      set: async (key: string, text: string) => void texts.set(key, text),
      delete: async (key: string) => void texts.delete(key),
    };
    const { headers } = await fetch(options.relayUrl.replace(/^ws/, 'http'), { method: 'HEAD' });
    const leadMs = Date.parse(headers.get('date') ?? '') - Date.now();
    return new DappClient(options, {
      transport: await WebSocketTransport.create({ url: options.relayUrl, kvstore }),
      leadMs,
    });
  }

  /** The time by the relay's `Date` header. Wallets correct their own clock by such headers too. */
  now(): number {
    return Date.now() + this.#leadMs;
  }

  /**
   * Accepts the wallet's offer and returns whether `code`, which the wallet shows for untrusted requests, was right.
   * The wallet allows three attempts.
   */
  async accept(code = ''): Promise<boolean> {
    const offer = await this.offered;
    this.#session ??= this.#toSession(offer);
    if (this.request.mode === 'trusted') {
      this.#isOpen = true;
      await this.#send({ type: 'accept', channel: this.#channel });
      return true;
    }
    const walletShareB64 = this.#walletShareB64;
    if (!walletShareB64 || this.#triesLeft === 0) return false;
    this.#triesLeft -= 1;
    this.#walletShareB64 = undefined;
    const { shareB64, proofB64, isProvenBy } = answerCodeShare(code, walletShareB64, {
      sessionId: this.request.id,
      walletKeyB64: offer.publicKeyB64,
      otherKeyB64: this.request.publicKeyB64,
    });
    this.#isProvenBy = isProvenBy;
    const answered = new Promise<Verdict>((resolve) => {
      this.#takeVerdict = resolve;
    });
    await this.#send({ type: 'accept', channel: this.#channel, shareB64, proofB64 });
    const verdict = await withTimeLimit(answered, CODE_LIFE_MS, () => undefined);
    if (verdict?.type === 'refuse') this.#walletShareB64 = verdict.shareB64;
    return this.#isOpen;
  }

  async refuse(): Promise<void> {
    this.#session ??= this.#toSession(await this.offered);
    await this.#send({ type: 'refuse', reason: 'rejected' });
  }

  send(data: Json, { expiresAt }: { expiresAt?: number } = {}): Promise<void> {
    return this.#send({ type: 'message', data, ...(expiresAt && { expiresAt }) });
  }

  onMessage(listener: (message: Json) => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  end(): Promise<void> {
    return this.#send({ type: 'end' });
  }

  /** Disconnects for a while, like an app in the background. */
  pause(): void {
    this.#transport.pause();
  }

  resume(): void {
    this.#transport.resume();
  }

  close(): Promise<void> {
    return this.#transport.destroy();
  }

  async #takeOffer(data: string): Promise<void> {
    const offer = await openOffer(this.#keymanager, data, this.#keys.privateKey);
    // Accept only the first wallet's offer; the code then proves that it belongs to the user.
    if (!offer || this.#hasOffer || offer.sessionId !== this.request.id) return;
    this.#hasOffer = true;
    this.#walletShareB64 = offer.shareB64;
    this.#tellOffer(offer);
  }

  #toSession(offer: Offer): Session {
    return {
      id: offer.sessionId,
      ownChannel: this.request.channel,
      ownPrivateKeyB64: base64.encode(this.#keys.privateKey),
      peerChannel: offer.channel,
      peerPublicKeyB64: offer.publicKeyB64,
      secret: offer.secret,
      sent: 0,
      received: 0,
      expiresAt: this.request.expiresAt,
    };
  }

  async #take(data: string): Promise<void> {
    const session = this.#session;
    const envelope = session && (await openContent(this.#keymanager, session, data));
    if (!envelope || envelope.number <= session.received) return;
    session.received = envelope.number;
    const { content } = envelope;
    if (content.type === 'confirm') this.#isOpen ||= this.#isProvenBy(content.proofB64);
    if (content.type === 'confirm' || content.type === 'refuse') this.#takeVerdict(content);
    if (content.type === 'end') this.#tellEnd();
    if (content.type === 'message' && this.#isOpen)
      for (const listener of this.#listeners) listener(content.data as Json);
  }

  async #send(content: Content): Promise<void> {
    if (!this.#session) throw new Error('No wallet is connected');
    this.#session.sent += 1;
    const number = this.#session.sent;
    const { peerChannel } = this.#session;
    await this.#transport.publish(peerChannel, await sealContent(this.#keymanager, this.#session, { number, content }));
  }
}
