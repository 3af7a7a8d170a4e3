/*
 * Subscribes to the order book through the controller once the connection is initialized, and does
 * its own throttling. Books pass from the controller's callback through `deliver`, or wait in
 * `pending` until the running pause ends.
 */
import type { PerpsOrderBook } from '@nembra/perps-controller';
import { getPerpsController } from '~/core/Perps';
import { usePerpsConnectionState } from './usePerpsConnectionState';
import { useStreamValue } from './useStreamValue';

type Told = { book?: PerpsOrderBook; error?: Error };

/** A market's order book with `levels` levels per side. */
export function usePerpsLiveOrderBook({
  symbol,
  enabled = true,
  levels = 10,
  throttleMs = 0,
}: {
  symbol: string;
  enabled?: boolean;
  levels?: number;
  throttleMs?: number;
}): { orderBook: PerpsOrderBook | null; isLoading: boolean; error: Error | null } {
  const { isInitialized } = usePerpsConnectionState();
  const isWanted = enabled && Boolean(symbol);
  const key = isWanted && isInitialized ? [symbol, levels, throttleMs].join('|') : undefined;
  const { book, error } =
    useStreamValue<Told>('market', key, (stream, tell) => {
      let pending: PerpsOrderBook | undefined;
      let pause: ReturnType<typeof setTimeout> | undefined;
      // With a throttle of 1000 ms, a book at 0 ms is told at once. Books at 300 and 700 ms only
      // replace each other in `pending`, and the later one is told at 1000 ms, which starts the
      // next pause. If nothing is pending when a pause ends, the next book is told immediately.
      const deliver = (next: PerpsOrderBook) => {
        pending = undefined;
        pause = throttleMs > 0 ? setTimeout(() => deliverPending(), throttleMs) : undefined;
        tell({ book: next });
      };
      const deliverPending = () => {
        pause = undefined;
        if (pending) deliver(pending);
      };
      // Remembers the scope at subscription, so that books arriving after the scope has changed
      // are dropped.
      const scope = stream.getMarketScope();
      const leave = getPerpsController()?.subscribeToOrderBook({
        symbol,
        levels,
        callback: (next) => {
          if (scope !== stream.getMarketScope()) return;
          if (pause) pending = next;
          else deliver(next);
        },
        onError: (failure) => tell({ error: failure }),
      });
      return () => {
        // Stops a waiting book from being told after the subscription has been left.
        clearTimeout(pause);
        leave?.();
      };
    }) ?? {};
  return { orderBook: book ?? null, isLoading: isWanted && !book && !error, error: error ?? null };
}
