/*
 * Tests the data service base class together with the request helper and the service policy
 * beneath it. A small service runs its requests through a fake fetch function, so the tests can
 * count requests and choose each answer. The later tests use the request helper and the policy
 * directly. Fake timers stand in for retry delays, time limits and pauses, which therefore take no
 * real time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import {
  type ActionsOf,
  BaseDataService,
  BrokenCircuitError,
  createServicePolicy,
  type DataServiceInvalidateQueriesAction,
  fetchJson,
  HttpError,
  Messenger,
} from './index';

type TraderActions =
  | DataServiceInvalidateQueriesAction<'TraderService'>
  | ActionsOf<'TraderService', TraderService, 'fetchTrader' | 'fetchFeed'>;

class TraderService extends BaseDataService<'TraderService', Messenger<'TraderService', TraderActions>> {
  fetchTrader(id: string): Promise<unknown> {
    return this.fetchQuery({
      queryKey: ['TraderService:fetchTrader', id],
      // Encoding keeps an id within one path segment: "a/b" becomes "a%2Fb" and adds no further
      // segment.
      queryFn: () => this.getJson(`/traders/${encodeURIComponent(id)}`),
    });
  }

  fetchFeed(cursor?: string): Promise<unknown> {
    return this.fetchInfiniteQuery(
      { queryKey: ['TraderService:fetchFeed'], queryFn: ({ pageParam }) => this.getJson(`/feed/${pageParam ?? ''}`) },
      cursor,
    );
  }
}

function setUp(respond: (url: string) => Response) {
  const fetchFunction = vi.fn(async (url: string) => respond(url));
  const messenger: Messenger<'TraderService', TraderActions> = new Messenger({ namespace: 'TraderService' });
  const service = new TraderService({
    name: 'TraderService',
    messenger,
    baseUrl: 'https://social.test/v1',
    fetchFunction,
  });
  return { service, messenger, fetchFunction };
}

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

it('reuses a fresh response, and requests a stale one again', async () => {
  const { service, messenger, fetchFunction } = setUp((url) => Response.json({ url }));
  // Both calls start before a response exists and have the same key, so they share one request.
  const both = await Promise.all([service.fetchTrader('a/b'), service.fetchTrader('a/b')]);
  expect(both[1]).toEqual({ url: 'https://social.test/v1/traders/a%2Fb' });
  expect(fetchFunction).toHaveBeenCalledTimes(1);
  // The filter matches by the beginning of the key, so it covers every id. It only marks the
  // response as stale; the second request comes from the next `fetchTrader`.
  await messenger.call('TraderService:invalidateQueries', { queryKey: ['TraderService:fetchTrader'] });
  await service.fetchTrader('a/b');
  expect(fetchFunction).toHaveBeenCalledTimes(2);
  // The two pages have keys ending in `pageParam` "next" and null, so neither is answered with the
  // other's cached response.
  expect(await service.fetchFeed('next')).not.toEqual(await service.fetchFeed());
});

it('retries a broken service but not a refusal, and caches neither', async () => {
  let status = 404;
  // Builds a new response for each request, because a body can be read only once, and reads
  // `status` at that moment, so the test can switch it between attempts.
  const { service, fetchFunction } = setUp(() => new Response('{}', { status }));
  await expect(service.fetchTrader('a')).rejects.toEqual(new HttpError(404, 'social.test answered with status 404'));
  expect(fetchFunction).toHaveBeenCalledTimes(1);
  status = 503;
  const answer = service.fetchTrader('a');
  await vi.advanceTimersByTimeAsync(1_000);
  status = 200;
  await vi.runAllTimersAsync();
  expect(await answer).toEqual({});
});

it('stops waiting for a response that never ends', async () => {
  // The headers arrive but the body never does, so the time limit must also cover reading the
  // body.
  const neverEnds = async () => ({ ok: true, text: () => new Promise(() => undefined) }) as unknown as Response;
  const answer = fetchJson('https://node.test/v3/secret-key', { fetchFunction: neverEnds, timeoutMs: 5_000 });
  // Attached before the clock advances; otherwise the promise would be rejected while nothing
  // handles it.
  const outcome = expect(answer).rejects.toThrow('node.test did not answer within 5000 ms');
  await vi.advanceTimersByTimeAsync(5_000);
  await outcome;
});

it('pauses requests to a failing service, then tests it with one', async () => {
  const policy = createServicePolicy({ maxRetries: 0, maxConsecutiveFailures: 2, circuitBreakDurationMs: 1_000 });
  const onBreak = vi.fn();
  policy.onBreak(onBreak);
  const task = vi.fn(async () => {
    throw new Error('down');
  });
  await expect(policy.execute(task)).rejects.toThrow('down');
  await expect(policy.execute(task)).rejects.toThrow('down');
  // Without retries each call is one attempt. Two failures reach the limit of 2, so the third call
  // is refused without running the task, whose count stays at 2.
  await expect(policy.execute(task)).rejects.toThrow(BrokenCircuitError);
  expect(task).toHaveBeenCalledTimes(2);
  expect(onBreak).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(1_000);
  expect(await policy.execute(async () => 'up')).toBe('up');
});

it('tries a service again when the clock was set back during its pause', async () => {
  const policy = createServicePolicy({ maxRetries: 0, maxConsecutiveFailures: 1 });
  await expect(policy.execute(() => Promise.reject(new Error('down')))).rejects.toThrow('down');
  // Sets the clock back by an hour right after the break. A pause measured only by the clock would
  // now last an hour longer.
  vi.setSystemTime(Date.now() - 3_600_000);
  expect(await policy.execute(async () => 'up')).toBe('up');
});
