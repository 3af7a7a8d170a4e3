/**
 * Sets how long query data counts as fresh and how long it is kept, in milliseconds, and gives the
 * types for a query and its caller's settings. `MINUTE_MS / 4` is 15 seconds, and a stale time of
 * 0 makes data stale at once.
 */
const MINUTE_MS = 60_000;

export const STALE_TIMES = {
  ACTIVE_NETWORKS: 10 * MINUTE_MS,
  BALANCES: MINUTE_MS / 4,
  EXCHANGE_RATES: 5 * MINUTE_MS,
  PRICES: MINUTE_MS / 2,
  SUPPORTED_NETWORKS: 15 * MINUTE_MS,
  TOKEN_LIST: 10 * MINUTE_MS,
  TOKEN_METADATA: 5 * MINUTE_MS,
  TRANSACTIONS: 0,
  TRENDING: 2 * MINUTE_MS,
} as const;

export const GC_TIMES = { SHORT: 2 * MINUTE_MS, DEFAULT: 5 * MINUTE_MS, EXTENDED: 30 * MINUTE_MS } as const;

type QuerySettings = {
  enabled?: boolean;
  retry?: boolean | number;
  refetchInterval?: number | false;
  refetchOnWindowFocus?: boolean;
};

export type FetchOptions = QuerySettings & { staleTime?: number; gcTime?: number };

export type QueryDescription<Data> = QuerySettings & {
  queryKey: readonly unknown[];
  queryFn(context: { signal?: AbortSignal }): Promise<Data>;
  staleTime: number;
  gcTime: number;
};

/** The caller's settings besides the two times. */
export function getQueryOptionsOverrides({ staleTime, gcTime, ...settings }: FetchOptions = {}): QuerySettings {
  // A new object without the two times. A key passed as `undefined` stays in it and would
  // overwrite an earlier value when spread.
  return settings;
}
