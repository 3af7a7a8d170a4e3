import type { VornOrder } from '@nembra/vorn-protocol';
import { useIsFocused } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import type { VornPageContext } from '~/components/UI/VornProgramme';
import { getVornOrders, withRestoredVornSession } from '~/util/vorn';

export type VornOrderHistoryState = {
  /** Identifies the wallet and chain of the orders. */
  contextKey: string;
  orders: VornOrder[];
  nextCursor?: string;
  hasMore: boolean;
  isLoaded: boolean;
  loading: boolean;
  loadingMore: boolean;
  failed: boolean;
};

const nothingOf = (contextKey: string): VornOrderHistoryState => ({
  contextKey,
  orders: [],
  hasMore: false,
  isLoaded: false,
  loading: false,
  loadingMore: false,
  failed: false,
});

/**
 * The wallet's orders, page by page. Only the latest load counts, and a background refresh never interrupts another
 * load.
 */
export function useVornOrderHistory({ config, wallet, isConnected }: VornPageContext) {
  const contextKey = `${wallet.toLowerCase()}:${config.chainId}`;
  const [known, setState] = useState(() => nothingOf(contextKey));
  const state = known.contextKey === contextKey ? known : nothingOf(contextKey);
  const lastLoad = useRef(0);
  const inFlight = useRef(0);
  const isFocused = useIsFocused();

  const read = useCallback(
    async (cursor?: string, isSilent = false) => {
      if (isSilent && inFlight.current > 0) return;
      const load = ++lastLoad.current;
      inFlight.current++;
      const change = (apply: (state: VornOrderHistoryState) => Partial<VornOrderHistoryState>) =>
        setState((latest) => {
          const own = latest.contextKey === contextKey ? latest : nothingOf(contextKey);
          return { ...own, ...apply(own) };
        });
      change(({ failed }) => ({
        ...(cursor ? { loadingMore: !isSilent } : { nextCursor: undefined, hasMore: false, loading: !isSilent }),
        failed: isSilent && failed,
      }));
      try {
        const page = await withRestoredVornSession(wallet, config.chainId, (session) =>
          getVornOrders(config, session, cursor),
        );
        if (load !== lastLoad.current) return;
        change(({ orders }) => {
          const listed = new Set(orders.map(({ id }) => id));
          const added = page.orders.filter(({ id }) => !listed.has(id));
          const { nextCursor, hasMore } = page;
          const rest = { nextCursor, hasMore, isLoaded: true, loading: false, loadingMore: false, failed: false };
          return { ...rest, orders: cursor ? [...orders, ...added] : page.orders };
        });
      } catch {
        if (load === lastLoad.current) {
          change(({ failed }) => ({ loading: false, loadingMore: false, failed: !isSilent || failed }));
        }
      } finally {
        inFlight.current = Math.max(0, inFlight.current - 1);
      }
    },
    [config, wallet, contextKey],
  );

  const isShown = isConnected && isFocused;
  const hasLoaded = useRef<string>(undefined);
  useEffect(() => {
    if (!isShown) return;
    // Refresh orders that are already visible without a loading indicator.
    read(undefined, hasLoaded.current === contextKey);
    hasLoaded.current = contextKey;
  }, [isShown, read, contextKey]);
  return { ...state, load: () => read(), loadMore: () => read(state.nextCursor) };
}
