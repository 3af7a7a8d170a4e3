type Entry<Value> = { payload: Value; lastFetched?: number };

type CacheOptions<Value> = {
  key: string;
  /** In milliseconds. */
  ttl: number;
  readCache(key: string): Entry<Value> | undefined;
  fetchFresh(): Promise<Value>;
  writeCache(key: string, value: Value): void;
  /** With it a stale value is given at once, and this hears of the fresh one. */
  swrCallback?(before: Value, after: Value): void;
  log?(message: string, error: unknown): void;
};

/** Gives what is known while it is young enough, and otherwise asks. */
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

/** A time that lies ahead is old: the clock was set back. */
function isAtMost(ageMs: number, time: number): boolean {
  const passedMs = Date.now() - time;
  return passedMs >= 0 && passedMs <= ageMs;
}
