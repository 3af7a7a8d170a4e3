import { expect, it, vi } from 'vitest';
import {
  type ApiPlatformClient,
  createApiPlatformClient,
  type QueryDescription,
  STALE_TIMES,
  UNREADABLE_VERDICT,
} from './index';

function setUp(answer: unknown = {}) {
  const fetchFunction = vi.fn(async (_url: string, _init?: RequestInit) => Response.json(answer));
  const apiUrls = { ACCOUNTS: 'https://accounts', PRICES: 'https://prices', TOKEN: 'https://token' };
  const getBearerToken = async () => 'bearer';
  const client = createApiPlatformClient({
    clientProduct: 'p',
    clientVersion: '1',
    apiUrls,
    fetchFunction,
    getBearerToken,
  });
  return { client, fetchFunction };
}

type Describe = (client: ApiPlatformClient) => QueryDescription<unknown>;

it.each<[string, Describe]>([
  [
    'prices/v3/spot-prices?assetIds=b,a&vsCurrency=usd&includeMarketData=true&cacheOnly=false',
    ({ prices }) => prices.getV3SpotPricesQueryOptions(['b', 'a']),
  ],
  [
    'prices/v1/chains/137/spot-prices?tokenAddresses=a&vsCurrency=usd',
    ({ prices }) => prices.getV1TokenPricesQueryOptions('0x89', ['a']),
  ],
  [
    'prices/v2/chains/137/spot-prices?tokenAddresses=a&vsCurrency=usd&includeMarketData=true',
    ({ prices }) => prices.getV2SpotPricesQueryOptions('0x89', ['a']),
  ],
  [
    'prices/v1/chains/137/historical-prices/a?vsCurrency=usd&timePeriod=7d',
    ({ prices }) => prices.getV1HistoricalPricesQueryOptions('0x89', 'a'),
  ],
  [
    'prices/v1/spot-prices/..%2Fother%3Fx?vsCurrency=usd',
    ({ prices }) => prices.getV1SpotPriceByCoinIdQueryOptions('../other?x'),
  ],
  [
    'token/token/1?address=a&includeTokenFees=false&includeName=true',
    ({ token }) => token.getV1TokenMetadataQueryOptions(1, 'a', { includeName: true, includeTokenFees: false }),
  ],
  [
    'token/v3/tokens/trending?chainIds=b,a&sort=h6&minLiquidity=0',
    ({ token }) => token.getV3TrendingTokensQueryOptions(['b', 'a'], { sortBy: 'h6', minLiquidity: 0 }),
  ],
])('asks %s', async (address, describe) => {
  const { client, fetchFunction } = setUp();
  await describe(client)
    .queryFn({})
    .catch(() => {});
  const [url, init] = fetchFunction.mock.calls[0] ?? [];
  expect(url?.replaceAll('%2C', ',')).toBe(`https://${address}`);
  expect(init?.headers).toMatchObject({ authorization: 'Bearer bearer' });
});

it.each<[unknown, Describe]>([
  [{}, ({ prices }) => prices.getV3SpotPricesQueryOptions([])],
  [{}, ({ prices }) => prices.getV1ExchangeRatesQueryOptions('')],
  [{}, ({ prices }) => prices.getV2SpotPricesQueryOptions('', ['a'])],
  [{ id: '', price: 0 }, ({ prices }) => prices.getV1SpotPriceByCoinIdQueryOptions('')],
])('answers %j to an empty list without a request', async (answer, describe) => {
  const { client, fetchFunction } = setUp();
  expect(await describe(client).queryFn({})).toEqual(answer);
  expect(fetchFunction).not.toHaveBeenCalled();
});

it('caches one answer for a set of assets, unless the caller wants a fresh one', async () => {
  const { client, fetchFunction } = setUp();
  await client.prices.fetchV3SpotPrices(['a', 'b']);
  await client.prices.fetchV3SpotPrices(['b', 'a'], { currency: 'usd' });
  expect(fetchFunction).toHaveBeenCalledTimes(1);
  await client.prices.fetchV3SpotPrices(['a', 'b'], {}, { staleTime: 0 });
  client.prices.invalidatePrices();
  await client.prices.fetchV3SpotPrices(['a', 'b']);
  expect(fetchFunction).toHaveBeenCalledTimes(3);
  expect(client.token.getTopAssetsQueryOptions(1, { enabled: false })).toMatchObject({
    queryKey: ['token', 'topAssets', 1],
    enabled: false,
    staleTime: STALE_TIMES.TRENDING,
  });
});

it('keeps the valid entries of prices and lists', async () => {
  const prices = {
    good: { price: 2, marketCap: null },
    none: null,
    text: { price: '2' },
    below: { price: -1 },
    above: { price: 1e300 },
  };
  expect(await setUp(prices).client.prices.fetchV3SpotPrices(['a'])).toEqual({ good: { price: 2 }, none: null });

  const token = { address: `0x${'11'.repeat(20)}`, symbol: 'U\u3164S\u200bD', decimals: 6, iconUrl: 'file:///etc' };
  const list = await setUp([token, { ...token, decimals: 1.5 }, null]).client.token.fetchTokenList(1);
  expect(list).toEqual([{ address: token.address, symbol: 'USD', decimals: 6 }]);

  const history = setUp({
    prices: [
      [1, 2],
      [9e15, 2],
      [3, -1],
    ],
  }).client.prices.getV1HistoricalPricesQueryOptions('0x1', 'a');
  expect(await history.queryFn({})).toEqual({ prices: [[1, 2]] });
  expect(await setUp({ fullSupport: [1, 0, 1e300] }).client.accounts.fetchV2SupportedNetworks()).toEqual({
    fullSupport: [1],
  });
});

it.each([{ timestamp: 9e15 }, { chainId: `eip155:${'9'.repeat(30)}` }, { value: '9'.repeat(78) }])(
  'drops a payment with %j, and only that one',
  async (fault) => {
    const from = `0x${'11'.repeat(20)}`;
    const amounts = { value: '1', gasUsed: '1', effectiveGasPrice: '1' };
    const good = {
      chainId: 'eip155:1',
      hash: `0x${'ab'.repeat(32)}`,
      timestamp: 1,
      from,
      ...amounts,
      isError: false,
      valueTransfers: [],
    };
    const { client } = setUp({ data: [{ ...good, ...fault }, good], pageInfo: { hasNextPage: false } });
    const page = await client.accounts.fetchV4MultiAccountTransactions(['a']);
    expect(page.data).toEqual([good]);
  },
);

it('distinguishes a token without a verdict from one with an unreadable verdict', async () => {
  const token = { assetId: 'eip155:1/erc20:0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48', symbol: 'A', decimals: 6 };
  const verdicts = [{}, { securityData: null }, { securityData: { resultType: 7 } }];
  const { client } = setUp(verdicts.map((verdict) => ({ ...token, ...verdict })));
  const found = await client.token.getV3AssetsQueryOptions([token.assetId]).queryFn({});
  expect(found.map(({ securityData }) => securityData?.resultType)).toEqual([undefined, undefined, UNREADABLE_VERDICT]);
});
