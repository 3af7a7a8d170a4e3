type Entry<Value> = { payload: Value; lastFetched?: number };

type CacheOptions<Value> = {
  key: string;
  /** In milliseconds. */
  ttl: number;
  readCache(key: string): Entry<Value> | undefined;
  fetchFresh(): Promise<Value>;
  writeCache(key: string, value: Value): void;
  /** If set, a stale value is returned at once, and this is called with the fresh one. */
  swrCallback?(before: Value, after: Value): void;
  log?(message: string, error: unknown): void;
};

/** Returns the cached value while it is recent enough, and otherwise fetches a new one. */
export async function wrapWithCache<Value>(options: CacheOptions<Value>): Promise<Value> {
  const { key, ttl, readCache, fetchFresh, writeCache, swrCallback, log } = options;
  try {
    const known = readCache(key);
    if (known?.lastFetched && isAtMost(ttl, known.lastFetched)) return known.payload;
    if (known && swrCallback) {
      void fetchFresh()
        .then((fresh) => {
          writeCache(key, fresh);
          swrCallback(known.payload, fresh);
        })
        .catch((error) => log?.('SWR revalidation failed:', error));
      return known.payload;
    }
  } catch (error) {
    log?.('Cache could not be read:', error);
  }
  const fresh = await fetchFresh();
  try {
    writeCache(key, fresh);
  } catch (error) {
    log?.('Cache could not be written:', error);
  }
  return fresh;
}

/** A time in the future counts as too old: the clock was set back. */
function isAtMost(ageMs: number, time: number): boolean {
  const passedMs = Date.now() - time;
  return passedMs >= 0 && passedMs <= ageMs;
}
