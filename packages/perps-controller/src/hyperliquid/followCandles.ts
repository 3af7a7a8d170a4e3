import { correctedNow, wait } from '@nembra/controller-host';
import type { CandleWsEvent } from '@nktkas/hyperliquid';
import { CANDLE_PERIOD_MS, calculateCandleCount } from '../constants/connection';
import type { PerpsCandleRequest, PerpsCandlesParams, Unsubscribe } from '../types/provider';
import type { PerpsCandle, PerpsCandleData } from '../types/records';
import { ensureError } from '../utils/errors';
import type { SharedChannels } from './SharedChannels';

const LEAST_CANDLES = 500;
/**
 * The number of candles in the first request: a week of monthly candles would be one, and a week of minutes more than a
 * chart shows.
 */
const HISTORY = { least: 200, most: 1_500 };
const RETRY_DELAYS_MS = [1_000, 3_000];

/** Past candles together with the one still changing. `onError` is called once, when the subscription ends. */
export function followCandles({
  symbol,
  interval,
  duration,
  callback,
  onError,
  channels,
  followConnection,
  fetchHistoricalCandles,
}: PerpsCandlesParams & {
  callback: (data: PerpsCandleData) => void;
  channels: SharedChannels;
  /** Calls back after every reconnection. */
  followConnection(onConnect: () => void): Unsubscribe;
  fetchHistoricalCandles(request: PerpsCandleRequest): Promise<PerpsCandleData>;
}): Unsubscribe {
  const wanted = duration ? calculateCandleCount(duration, interval) : 100;
  const limit = Math.min(Math.max(wanted, HISTORY.least), HISTORY.most);
  const periodMs = CANDLE_PERIOD_MS[interval];
  let candles: PerpsCandle[] | undefined;
  let newest: PerpsCandle | undefined;
  let isLoading = false;
  let hasGap = false;
  let hasEnded = false;

  const isGap = (from: number, to: number) => to > from + periodMs * 1.5;

  const publish = () => {
    if (!candles || hasEnded) return;
    const last = candles.at(-1);
    // The channel's last message may be older than the history.
    if (newest && newest.time >= (last?.time ?? 0)) {
      candles = [...(last?.time === newest.time ? candles.slice(0, -1) : candles), newest];
    }
    candles = candles.slice(-Math.max(limit, LEAST_CANDLES));
    callback({ symbol, interval, candles });
  };
  const load = async () => {
    if (isLoading) return;
    isLoading = true;
    try {
      // Without an end time, an answer from before the gap could be reused. On a slow clock it must not cut off the
      // newest candle.
      let endTime = correctedNow();
      const history = await retry(() => {
        endTime = Math.max(correctedNow(), (newest?.time ?? 0) + periodMs);
        return fetchHistoricalCandles({ symbol, interval, limit, ...(hasGap && { endTime }) });
      });
      // The answer is shared with other callers.
      candles = [...history.candles];
      // While this request ran, a live candle may have arrived beyond its end.
      const lastTime = candles.at(-1)?.time ?? 0;
      hasGap = newest !== undefined && newest.time >= endTime && isGap(lastTime, newest.time);
      publish();
    } catch (error) {
      // A chart that already has candles stays, and the next message completes it.
      if (hasEnded || candles) return;
      end();
      onError?.(ensureError(error, 'subscribeToCandles'));
    } finally {
      isLoading = false;
    }
    if (hasGap && !hasEnded) await load();
  };
  const leave = channels.listen<CandleWsEvent>(
    `candle|${symbol}|${interval}`,
    (client, ...rest) => client.candle({ coin: symbol, interval }, ...rest),
    ({ t, o, h, l, c, v }) => {
      const last = candles?.at(-1);
      newest = { time: t, open: o, high: h, low: l, close: c, volume: v };
      if (last && isGap(last.time, t)) hasGap = true;
      if (hasGap) void load();
      publish();
    },
  );
  // The changing candle may have ended while disconnected.
  const leaveConnection = followConnection(() => {
    if (!candles) return;
    hasGap = true;
    void load();
  });
  const end = () => {
    hasEnded = true;
    leave();
    leaveConnection();
  };
  void load();
  return end;
}

async function retry<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  for (const delayMs of RETRY_DELAYS_MS) {
    try {
      return await ask();
    } catch {
      await wait(delayMs);
    }
  }
  return ask();
}
