import type { PerpsController, PerpsPriceUpdate } from '@nembra/perps-controller';
import type { PerpsConnectionState } from '../connection/types';

/** The price of one market as the screens know it. `timestamp` is when it arrived. */
export type PriceUpdate = PerpsPriceUpdate & { isTradable: boolean };
/** By symbol. */
export type PriceMap = Readonly<Record<string, PriceUpdate>>;

/** The best offers of a market. A side that nobody offers is absent. */
export type TopOfBook = Pick<PriceUpdate, 'symbol' | 'timestamp' | 'bestBid' | 'bestAsk' | 'spread'>;

/** What the channels need of the wallet and of the connection. */
export type StreamPorts = {
  getController(): PerpsController | undefined;
  /** Of the account that trades. */
  getAddress(): string | undefined;
  connection: {
    getConnectionState(): PerpsConnectionState;
    waitForConnection(): Promise<void>;
    isCurrentlyConnecting(): boolean;
  };
};

export type StreamSubscription<Value> = {
  callback(value: Value): void;
  /** The least time between two calls after the first live one. */
  throttleMs?: number;
  /** Of the markets that it wants to hear of, where a channel tells them apart. */
  symbols?: readonly string[];
};

export type LifecycleHooks = { onSubscribe?(): void; onDisconnect?(): void; onClear?(): void };

export type ChannelOptions = { ports: StreamPorts; persist?(): void; hooks?: LifecycleHooks };
