/*
 * Exposes the account streams for positions, orders, fills and balance as hooks. Each one
 * subscribes through `useStreamValue` under a key made from its throttle, then turns the told
 * value into a result that can be rendered at once, plus a loading flag. Until data arrives, the
 * list hooks return shared empty lists.
 */
import type { PerpsAccountState, PerpsOrder, PerpsOrderFill, PerpsPosition } from '@nembra/perps-controller';
import { useStreamValue } from './useStreamValue';

type Options = { throttleMs?: number };

/**
 * One frozen list per type keeps the same reference between renders, so effects and memos that
 * depend on an empty list do not run again.
 */
const NO_POSITIONS: readonly PerpsPosition[] = Object.freeze([]);
const NO_ORDERS: readonly PerpsOrder[] = Object.freeze([]);
const NO_FILLS: readonly PerpsOrderFill[] = Object.freeze([]);

/** The selected account's positions. An empty list only means none once `isInitialLoading` is false. */
export function usePerpsLivePositions({ throttleMs = 0, isEnabled = true }: Options & { isEnabled?: boolean } = {}): {
  positions: readonly PerpsPosition[];
  isInitialLoading: boolean;
} {
  const positions = useStreamValue<PerpsPosition[] | null>(
    'account',
    isEnabled ? `${throttleMs}` : undefined,
    (stream, callback) => stream.positions.subscribe({ callback, throttleMs }),
  );
  // Both null and a value not told yet count as loading. An empty array is truthy, so an account
  // without positions ends the loading state.
  return { positions: positions ?? NO_POSITIONS, isInitialLoading: !positions };
}

/** The selected account's open orders. */
export function usePerpsLiveOrders({ throttleMs = 0 }: Options = {}): {
  orders: readonly PerpsOrder[];
  isInitialLoading: boolean;
} {
  const orders = useStreamValue<PerpsOrder[] | null>('account', `${throttleMs}`, (stream, callback) =>
    stream.orders.subscribe({ callback, throttleMs }),
  );
  return { orders: orders ?? NO_ORDERS, isInitialLoading: !orders };
}

/** The selected account's latest trades, newest first. */
export function usePerpsLiveFills({ throttleMs = 0 }: Options = {}): {
  fills: readonly PerpsOrderFill[];
  isInitialLoading: boolean;
} {
  const told = useStreamValue<{ fills: PerpsOrderFill[]; isKnown: boolean }>(
    'account',
    `${throttleMs}`,
    (stream, tell) =>
      stream.fills.subscribe({
        throttleMs,
        // The list alone cannot tell "no trades" from "not loaded", because null becomes an empty
        // list here. The snapshot is therefore checked at each callback, and loading lasts while
        // it is null.
        callback: (fills) => tell({ fills: fills ?? [], isKnown: stream.fills.getSnapshot() !== null }),
      }),
  );
  return { fills: told?.fills ?? NO_FILLS, isInitialLoading: !told?.isKnown };
}

/** The selected account's balance. */
export function usePerpsLiveAccount({ throttleMs = 0 }: Options = {}): {
  account: PerpsAccountState | null;
  isInitialLoading: boolean;
} {
  const account = useStreamValue<PerpsAccountState | null>('account', `${throttleMs}`, (stream, callback) =>
    stream.account.subscribe({ callback, throttleMs }),
  );
  return { account: account ?? null, isInitialLoading: !account };
}
