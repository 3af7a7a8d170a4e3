import { ensureError, PERPS_CONSTANTS } from '@nembra/perps-controller';
import { AppLogger, DevLogger } from '~/util/logger';
import type { ChannelOptions, LifecycleHooks, StreamPorts, StreamSubscription } from './types';

/**
 * "fresh" is live and throttled, "optimistic" is delivered at once and replaces pending updates, "cache" is delivered
 * at once and affects no throttling.
 */
export type DeliveryMode = 'fresh' | 'optimistic' | 'cache';

type Subscriber<Value> = StreamSubscription<Value> & {
  id: string;
  hasReceivedFirstFreshUpdate: boolean;
  pendingUpdate?: Value;
  timer?: ReturnType<typeof setTimeout>;
};

/** One kind of live data, subscribed to once and shared by all listeners. */
export abstract class StreamChannel<Value> {
  static readonly MAX_CONNECT_RETRIES = 60;

  protected readonly subscribers = new Map<string, Subscriber<Value>>();
  readonly #symbolSubscribers = new Map<string, Set<string>>();
  protected readonly ports: StreamPorts;
  protected readonly persist: (() => void) | undefined;
  readonly #hooks: LifecycleHooks;
  /** Ends the subscription to the exchange. */
  protected wsSubscription: (() => void) | undefined;
  #pauseCount = 0;
  #connectRetryCount = 0;
  #deferConnectTimer: ReturnType<typeof setTimeout> | undefined;
  /** Counts updates, even while paused, so that the answer of an older request can be recognized as outdated. */
  deliveryRevision = 0;
  /** When live data last reached the subscribers. */
  lastDeliveredAt: number | undefined;

  constructor({ ports, persist, hooks = {} }: ChannelOptions) {
    this.ports = ports;
    this.persist = persist;
    this.#hooks = hooks;
  }

  /** For logs, since class names are minified in releases. */
  protected abstract readonly name: string;
  /** Subscribes to the data if that is possible now. */
  abstract connect(): void;
  /** The first value for a new subscriber. */
  protected abstract getCachedData(): Value | null;
  /** Sent to all subscribers when the cache is cleared. */
  protected abstract getClearedData(): Value;
  /** Clears all received data. */
  protected abstract emptyCache(): void;
  abstract getSnapshot(): Value | null;
  protected endOpenFirstDataTrace(): void {}
  /** Whether the last data still belongs to the selected account or network. */
  protected isCurrent(): boolean {
    return true;
  }

  get isPaused(): boolean {
    return this.#pauseCount > 0;
  }

  get isOpen(): boolean {
    return this.wsSubscription !== undefined;
  }

  protected getSubscribedSymbols(): string[] {
    return [...this.#symbolSubscribers.keys()];
  }

  get hasSubscribers(): boolean {
    return this.subscribers.size > 0;
  }

  /** Calls back at once with cached data. Returns a function that ends the subscription. */
  subscribe(params: StreamSubscription<Value>): () => void {
    const id = Math.random().toString(36);
    const subscriber: Subscriber<Value> = { ...params, id, hasReceivedFirstFreshUpdate: false };
    this.subscribers.set(id, subscriber);
    for (const symbol of params.symbols ?? []) {
      const ids = this.#symbolSubscribers.get(symbol) ?? new Set();
      this.#symbolSubscribers.set(symbol, ids.add(id));
    }
    const cached = this.getCachedData();
    if (cached !== null) this.deliverToSubscriber(subscriber, cached, 'cache');
    this.#hooks.onSubscribe?.();
    this.connect();
    return () => this.#unsubscribe(subscriber);
  }

  #unsubscribe({ id, symbols = [], timer }: Subscriber<Value>): void {
    const subscriber = this.subscribers.get(id);
    if (!subscriber) return;
    clearTimeout(subscriber.timer ?? timer);
    for (const symbol of symbols) {
      const ids = this.#symbolSubscribers.get(symbol);
      ids?.delete(id);
      if (ids?.size === 0) this.#symbolSubscribers.delete(symbol);
    }
    this.subscribers.delete(id);
    if (!this.hasSubscribers) this.disconnect();
  }

  protected deliverToSubscriber(subscriber: Subscriber<Value>, data: Value, mode: DeliveryMode): void {
    const { hasReceivedFirstFreshUpdate, throttleMs } = subscriber;
    if (mode === 'fresh' && hasReceivedFirstFreshUpdate && throttleMs) {
      subscriber.pendingUpdate = data;
      subscriber.timer ??= setTimeout(() => this.#deliverPending(subscriber), throttleMs);
      return;
    }
    if (mode === 'fresh') subscriber.hasReceivedFirstFreshUpdate = true;
    if (mode === 'optimistic') dropPending(subscriber);
    this.#call(subscriber, data);
  }

  #deliverPending(subscriber: Subscriber<Value>): void {
    const { pendingUpdate } = subscriber;
    dropPending(subscriber);
    if (pendingUpdate !== undefined && pendingUpdate !== null && this.isCurrent())
      this.#call(subscriber, pendingUpdate);
  }

