/*
 * Carries texts between relay channels and recovers its state when a connection opens. The maps of
 * subscriptions, watchers and outgoing letters record what is wanted, and the socket is joined
 * only while one of them has an entry and the transport is not paused. Each change goes into its
 * map first and is then sent, so opening a connection can replay everything from the maps.
 * Incoming frames go the other way: messages to the channel's listener, confirmations to the
 * waiting publish call. Letters marked as kept are also written to storage and loaded by the
 * factory method.
 */
import { Mutex, withTimeLimit } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import * as v from 'valibot';
import { type RelayFrame, RelaySocket } from './RelaySocket';
import type { SessionKeyValueStore, Transport } from './types';

export type WebSocketTransportOptions = {
  url: string;
  /** Stores unsent messages, which are all encrypted. */
  kvstore: SessionKeyValueStore;
  /** Whether to use the app's shared connection to this URL. */
  useSharedConnection?: boolean;
};

const OUTBOX = 'outbox';
const DELIVERY_LIMIT_MS = 20_000;
/**
 * 24 hours in milliseconds, added to the clock when a kept letter is published.
 */
const KEEPING_MS = 86_400_000;
const MOST_KEPT = 100;

/**
 * A letter without `keptUntil` is never stored, and leaves the outbox when its publish call ends.
 */
const LetterSchema = v.object({
  id: v.string(),
  channel: v.string(),
  data: v.string(),
  keptUntil: v.optional(v.number()),
});
type Letter = v.InferOutput<typeof LetterSchema>;

/**
 * `turns` runs the listener for one message at a time, and `open` holds the ids of messages that
 * are waiting or being handled.
 */
type Subscription = { listener: (data: string) => Promise<void> | void; turns: Mutex; open: Set<string> };

/** Sends and receives encrypted texts through the relay's WebSocket, and continues after a lost connection. */
export class WebSocketTransport implements Transport {
  readonly #socket: RelaySocket;
  readonly #kvstore: SessionKeyValueStore;
  readonly #writes = new Mutex();
  readonly #subscriptions = new Map<string, Subscription>();
  readonly #watchers = new Map<string, Set<(isPresent: boolean) => void>>();
  readonly #outbox = new Map<string, Letter>();
  /**
   * Callbacks of publish calls that still wait. Letters loaded from storage have none.
   */
  readonly #settled = new Map<string, (failure?: Error) => void>();
  #isPaused = false;

  private constructor(socket: RelaySocket, kvstore: SessionKeyValueStore) {
    this.#socket = socket;
    this.#kvstore = kvstore;
  }

  static async create({ url, kvstore, useSharedConnection }: WebSocketTransportOptions): Promise<WebSocketTransport> {
    const socket = useSharedConnection ? RelaySocket.share(url) : new RelaySocket(url);
    const transport = new WebSocketTransport(socket, kvstore);
    // One malformed letter fails the whole array, and the outbox then starts empty.
    const kept = v.safeParse(v.array(LetterSchema), tryParseJson((await kvstore.get(OUTBOX)) ?? '[]'));
    for (const letter of kept.success ? kept.output : []) {
      if ((letter.keptUntil ?? 0) > Date.now()) transport.#outbox.set(letter.id, letter);
    }
    transport.#holdLine();
    return transport;
  }

