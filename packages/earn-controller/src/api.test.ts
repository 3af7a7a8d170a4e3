/*
 * Runs the API services against a stubbed fetch, so no request leaves the process. The tests check
 * which answers are refused, which URLs are built and which parameters are left out.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { buildUrlWithParams, LendingApiService, PooledStakingApiService, TronStakingApiService } from './index';

const options = { url: 'https://staking.example' };
const answer = (body: string, status = 200) => {
  // Creates a new Response for each call, because a body can be read only once. The mock is
  // returned so that a test can inspect the requested URLs.
  const fetching = vi.fn(async (_url: string) => new Response(body, { status }));
  vi.stubGlobal('fetch', fetching);
  return fetching;
};
afterEach(() => vi.unstubAllGlobals());

// Three of the four cases have status 200: a success status alone does not make an answer
// acceptable.
it.each([
  { body: '{"markets":[]}', status: 500, message: 'Request failed with status 500' },
  { body: 'null', status: 200, message: /calling lending\/markets: null$/ },
  {
    body: '{"name":"HttpException","status":404,"message":"No pool"}',
    status: 200,
    message: 'Request failed with synthetic status code 404. No pool',
  },
  { body: '{"markets":7}', status: 200, message: /Invalid type/ },
])('refuses $body with status $status', async ({ body, status, message }) => {
  answer(body, status);
  await expect(new LendingApiService(options).getMarkets()).rejects.toThrow(message);
});

it('requests only the witnesses of Tron chains, by type', async () => {
  const fetching = answer('{"witnesses":[]}');
  const service = new TronStakingApiService(options);
  await expect(service.getWitnesses(1, 7 as never)).rejects.toThrow('not supported on chainId: 1');
  await expect(service.getWitnesses(728_126_428, 1.5 as never)).rejects.toThrow('Invalid witnessType: 1.5');
  await service.getWitnesses(728_126_428);
  await service.getWitnesses(728_126_428, 2);
  const path = 'https://staking.example/v1/tron-staking/728126428/witnesses';
  // Just two URLs are expected, since the refused calls throw before fetching. The default type 0
  // adds no parameter.
  expect(fetching.mock.calls.map(([url]) => url)).toEqual([path, `${path}?witnessType=2`]);
});

it('refuses stakes with an invalid exit request, since its money would silently be missing', async () => {
  const stakes = {
    account: `0x${'1'.repeat(40)}`,
    assets: '1',
    lifetimeRewards: '0',
    exitRequests: [{ totalShares: '5' }],
  };
  answer(JSON.stringify({ accounts: [stakes], exchangeRate: '1' }));
  await expect(new PooledStakingApiService(options).getPooledStakes([stakes.account], 1)).rejects.toThrow();
});

it('leaves empty parameters out of a query', () => {
  // The comma of a joined list is encoded as %2C. An empty list, zero and an empty record are
  // dropped.
  expect(buildUrlWithParams('a', { list: ['x', 'y'], none: [], zero: 0, record: {}, on: true })).toBe(
    'a?list=x%2Cy&on=true',
  );
  // Nothing remains here, so the question mark is missing too.
  expect(buildUrlWithParams('a', { '': 1, no: false })).toBe('a');
});
