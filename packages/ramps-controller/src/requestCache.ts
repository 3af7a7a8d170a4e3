export const RequestStatus = { IDLE: 'idle', LOADING: 'loading', SUCCESS: 'success', ERROR: 'error' } as const;
export type RequestStatus = (typeof RequestStatus)[keyof typeof RequestStatus];

/** One entry of the request cache. */
export type RequestState = {
  status: RequestStatus;
  /** Null unless the request succeeded. */
  data: unknown;
  error: string | null;
  errorKey?: string;
  /** When this entry was written. */
  timestamp: number;
  /** When the request started. */
  lastFetchedAt: number;
};

export const DEFAULT_REQUEST_CACHE_TTL = 900_000;
export const DEFAULT_REQUEST_CACHE_MAX_SIZE = 250;

/** An absent parameter counts as null. */
export function createCacheKey(method: string, params: readonly unknown[]): string {
  return `${method}:${JSON.stringify(params)}`;
}

export function isCacheExpired(entry: RequestState, ttl = DEFAULT_REQUEST_CACHE_TTL): boolean {
  return entry.status !== RequestStatus.SUCCESS || Date.now() - entry.timestamp > ttl;
}

export function createLoadingState(): RequestState {
  const now = Date.now();
  return { status: RequestStatus.LOADING, data: null, error: null, timestamp: now, lastFetchedAt: now };
}

export function createSuccessState(data: unknown, lastFetchedAt: number): RequestState {
  return { status: RequestStatus.SUCCESS, data, error: null, timestamp: Date.now(), lastFetchedAt };
}

export function createErrorState(error: string, lastFetchedAt: number, errorKey?: string | null): RequestState {
  const entry = { status: RequestStatus.ERROR, data: null, error, timestamp: Date.now(), lastFetchedAt };
  return errorKey ? { ...entry, errorKey } : entry;
}
