import type { ISubscription, SubscriptionClient } from '@nktkas/hyperliquid';
import type { Unsubscribe } from '../types/provider';
import { Topic } from './Topic';

const RETRY_MS = 1_000;
const LONGEST_RETRY_MS = 30_000;

/** Subscribes to a channel of the exchange; the options must be passed on to the request. */
export type OpenChannel<Event> = (
  client: SubscriptionClient,
  listener: (event: Event) => void,
  options: { onError: (error: Error) => void },
) => Promise<ISubscription>;

type Channel = {
  topic: Topic<[unknown]>;
  open: OpenChannel<unknown>;
  /** The number of the latest attempt to open it. Subscriptions from older attempts are ended at once. */
  attempt: number;
  failures: number;
  handle?: ISubscription;
  retry?: ReturnType<typeof setTimeout>;
};

/**
 * Shares the exchange's channels: each is open once, from its first listener to its last, and reopened after connection
 * failures.
 */
export class SharedChannels {
  readonly #channels = new Map<string, Channel>();
  readonly #connect: () => Promise<SubscriptionClient>;
  readonly #report: (error: unknown, method: string) => void;

  constructor({
    connect,
    report,
  }: {
    connect: () => Promise<SubscriptionClient>;
    report: (error: unknown, method: string) => void;
  }) {
    this.#connect = connect;
    this.#report = report;
  }

  /** A later listener gets the last message at once. */
  listen<Event>(key: string, open: OpenChannel<Event>, listener: (event: Event) => void): Unsubscribe {
    const known = this.#channels.get(key);
    const channel: Channel = known ?? {
      topic: new Topic((error) => this.#report(error, key)),
      open: open as OpenChannel<unknown>,
      attempt: 0,
      failures: 0,
    };
    const leave = channel.topic.subscribe(listener as (event: unknown) => void);
    if (!known) {
      this.#channels.set(key, channel);
      this.#open(key, channel);
    }
    return () => {
      leave();
      if (channel.topic.size === 0 && this.#channels.get(key) === channel) this.#close(key, channel);
    };
  }

  /** Reopens all channels on a new socket, which has none of them. */
  restore(): void {
    for (const [key, channel] of this.#channels) {
      channel.handle = undefined;
      this.#open(key, channel);
    }
  }

  clear(): void {
    for (const [key, channel] of this.#channels) this.#close(key, channel);
  }

  async #open(key: string, channel: Channel): Promise<void> {
    const attempt = ++channel.attempt;
    clearTimeout(channel.retry);
    const isWanted = () => channel.attempt === attempt && this.#channels.get(key) === channel;
    const fail = (error: unknown) => {
      if (!isWanted()) return;
      this.#report(error, key);
      channel.handle = undefined;
      const delayMs = Math.min(RETRY_MS * 2 ** channel.failures++, LONGEST_RETRY_MS);
      channel.retry = setTimeout(() => this.#open(key, channel), delayMs);
    };
    try {
      const client = await this.#connect();
      // A new socket may have reopened the channels in the meantime.
      if (!isWanted()) return;
      const tell = (event: unknown) => {
        if (isWanted()) channel.topic.publish(event);
      };
      const handle = await channel.open(client, tell, { onError: fail });
      if (!isWanted()) return end(handle);
      channel.handle = handle;
      channel.failures = 0;
    } catch (error) {
      fail(error);
    }
  }

  #close(key: string, channel: Channel): void {
    clearTimeout(channel.retry);
    this.#channels.delete(key);
    if (channel.handle) end(channel.handle);
  }
}

/** Fails harmlessly when the connection is already closed. */
function end(handle: ISubscription): void {
  handle.unsubscribe().catch(() => {});
}
