/*
 * Opens a line to the gateway when four conditions hold, and shares it among the subscribers of
 * channels. An unlock, a sign-in, a call of `connect` or an expired retry timer leads to `#open`,
 * which checks the conditions; a lock, a sign-out or `disconnect` leads to `#close`. The map of
 * subscriptions outlives a line, and its channels are sent again whenever the gateway accepts a
 * new one. Notifications travel from the line through `#deliver` to the callbacks, and changes of
 * state are published.
 */
import { GatewayLine } from './GatewayLine';
import type {
  BackendWebSocketServiceMessenger,
  BackendWebSocketServiceMethods,
  ChannelCallback,
  ChannelNotification,
  ChannelSubscription,
  ConnectionInfo,
  ConnectionState,
  TraceFunction,
} from './types';

export type BackendWebSocketServiceOptions = {
  messenger: BackendWebSocketServiceMessenger;
  url: string;
  /** Called before each connection. */
  isEnabled?(): boolean;
  traceFn?: TraceFunction;
  /**
   * After this much silence the service sends a ping. It closes the connection if as much time again, but at most 10
   * seconds, brings no answer.
   */
  silenceMs?: number;
};

/**
 * Adds the callback, which `#deliver` needs but which the type hides from callers that look up
 * subscriptions.
 */
type Kept = ChannelSubscription & { callback: ChannelCallback };

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 60_000;
const SILENCE_MS = 25_000;
/** A connection must last this long before the retry pause is reset. */
const STEADY_MS = 30_000;

/**
 * The web socket to the product's gateway. It is open while the wallet is unlocked and signed in and the app is in
 * the foreground. Subscriptions survive interruptions.
 */
export class BackendWebSocketService implements BackendWebSocketServiceMethods {
  readonly name = 'BackendWebSocketService';
  readonly #options: BackendWebSocketServiceOptions;
  readonly #messenger: BackendWebSocketServiceMessenger;
  readonly #subscriptions = new Map<string, Kept>();
  readonly #listeners = new Map<string, ChannelCallback>();

  /**
   * Starts as false, so nothing opens before the first unlock event, even after `connect`.
   */
  #isUnlocked = false;
  #isWanted = true;
  #isSignedIn: boolean | undefined;
  #state: ConnectionState = 'disconnected';
  #connections = 0;
  #nextId = 1;
  #line: GatewayLine | undefined;
  /**
   * Doubles whenever a line is lost: 1, 2, 4, 8, 16, 32 and then 60 seconds.
   */
  #pauseMs = FIRST_PAUSE_MS;
  #retry: ReturnType<typeof setTimeout> | undefined;

  constructor(options: BackendWebSocketServiceOptions) {
    this.#options = options;
    const { messenger } = options;
    this.#messenger = messenger;
    messenger.registerMethodActionHandlers(this, [
      'addChannelCallback',
      'channelHasSubscription',
      'connect',
      'disconnect',
      'findSubscriptionsByChannelPrefix',
      'forceReconnection',
      'getConnectionInfo',
      'getSubscriptionsByChannel',
      'removeChannelCallback',
      'subscribe',
    ]);
    messenger.subscribe('KeyringController:unlock', () => {
      this.#isUnlocked = true;
      this.#open();
    });
    messenger.subscribe('KeyringController:lock', () => {
      this.#isUnlocked = false;
      this.#close();
    });
    messenger.subscribe(
      'AuthenticationController:stateChange',
      (isSignedIn: boolean) => {
        this.#isSignedIn = isSignedIn;
        if (isSignedIn) this.#open();
        else this.#close();
      },
      (state) => state.isSignedIn,
    );
  }

  async connect(): Promise<void> {
    this.#isWanted = true;
    this.#open();
  }

  async disconnect(): Promise<void> {
    this.#isWanted = false;
    this.#close();
  }

  async forceReconnection(): Promise<void> {
    // `#open` does nothing while a line exists, so the old one has to go first.
    this.#close();
    this.#open();
  }

