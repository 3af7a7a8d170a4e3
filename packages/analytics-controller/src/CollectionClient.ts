import { type FetchFunction, HttpError, sendRequest } from '@nembra/controller-host';
import type { AnalyticsProperties } from './types';

/** An event on its way to the collection service. */
export type CollectedEvent = {
  type: 'track' | 'identify' | 'screen';
  messageId: string;
  timestamp: string;
  anonymousId: string;
  userId?: string | null;
  /** The name of a tracked event. */
  event?: string;
  /** The name of a viewed screen. */
  name?: string;
  properties?: AnalyticsProperties;
  traits?: AnalyticsProperties;
  context?: Record<string, unknown>;
};

export type UserInfo = { anonymousId: string; userId?: string };

/** Can change every event before it is queued. */
export type EnrichmentPlugin = {
  type: 'enrichment';
  /** Called with the client that the plugin is added to. */
  attach?(client: Pick<CollectionClient, 'userInfo'>): void;
  execute(event: CollectedEvent): Promise<CollectedEvent>;
};

export type Persistor = {
  get<Value>(key: string): Promise<Value | undefined>;
  set<Value>(key: string, value: Value): Promise<void>;
};

export type CollectionClientOptions = {
  url: string;
  writeKey: string;
  fetch: FetchFunction;
  persistor: Persistor;
  createId: () => string;
  plugins?: EnrichmentPlugin[];
};

const MAX_QUEUED = 500;
const BATCH_SIZE = 20;
const FLUSH_INTERVAL_MS = 30_000;

/** Queues events, keeps them over a restart, and sends them in batches to the collection service. */
export class CollectionClient {
  readonly userInfo: { get(): UserInfo; set(info: UserInfo): Promise<void> };
  readonly #options: CollectionClientOptions;
  readonly #queueKey: string;
  #userInfo: UserInfo;
  #queue: CollectedEvent[] = [];
  #processing: Promise<void>;
  #flushing: Promise<void> | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(options: CollectionClientOptions) {
    this.#options = options;
    this.#queueKey = `${options.writeKey}-pendingEvents`;
    this.#userInfo = { anonymousId: options.createId() };
    this.userInfo = {
      get: () => this.#userInfo,
      set: async (info) => {
        this.#userInfo = info;
      },
    };
    for (const plugin of options.plugins ?? []) plugin.attach?.(this);
    this.#processing = this.#restore();
  }

  track(event: string, properties: AnalyticsProperties = {}): void {
    this.#process({ type: 'track', event, properties });
  }

  screen(name: string, properties: AnalyticsProperties = {}): void {
    this.#process({ type: 'screen', name, properties });
  }

  identify(userId: string, traits: AnalyticsProperties = {}): void {
    this.#userInfo = { ...this.#userInfo, userId };
    this.#process({ type: 'identify', traits });
  }

  /** Sends all queued events. Events that can't be sent stay in the queue. */
  flush(): Promise<void> {
    this.#flushing ??= this.#processing
      .then(() => this.#sendAll())
      .finally(() => {
        this.#flushing = undefined;
      });
    return this.#flushing;
  }

  /** Sends all queued events a last time, and drops the rest. */
  async end(): Promise<void> {
    // A running flush can have started before the last event, so flush again.
    await this.#flushing;
    await this.flush();
    await this.clear();
  }

  /** Drops all queued events. */
  clear(): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    // Clear in the same order as the events are processed, so that a later flush finds nothing.
    this.#processing = this.#processing.then(() => this.#keep([]));
    return this.#processing;
  }

  // Process events one after another, to keep their order.
  #process(event: Pick<CollectedEvent, 'type'> & Partial<CollectedEvent>): void {
    const { createId, plugins = [] } = this.#options;
    const timestamp = new Date().toISOString();
    this.#processing = this.#processing
      .then(async () => {
        let collected: CollectedEvent = { messageId: createId(), timestamp, ...this.#userInfo, ...event };
        for (const plugin of plugins) collected = await plugin.execute(collected);
        await this.#keep([...this.#queue, collected].slice(-MAX_QUEUED));
        if (this.#queue.length >= BATCH_SIZE) this.flush();
      })
      // A failed event must not block the others.
      .catch(() => undefined);
    this.#timer ??= setTimeout(() => this.flush(), FLUSH_INTERVAL_MS);
  }

  async #restore(): Promise<void> {
    this.#queue = (await this.#options.persistor.get<CollectedEvent[]>(this.#queueKey)) ?? [];
  }

  async #sendAll(): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    while (this.#queue.length > 0) {
      const batch = this.#queue.slice(0, BATCH_SIZE);
      try {
        await this.#send(batch);
      } catch (error) {
        // Drop a batch that the service refuses as invalid: it would be refused again.
        if (!(error instanceof HttpError) || error.httpStatus >= 500 || error.httpStatus === 429) return;
      }
      const sent = new Set(batch);
      await this.#keep(this.#queue.filter((event) => !sent.has(event)));
    }
  }

  #send(batch: CollectedEvent[]): Promise<void> {
    const { url, writeKey, fetch } = this.#options;
    return sendRequest(url, {
      fetchFunction: fetch,
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ batch, sentAt: new Date().toISOString(), writeKey }),
    });
  }

  async #keep(queue: CollectedEvent[]): Promise<void> {
    this.#queue = queue;
    await this.#options.persistor.set(this.#queueKey, queue);
  }
}
