/*
 * Maps a candle series to a gateway channel and hands each notification that parses as a candle to
 * the caller. The functions that end open subscriptions are kept in a set, so that `destroy` can
 * run them all.
 */
import { type Candle, CandleSchema } from '@nembra/api-platform-client';
import { safeParse } from 'valibot';
import type { CandleSeries, OHLCVServiceMessenger, TraceFunction } from './types';

/** Streams the current candle of a market. */
export class OHLCVService {
  readonly name = 'OHLCVService';
  readonly #messenger: OHLCVServiceMessenger;
  readonly #traceFn: TraceFunction | undefined;
  readonly #endings = new Set<() => void>();

  constructor({ messenger, traceFn }: { messenger: OHLCVServiceMessenger; traceFn?: TraceFunction }) {
    this.#messenger = messenger;
    this.#traceFn = traceFn;
  }

  async init(): Promise<void> {
    this.#messenger.registerMethodActionHandlers(this, ['subscribe']);
  }

  /** Subscribes to a market and returns a function that unsubscribes. */
  subscribe({ assetId, interval, currency }: CandleSeries, callback: (candle: Candle) => void): () => void {
    // For example, the interval "1m" and the currency "USD" give a channel that ends in "|1m|usd".
    const channel = ['market-data.v1', assetId, interval, currency.toLowerCase()].join('|');
    let isFirst = true;
    const { unsubscribe } = this.#messenger.call('BackendWebSocketService:subscribe', {
      channels: [channel],
      callback: ({ data }) => {
        const { success, output: candle } = safeParse(CandleSchema, data);
        if (!success) return;
        // Trace the first valid candle of each subscription, not every update.
        if (isFirst) void this.#traceFn?.({ name: 'Live Candles', data: { interval } }, () => undefined);
        isFirst = false;
        callback(candle);
      },
    });
    const end = () => {
      // A second call is harmless: the set and the service both ignore an entry that is already
      // gone.
      this.#endings.delete(end);
      unsubscribe();
    };
    this.#endings.add(end);
    return end;
  }

  destroy(): void {
    for (const end of [...this.#endings]) end();
  }
}
