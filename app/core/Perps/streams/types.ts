import type { PerpsController, PerpsPriceUpdate } from '@nembra/perps-controller';
import type { PerpsConnectionState } from '../connection/types';

/** A market's price for the screens. `timestamp` is the time of arrival. */
export type PriceUpdate = PerpsPriceUpdate & { isTradable: boolean };
/** By symbol. */
export type PriceMap = Readonly<Record<string, PriceUpdate>>;

/** A market's best bid and ask. A side without orders is absent. */
export type TopOfBook = Pick<PriceUpdate, 'symbol' | 'timestamp' | 'bestBid' | 'bestAsk' | 'spread'>;

/** The parts of the wallet and the connection that the channels use. */
export type StreamPorts = {
  getController(): PerpsController | undefined;
  /** The trading account's address. */
  getAddress(): string | undefined;
  connection: {
    getConnectionState(): PerpsConnectionState;
    waitForConnection(): Promise<void>;
    isCurrentlyConnecting(): boolean;
  };
};

export type StreamSubscription<Value> = {
  callback(value: Value): void;
  /** The minimum time between two calls, after the first live one. */
  throttleMs?: number;
  /** The markets to be notified about, in channels with data per market. */
  symbols?: readonly string[];
};

export type LifecycleHooks = { onSubscribe?(): void; onDisconnect?(): void; onClear?(): void };

export type ChannelOptions = { ports: StreamPorts; persist?(): void; hooks?: LifecycleHooks };