  subscribe(channel: string, listener: Subscription['listener']): () => void {
    if (this.#subscriptions.has(channel)) throw new Error('The mailbox has a listener already');
    const subscription = { listener, turns: new Mutex(), open: new Set<string>() };
    this.#subscriptions.set(channel, subscription);
    this.#holdLine({ type: 'subscribe', channel });
    return () => {
      // Stopping twice, or after someone else has subscribed to the channel, must not remove the
      // newer subscription.
      if (this.#subscriptions.get(channel) !== subscription) return;
      this.#subscriptions.delete(channel);
      this.#socket.send({ type: 'unsubscribe', channel });
      this.#holdLine();
    };
  }

  watch(channel: string, listener: (isPresent: boolean) => void): () => void {
    const listeners = this.#watchers.get(channel) ?? new Set();
    this.#watchers.set(channel, listeners.add(listener));
    this.#holdLine({ type: 'watch', channel });
    return () => {
      listeners.delete(listener);
      // The channel stays watched until its last listener stops. The identity check covers a
      // repeated stop after a new set has taken the channel.
      if (listeners.size > 0 || this.#watchers.get(channel) !== listeners) return;
      this.#watchers.delete(channel);
      this.#socket.send({ type: 'unwatch', channel });
      this.#holdLine();
    };
  }

  async publish(channel: string, data: string, { isKept = false }: { isKept?: boolean } = {}): Promise<void> {
    const letter: Letter = {
      id: crypto.randomUUID(),
      channel,
      data,
      ...(isKept && { keptUntil: Date.now() + KEEPING_MS }),
    };
    // Must come before the write and the send, because both storing and replaying read the outbox.
    this.#outbox.set(letter.id, letter);
    const delivery = new Promise<void>((resolve, reject) => {
      this.#settled.set(letter.id, (failure) => (failure ? reject(failure) : resolve()));
    });
    // If the message cannot be stored, it is still sent now.
    if (isKept) await this.#writeOutbox().catch(() => undefined);
    this.#holdLine({ type: 'publish', channel, id: letter.id, data });
    try {
      await withTimeLimit(delivery, DELIVERY_LIMIT_MS, () => {
        throw new Error('The relay did not take the message');
      });
    } finally {
      this.#settled.delete(letter.id);
      // A letter that is not kept must not go out after its caller saw a failure. After a
      // confirmation it is already gone, so `delete` returns false. A kept letter stays after a
      // time-out and is sent again later.
      if (!isKept && this.#outbox.delete(letter.id)) this.#holdLine();
    }
  }

  /** Releases the connection while the app is in the background. The relay keeps new messages meanwhile. */
  pause(): void {
    this.#isPaused = true;
    this.#holdLine();
  }

  resume(): void {
    // Must be cleared first, since `#holdLine` leaves the socket while it is set.
    this.#isPaused = false;
    this.#holdLine();
    this.#socket.retryNow();
  }

  get isPaused(): boolean {
    return this.#isPaused;
  }

  get isConnected(): boolean {
    return !this.#isPaused && this.#socket.isOpen;
  }

  /** Stops everything, and deletes unsent messages. */
  async destroy(): Promise<void> {
    this.#subscriptions.clear();
    this.#watchers.clear();
    this.#outbox.clear();
    this.#socket.leave(this.#user);
    // Waits its turn behind a write in progress, which could otherwise put the letters back after
    // the deletion.
    await this.#writes.run(() => this.#kvstore.delete(OUTBOX));
  }

  /**
   * The one identity under which this transport joins and leaves the socket. Frames for unknown
   * channels or ids have no effect.
   */
  readonly #user = {
    onOpen: () => {
      for (const channel of this.#subscriptions.keys()) this.#socket.send({ type: 'subscribe', channel });
      for (const channel of this.#watchers.keys()) this.#socket.send({ type: 'watch', channel });
      // Includes letters that were sent before but not confirmed, under the same id.
      for (const { id, channel, data } of this.#outbox.values()) {
        this.#socket.send({ type: 'publish', id, channel, data });
      }
    },
    onFrame: (frame: RelayFrame) => {
      if (frame.type === 'message') void this.#take(frame);
      else if (frame.type === 'published') this.#settle(frame.id);
      else if (frame.type === 'refused') this.#settle(frame.id, new Error('The relay refused the message'));
      else if (frame.type === 'presence') {
        for (const listener of this.#watchers.get(frame.channel) ?? []) listener(frame.isPresent);
      }
    },
  };

  /** Keeps the connection while there is work for it. */
  #holdLine(request?: Parameters<RelaySocket['send']>[0]): void {
    const hasWork = this.#subscriptions.size + this.#watchers.size + this.#outbox.size > 0;
    if (this.#isPaused || !hasWork) {
      this.#socket.leave(this.#user);
      return;
    }
    // A new user of an open connection sends everything in `onOpen`, including this request.
    if (this.#socket.join(this.#user)) return;
    if (request) this.#socket.send(request);
  }

  /**
   * Acknowledges a message only after the listener has finished without an error.
   */
  async #take({ channel, id, data }: Extract<RelayFrame, { type: 'message' }>): Promise<void> {
    const subscription = this.#subscriptions.get(channel);
    // The relay repeats messages until they are acknowledged.
    if (!subscription || subscription.open.has(id)) return;
    subscription.open.add(id);
    try {
      await subscription.turns.run(async () => {
        // The subscription can end while the message waits for its turn. Throwing skips the
        // acknowledgement.
        if (this.#subscriptions.get(channel) !== subscription) throw new Error('Nobody listens any more');
        await subscription.listener(data);
      });
      this.#socket.send({ type: 'received', channel, id });
    } catch {
      // The message stays at the relay, and arrives again with the next connection.
    } finally {
      // Also after a failure, so that a repeat of the message is handled and not ignored.
      subscription.open.delete(id);
    }
  }

  /**
   * Confirmed and refused letters both leave the outbox, so a refused one is not sent again.
   */
  #settle(id: string, failure?: Error): void {
    this.#settled.get(id)?.(failure);
    const letter = this.#outbox.get(id);
    if (!letter) return;
    this.#outbox.delete(id);
    if (letter.keptUntil) void this.#writeOutbox().catch(() => undefined);
    this.#holdLine();
  }

  #writeOutbox(): Promise<void> {
    return this.#writes.run(async () => {
      // Read inside the mutex, so each write stores the state at its turn. The map keeps insertion
      // order, so of 103 kept letters the first 3 are left out of storage but stay in memory.
      const kept = [...this.#outbox.values()].filter(({ keptUntil }) => keptUntil).slice(-MOST_KEPT);
      if (kept.length > 0) await this.#kvstore.set(OUTBOX, JSON.stringify(kept));
      else await this.#kvstore.delete(OUTBOX);
    });
  }
}