  #call(subscriber: Subscriber<Value>, data: Value): void {
    // Another callback may have ended this subscription just now.
    if (!this.subscribers.has(subscriber.id)) return;
    try {
      subscriber.callback(data);
    } catch (error) {
      // A failing screen must not keep the others from getting updates.
      const name = `${this.name}.callback`;
      AppLogger.error(ensureError(error, name), {
        tags: { feature: PERPS_CONSTANTS.FeatureName },
        context: { name, data: {} },
      });
    }
  }

  /** Notifies each subscriber of any of these markets once. */
  protected notifySubscribersForSymbols(updates: Value, symbols: Iterable<string>): void {
    if (!this.#noteDelivery()) return;
    const told = new Set<string>();
    for (const symbol of symbols) {
      for (const id of [...(this.#symbolSubscribers.get(symbol) ?? [])]) {
        const subscriber = this.subscribers.get(id);
        if (!subscriber || told.has(id)) continue;
        told.add(id);
        this.deliverToSubscriber(subscriber, updates, 'fresh');
      }
    }
  }

  protected notifySubscribers(data: Value, mode: DeliveryMode = 'fresh'): void {
    if (!this.#noteDelivery()) return;
    for (const subscriber of [...this.subscribers.values()]) this.deliverToSubscriber(subscriber, data, mode);
  }

  #noteDelivery(): boolean {
    this.deliveryRevision++;
    if (this.isPaused) return false;
    this.lastDeliveredAt = Date.now();
    return true;
  }

  /** Drops live updates until `resume` has been called as often as `pause`. */
  pause(): void {
    this.#pauseCount++;
  }

  resume(): void {
    if (this.#pauseCount > 0) this.#pauseCount--;
  }

  /** Whether the data can be subscribed to now. If not, `connect` is called again later. */
  protected ensureReady(): boolean {
    const { connection, getController } = this.ports;
    if (getController()?.isCurrentlyReinitializing()) {
      this.deferConnect(PERPS_CONSTANTS.ReconnectionCleanupDelayMs);
      return false;
    }
    const { isInitialized, isConnecting } = connection.getConnectionState();
    if (isInitialized) {
      this.#connectRetryCount = 0;
      return true;
    }
    if (isConnecting) {
      DevLogger.log(`${this.name}: ensureReady: awaiting active connection`);
      void this.#awaitConnectionThenConnect();
    } else this.deferConnect(PERPS_CONSTANTS.ConnectRetryDelayMs);
    return false;
  }

  protected deferConnect(delayMs: number): void {
    if (!this.hasSubscribers) {
      this.#connectRetryCount = 0;
      return;
    }
    const limit = StreamChannel.MAX_CONNECT_RETRIES;
    if (this.#connectRetryCount >= limit) {
      DevLogger.log(`${this.name}: Max connect retries exceeded (${limit}), giving up`);
      this.#connectRetryCount = 0;
      return;
    }
    this.#connectRetryCount++;
    clearTimeout(this.#deferConnectTimer);
    this.#deferConnectTimer = setTimeout(() => {
      this.#deferConnectTimer = undefined;
      this.connect();
    }, delayMs);
  }

  async #awaitConnectionThenConnect(): Promise<void> {
    if (this.#deferConnectTimer) return;
    const marker = setTimeout(() => {}, 0);
    this.#deferConnectTimer = marker;
    const forgetMarker = () => {
      if (this.#deferConnectTimer === marker) this.#deferConnectTimer = undefined;
    };
    try {
      await this.ports.connection.waitForConnection();
      forgetMarker();
      if (this.hasSubscribers) this.connect();
    } catch {
      forgetMarker();
      if (!this.hasSubscribers) return;
      DevLogger.log(`${this.name}: awaitConnectionThenConnect: connection failed, falling back to polling`);
      this.deferConnect(PERPS_CONSTANTS.ConnectRetryDelayMs);
    }
  }

  /** Starts the subscription to the exchange. `begin` may call back before it returns. */
  protected open(begin: () => () => void): void {
    let end: (() => void) | undefined;
    let hasEnded = false;
    this.wsSubscription = () => {
      hasEnded = true;
      end?.();
    };
    end = begin();
    if (hasEnded) end();
  }

  /** Ends the subscription to the exchange, but keeps this channel's subscribers. */
  disconnect(): void {
    this.#hooks.onDisconnect?.();
    this.#connectRetryCount = 0;
    clearTimeout(this.#deferConnectTimer);
    this.#deferConnectTimer = undefined;
    this.#startAfresh();
    const end = this.wsSubscription;
    this.wsSubscription = undefined;
    end?.();
    this.endOpenFirstDataTrace();
  }

  protected dropPendingUpdates(): void {
    for (const subscriber of this.subscribers.values()) dropPending(subscriber);
  }

  #startAfresh(): void {
    for (const subscriber of this.subscribers.values()) {
      dropPending(subscriber);
      subscriber.hasReceivedFirstFreshUpdate = false;
    }
  }

  /** Clears all data and notifies the subscribers. The next subscriber or `reconnect` loads it again. */
  clearCache(): void {
    this.endOpenFirstDataTrace();
    this.#startAfresh();
    if (this.isOpen) this.disconnect();
    this.lastDeliveredAt = undefined;
    this.emptyCache();
    this.#hooks.onClear?.();
    const cleared = this.getClearedData();
    for (const subscriber of [...this.subscribers.values()]) this.#call(subscriber, cleared);
  }

  /** Subscribes again on a new connection. Received data is kept. */
  reconnect(): void {
    this.disconnect();
    if (this.hasSubscribers) this.connect();
  }

  /** Subscribes again after giving up, or reloads outdated data. */
  resubscribe(): void {
    if (this.hasSubscribers) this.connect();
  }

  /** Delivers throttled updates at once. */
  flushThrottledDeliveries(): void {
    for (const subscriber of [...this.subscribers.values()]) {
      if (subscriber.timer) this.#deliverPending(subscriber);
    }
  }
}

function dropPending(subscriber: Subscriber<never> | Subscriber<unknown>): void {
  clearTimeout(subscriber.timer);
  subscriber.timer = undefined;
  subscriber.pendingUpdate = undefined;
}
