import { isYoungerThan } from '@nembra/controller-host';
import { PERFORMANCE_CONFIG } from '../constants/perpsConfig';

type Stored = { value: unknown; time: number; ttlMs: number };

const inFlight = new Map<string, Promise<unknown>>();
const results = new Map<string, Stored>();

/**
 * Shares one request among callers that ask for the same at once or shortly after. They also share its answer, so copy
 * it before changing it. A forced request starts anew; an older running one still resolves, but its answer is not
 * cached.
 */
export function coalescePerpsRestRequest<Value>(
  key: string,
  request: () => Promise<Value>,
  {
    ttlMs = PERFORMANCE_CONFIG.PerpsRestCoalesceTtlMs,
    forceRefresh = false,
  }: { ttlMs?: number; forceRefresh?: boolean } = {},
): Promise<Value> {
  sweepExpired();
  if (forceRefresh) results.delete(key);
  else {
    const stored = results.get(key);
    if (stored) return Promise.resolve(stored.value as Value);
    const running = inFlight.get(key);
    if (running) return running as Promise<Value>;
  }
  const started: Promise<Value> = request().then(
    (value) => {
      if (inFlight.get(key) === started) {
        inFlight.delete(key);
        results.set(key, { value, time: Date.now(), ttlMs });
      }
      return value;
    },
    (error) => {
      if (inFlight.get(key) === started) inFlight.delete(key);
      throw error;
    },
  );
  inFlight.set(key, started);
  return started;
}

export function resetPerpsRestCacheForTests(): void {
  inFlight.clear();
  results.clear();
}

/** Keys contain addresses and time ranges, so most are never requested again. */
function sweepExpired(): void {
  for (const [key, { time, ttlMs }] of results) if (!isYoungerThan(ttlMs, time)) results.delete(key);
}