  subscribe({ channels, callback }: { channels: readonly string[]; callback: ChannelCallback }): ChannelSubscription {
    const subscriptionId = String(this.#nextId++);
    // Subscribe to each channel once, however many listeners it has.
    const unused = () => [...new Set(channels)].filter((channel) => !this.channelHasSubscription(channel));
    // Compute this before the subscription is stored. Afterwards its own channels would count as
    // taken, and nothing would be sent.
    const fresh = unused();
    const unsubscribe = () => {
      // Delete the entry first, so that `unused` finds the channels that no other subscription
      // needs. A second call deletes nothing and sends nothing.
      if (this.#subscriptions.delete(subscriptionId)) this.#tell('unsubscribe', unused());
    };
    const subscription = { subscriptionId, channels, callback, unsubscribe };
    this.#subscriptions.set(subscriptionId, subscription);
    this.#tell('subscribe', fresh);
    return subscription;
  }

  getConnectionInfo(): ConnectionInfo {
    return { state: this.#state, connections: this.#connections };
  }

  channelHasSubscription(channel: string): boolean {
    return this.getSubscriptionsByChannel(channel).length > 0;
  }

  getSubscriptionsByChannel(channel: string): ChannelSubscription[] {
    return [...this.#subscriptions.values()].filter(({ channels }) => channels.includes(channel));
  }

  findSubscriptionsByChannelPrefix(prefix: string): ChannelSubscription[] {
    return [...this.#subscriptions.values()].filter(({ channels }) =>
      channels.some((channel) => channel.startsWith(prefix)),
    );
  }

  addChannelCallback({ channelName, callback }: { channelName: string; callback: ChannelCallback }): void {
    // A channel has one such callback, and a later one replaces it. The gateway isn't told.
    this.#listeners.set(channelName, callback);
  }

  removeChannelCallback(channelName: string): boolean {
    return this.#listeners.delete(channelName);
  }

  destroy(): void {
    // With this false, a later unlock or sign-in opens no line.
    this.#isWanted = false;
    this.#close();
    this.#subscriptions.clear();
    this.#listeners.clear();
  }

  #mayConnect(): boolean {
    // Ask once; after that the state change handler keeps the value current.
    this.#isSignedIn ??= this.#messenger.call('AuthenticationController:isSignedIn');
    return this.#isWanted && this.#isUnlocked && this.#isSignedIn && (this.#options.isEnabled?.() ?? true);
  }

  #open(): void {
    // A retry that finds a condition unmet schedules no further one. The next event or call has to
    // open the line.
    if (this.#line || !this.#mayConnect()) return;
    clearTimeout(this.#retry);
    const line = new GatewayLine({
      url: this.#options.url,
      silenceMs: this.#options.silenceMs ?? SILENCE_MS,
      getToken: () => this.#messenger.call('AuthenticationController:getBearerToken'),
      onOpen: () => {
        // Count first, because the event that `#setState` publishes carries this number.
        this.#connections += 1;
        const channels = [...this.#subscriptions.values()].flatMap((subscription) => subscription.channels);
        // Send before the state changes. A listener that subscribes during the event sends its
        // channels through `#tell`, and they would otherwise be sent twice.
        line.send('subscribe', [...new Set(channels)]);
        this.#setState('connected');
      },
      onNotification: (notification) => this.#deliver(notification),
      onEnd: (heldMs) => {
        this.#line = undefined;
        this.#setState('disconnected');
        // A line that the gateway never accepted reports 0 and keeps the longer pause.
        if (heldMs >= STEADY_MS) this.#pauseMs = FIRST_PAUSE_MS;
        // Randomise the pause, so that phones don't all reconnect at the same moment after an outage.
        this.#retry = setTimeout(() => this.#open(), this.#pauseMs * (0.5 + Math.random() / 2));
        this.#pauseMs = Math.min(this.#pauseMs * 2, LONGEST_PAUSE_MS);
      },
    });
    this.#line = line;
    this.#setState('connecting');
    void this.#options.traceFn?.({ name: 'Backend Web Socket Connection' }, () => line.settled);
  }

  #close(): void {
    clearTimeout(this.#retry);
    this.#pauseMs = FIRST_PAUSE_MS;
    // `end` doesn't lead to `onEnd`, so the line and the state are reset here and no retry is
    // scheduled.
    this.#line?.end();
    this.#line = undefined;
    this.#setState('disconnected');
  }

  #deliver(notification: ChannelNotification): void {
    const { channel } = notification;
    // Use a copy, because a callback may subscribe. The new subscription then doesn't get this
    // notification.
    for (const { channels, callback } of [...this.#subscriptions.values()]) {
      if (channels.includes(channel)) callback(notification);
    }
    this.#listeners.get(channel)?.(notification);
  }

  #tell(type: 'subscribe' | 'unsubscribe', channels: readonly string[]): void {
    // Without a connection nothing is lost: `onOpen` sends the channels of the whole map.
    if (this.#state === 'connected') this.#line?.send(type, channels);
  }

  #setState(state: ConnectionState): void {
    if (this.#state === state) return;
    this.#state = state;
    this.#messenger.publish('BackendWebSocketService:connectionStateChanged', this.getConnectionInfo());
  }
}
