import { isYoungerThan } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import * as v from 'valibot';

const PING_MS = 25_000;
const PATIENCE_MS = 10_000;
const FIRST_PAUSE_MS = 500;
const LONGEST_PAUSE_MS = 30_000;

const FrameSchema = v.variant('type', [
  v.object({ type: v.literal('message'), channel: v.string(), id: v.string(), data: v.string() }),
  v.object({ type: v.literal('published'), id: v.string() }),
  v.object({ type: v.literal('refused'), id: v.string(), reason: v.string() }),
  v.object({ type: v.literal('presence'), channel: v.string(), isPresent: v.boolean() }),
  v.object({ type: v.literal('pong') }),
]);
export type RelayFrame = v.InferOutput<typeof FrameSchema>;

export type RelayRequest =
  | { type: 'subscribe' | 'unsubscribe' | 'watch' | 'unwatch'; channel: string }
  | { type: 'publish'; channel: string; id: string; data: string }
  | { type: 'received'; channel: string; id: string }
  | { type: 'ping' };

export type RelayUser = { onOpen(): void; onFrame(frame: RelayFrame): void };

/** Keeps one connection to the relay open while there are users for it. */
export class RelaySocket {
  static readonly #shared = new Map<string, RelaySocket>();

  readonly #url: string;
  readonly #users = new Set<RelayUser>();
  #socket: WebSocket | undefined;
  #pauseMs = FIRST_PAUSE_MS;
  #retry: ReturnType<typeof setTimeout> | undefined;
  #heartbeat: ReturnType<typeof setInterval> | undefined;
  #heardAt = 0;
  /** When the oldest unanswered request was sent. */
  #waitsSince: number | undefined;

  constructor(url: string) {
    this.#url = url;
  }

  /** The app's shared connection to this URL. */
  static share(url: string): RelaySocket {
    const socket = RelaySocket.#shared.get(url) ?? new RelaySocket(url);
    RelaySocket.#shared.set(url, socket);
    return socket;
  }

  get isOpen(): boolean {
    return this.#socket?.readyState === WebSocket.OPEN;
  }

  /** Adds a user, and returns whether it is new. If the connection is open, its `onOpen` is called at once. */
  join(user: RelayUser): boolean {
    if (this.#users.has(user)) return false;
    this.#users.add(user);
    if (this.isOpen) user.onOpen();
    else this.#open();
    return true;
  }

  leave(user: RelayUser): void {
    this.#users.delete(user);
    if (this.#users.size === 0) this.#close();
  }

  /** Does nothing while the connection is closed: the user sends the request again in `onOpen`. */
  send(request: RelayRequest): void {
    if (this.isOpen) this.#socket?.send(JSON.stringify(request));
  }

  /** Reconnects at once. Call it when the network is probably back. */
  retryNow(): void {
    if (this.#users.size === 0 || this.#socket) return;
    this.#pauseMs = FIRST_PAUSE_MS;
    this.#open();
  }

  #open(): void {
    clearTimeout(this.#retry);
    this.#retry = undefined;
    if (this.#socket) return;
    const socket = new WebSocket(this.#url);
    this.#socket = socket;
    this.#waitsSince = Date.now();
    const isCurrent = () => this.#socket === socket;
    socket.onopen = () => {
      if (!isCurrent()) return;
      this.#pauseMs = FIRST_PAUSE_MS;
      this.#noteSign();
      for (const user of [...this.#users]) user.onOpen();
    };
    socket.onmessage = ({ data }) => {
      if (!isCurrent()) return;
      this.#noteSign();
      const frame = v.safeParse(FrameSchema, typeof data === 'string' ? tryParseJson(data) : undefined);
      if (frame.success) for (const user of [...this.#users]) user.onFrame(frame.output);
    };
    // The "close" event that follows is enough.
    socket.onerror = () => undefined;
    socket.onclose = () => {
      if (isCurrent()) this.#reopenLater();
    };
    clearInterval(this.#heartbeat);
    // When a phone changes its network, no event reports the dead connection.
    this.#heartbeat = setInterval(() => this.#checkLine(), PATIENCE_MS / 2);
  }

  #noteSign(): void {
    this.#heardAt = Date.now();
    this.#waitsSince = undefined;
  }

  #checkLine(): void {
    const now = Date.now();
    if (this.#waitsSince !== undefined) {
      if (!isYoungerThan(PATIENCE_MS, this.#waitsSince, now)) this.#reopenLater();
    } else if (!isYoungerThan(PING_MS, this.#heardAt, now)) {
      this.#waitsSince = now;
      this.send({ type: 'ping' });
    }
  }

  #reopenLater(): void {
    this.#drop();
    if (this.#users.size === 0) return;
    this.#retry = setTimeout(() => this.#open(), this.#pauseMs);
    this.#pauseMs = Math.min(this.#pauseMs * 2, LONGEST_PAUSE_MS);
  }

  #close(): void {
    clearTimeout(this.#retry);
    this.#retry = undefined;
    this.#pauseMs = FIRST_PAUSE_MS;
    this.#drop();
  }

  #drop(): void {
    clearInterval(this.#heartbeat);
    const socket = this.#socket;
    this.#socket = undefined;
    socket?.close();
  }
}
