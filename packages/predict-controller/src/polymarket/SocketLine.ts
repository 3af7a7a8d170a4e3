import { getPolymarketPlatform, log, reportFailure } from './platform';

const MOST_RECONNECTS = 5;
const RECONNECT_STEP_MS = 3000;
const CHECK_MS = 5000;

export type SocketLineOptions = {
  feed: 'sports' | 'market' | 'rtds';
  getUrl(): string;
  /** Whether there are subscribers. */
  isNeeded(): boolean;
  /** Sends all subscriptions again. */
  onOpen?(): void;
  onData(data: unknown): void;
  onStatus(): void;
  onClose?(): void;
  pingMs: number;
  /** After this silence the connection counts as dead. */
  silenceMs?: number;
  /** If true, the first silence is not reported as an error, and after several in a row the connection is given up. */
  isPatient?: boolean;
};

/** A socket of the venue that reconnects while it has subscribers. */
export class SocketLine {
  #socket: WebSocket | undefined;
  #attempts = 0;
  #silences = 0;
  #lastMessageAt = 0;
  #retry: ReturnType<typeof setTimeout> | undefined;
  #timers: ReturnType<typeof setInterval>[] = [];

  constructor(readonly options: SocketLineOptions) {}

  get isOpen(): boolean {
    return this.#socket?.readyState === WebSocket.OPEN;
  }

  ensure(): void {
    if (!this.#socket) this.connect();
  }

  /** Does nothing while the socket is closed: `onOpen` sends all subscriptions. */
  send(message: unknown): void {
    if (this.isOpen) this.#socket!.send(JSON.stringify(message));
  }

  /** Reconnects, also after the connection was given up. */
  restart(): void {
    this.#attempts = 0;
    this.#silences = 0;
    if (this.options.isNeeded()) this.connect();
  }

  connect(): void {
    const { feed, getUrl, onOpen, onData, onStatus, onClose } = this.options;
    this.#drop();
    if (!getPolymarketPlatform().isAllowed()) return;
    try {
      const socket = new WebSocket(getUrl());
      this.#socket = socket;
      socket.onopen = () => {
        this.#attempts = 0;
        this.#watch(socket);
        onOpen?.();
        onStatus();
      };
      socket.onmessage = ({ data }) => {
        this.#lastMessageAt = Date.now();
        this.#silences = 0;
        if (isPing(data)) socket.send('PONG');
        else onData(data);
      };
      socket.onerror = () => log(`WebSocketManager: ${nameOf(feed)} WebSocket onerror fired`, this.#attempts);
      socket.onclose = () => {
        this.#drop();
        onClose?.();
        this.#reconnectLater();
      };
    } catch (error) {
      log(`WebSocketManager: Failed to connect to ${nameOf(feed)} WebSocket`, error);
      reportFailure('connect', error, { feed, attempts: this.#attempts });
      this.#reconnectLater();
    }
  }

  /** Call it when the last subscriber leaves. The next one starts with all attempts. */
  close(): void {
    this.#attempts = 0;
    this.#drop();
  }

  /** Closes the socket without triggering a reconnect. */
  #drop(): void {
    clearTimeout(this.#retry);
    this.#retry = undefined;
    for (const timer of this.#timers) clearInterval(timer);
    this.#timers = [];
    const socket = this.#socket;
    if (!socket) return;
    this.#socket = undefined;
    socket.onopen = null;
    socket.onmessage = null;
    socket.onclose = null;
    // Closing a socket that is still connecting causes one more error event.
    socket.onerror = () => undefined;
    if (socket.readyState === WebSocket.OPEN || socket.readyState === WebSocket.CONNECTING) socket.close();
    this.options.onStatus();
  }

  #reconnectLater(): void {
    const { isNeeded, isPatient } = this.options;
    if (!isNeeded() || this.#retry || this.#attempts >= MOST_RECONNECTS) return;
    if (isPatient && this.#silences > MOST_RECONNECTS) return;
    this.#retry = setTimeout(
      () => {
        this.#retry = undefined;
        this.#attempts++;
        this.connect();
      },
      RECONNECT_STEP_MS * (this.#attempts + 1),
    );
  }

  #watch(socket: WebSocket): void {
    const { pingMs, silenceMs } = this.options;
    this.#lastMessageAt = Date.now();
    // The replies show that a connection without messages is still alive.
    this.#timers.push(setInterval(() => this.isOpen && socket.send('PING'), pingMs));
    if (silenceMs !== undefined) this.#timers.push(setInterval(() => this.#checkSilence(silenceMs), CHECK_MS));
  }

  #checkSilence(thresholdMs: number): void {
    const { feed, isPatient, onClose } = this.options;
    const timeSinceLastMs = Date.now() - this.#lastMessageAt;
    if (timeSinceLastMs <= thresholdMs) return;
    const name = nameOf(feed);
    this.#silences++;
    const isFirst = isPatient && this.#silences === 1;
    log(`WebSocketManager: ${name} WebSocket stale${isFirst ? ' (first timeout)' : ''}, forcing reconnect`);
    if (!isFirst) {
      const error = new Error(`WebSocketManager: ${name} WebSocket heartbeat timeout`);
      reportFailure(`${feed}Heartbeat`, error, { feed, timeSinceLastMs, thresholdMs, count: this.#silences });
    }
    // A dead connection may take minutes to report that it is closed.
    this.#drop();
    onClose?.();
    this.#reconnectLater();
  }
}

const nameOf = (feed: SocketLineOptions['feed']) => (feed === 'rtds' ? 'RTDS' : feed);
const isPing = (data: unknown) => typeof data === 'string' && data.trim().toUpperCase() === 'PING';
