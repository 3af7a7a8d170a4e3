import { tryParseJson } from '@nembra/primitives';
import * as v from 'valibot';
import type { ChannelNotification } from './types';

const PATIENCE_MS = 10_000;
const LONGEST_FRAME = 1_000_000;

const FrameSchema = v.variant('type', [
  v.object({ type: v.literal('authenticated') }),
  v.object({ type: v.literal('notification'), channel: v.string(), data: v.unknown() }),
]);

export type GatewayLineOptions = {
  url: string;
  silenceMs: number;
  getToken(): Promise<string>;
  onOpen(): void;
  onNotification(notification: ChannelNotification): void;
  /** Called when the connection is lost, but not after `end`. */
  onEnd(heldMs: number): void;
};

/** A single connection to the gateway. It can't be reopened. */
export class GatewayLine {
  /** Resolves once the gateway has accepted the token, or the connection has ended. */
  readonly settled: Promise<void>;
  readonly #options: GatewayLineOptions;
  #settle: () => void = () => undefined;
  #socket: WebSocket | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #openedAt: number | undefined;
  #hasEnded = false;

  constructor(options: GatewayLineOptions) {
    this.#options = options;
    this.settled = new Promise((resolve) => {
      this.#settle = resolve;
    });
    void this.#open();
  }

  send(type: 'subscribe' | 'unsubscribe', channels: readonly string[]): void {
    if (channels.length > 0) this.#write({ type, channels });
  }

  end(): void {
    if (this.#hasEnded) return;
    this.#hasEnded = true;
    clearTimeout(this.#timer);
    this.#socket?.close();
    this.#settle();
  }

  async #open(): Promise<void> {
    this.#giveUpAfter(PATIENCE_MS);
    try {
      const token = await this.#options.getToken();
      if (this.#hasEnded) return;
      const socket = new WebSocket(this.#options.url);
      this.#socket = socket;
      // Send the token in a message and not in the URL, because URLs end up in logs.
      socket.onopen = () => this.#write({ type: 'authenticate', token });
      socket.onmessage = ({ data }) => this.#take(data);
      // Ignore this event: a close event follows.
      socket.onerror = () => undefined;
      socket.onclose = () => this.#fail();
    } catch {
      this.#fail();
    }
  }

  #take(data: unknown): void {
    if (this.#hasEnded) return;
    if (this.#openedAt !== undefined) this.#watch();
    const frame = typeof data === 'string' && data.length <= LONGEST_FRAME ? tryParseJson(data) : undefined;
    const { success, output } = v.safeParse(FrameSchema, frame);
    if (!success) return;
    if (output.type === 'authenticated' && this.#openedAt === undefined) {
      this.#openedAt = Date.now();
      this.#watch();
      this.#settle();
      this.#options.onOpen();
    } else if (output.type === 'notification' && this.#openedAt !== undefined) {
      this.#options.onNotification({ channel: output.channel, data: output.data });
    }
  }

  /** Detects dead connections: a phone that changes its network gets no close event. */
  #watch(): void {
    const { silenceMs } = this.#options;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      this.#write({ type: 'ping' });
      this.#giveUpAfter(Math.min(silenceMs, PATIENCE_MS));
    }, silenceMs);
  }

  #giveUpAfter(ms: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#fail(), ms);
  }

  #fail(): void {
    if (this.#hasEnded) return;
    this.end();
    this.#options.onEnd(this.#openedAt === undefined ? 0 : Date.now() - this.#openedAt);
  }

  #write(frame: object): void {
    if (this.#socket?.readyState === WebSocket.OPEN) this.#socket.send(JSON.stringify(frame));
  }
}
