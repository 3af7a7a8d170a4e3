import { createApiPlatformClient } from '@nembra/api-platform-client';
import {
  type CaipAssetType,
  type CaipChainId,
  getNativeTokenAddress,
  SolScope,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import { addSampleStakingContract, createSampleAccount } from '@nembra/test-kit';
import { expect, it, onTestFinished, vi } from 'vitest';
import { mergeAccountBalances } from './applyResponse';
import { DefaultTrackedAssets } from './DefaultTrackedAssets';
import { NativeAssets } from './NativeAssets';
import { buildAssetsBalanceUpdateFromPush } from './pushedBalances';
import { takeReadNumber } from './ReadOrder';
import { buildDataRequest } from './requests';
import { AccountsApiDataSource } from './sources/AccountsApiDataSource';
import { PriceDataSource } from './sources/PriceDataSource';
import { StakedBalanceDataSource } from './sources/StakedBalanceDataSource';

const COIN = 'eip155:1/slip44:60';
const [A, B] = ['aa', 'bb'].map((digits) => `eip155:1/erc20:0x${digits.repeat(20)}`) as [CaipAssetType, CaipAssetType];
const STAKED = addSampleStakingContract();
const defaults = new DefaultTrackedAssets();
const ELSEWHERE = 'eip155:10/slip44:60';

const toBalances = (amounts: Record<string, string>) =>
  Object.fromEntries(Object.entries(amounts).map(([assetId, amount]) => [assetId, { amount }]));

it.each<{ answer: string; covered: CaipChainId[]; keep: CaipAssetType[]; merged: Record<string, string> }>([
  { answer: 'partial', covered: [], keep: [], merged: { [COIN]: '5', [B]: '2' } },
  { answer: 'full', covered: ['eip155:1'], keep: [], merged: { [COIN]: '0' } },
  { answer: 'full, with an added token', covered: ['eip155:1'], keep: [B], merged: { [COIN]: '0', [B]: '2' } },
])('merges an answer that is $answer', ({ covered, keep, merged }) => {
  const untouched = { [STAKED]: '8', [ELSEWHERE]: '9' };
  const stored = toBalances({ [COIN]: '5', [A]: '1', [B]: '2', ...untouched });
  const incoming = toBalances({ [A]: '3' });
  expect(mergeAccountBalances({ stored, incoming, keep, defaults, coveredChains: new Set(covered) })).toEqual(
    toBalances({ ...merged, [A]: '3', ...untouched }),
  );
});

it('counts a coin once that also has a token contract', () => {
  const coin = toBalances({ 'eip155:137/slip44:966': '5' });
  const incoming = { ...coin, ...toBalances({ [`eip155:137/erc20:${getNativeTokenAddress('0x89')}`]: '5' }) };
  expect(mergeAccountBalances({ stored: {}, incoming, keep: [], defaults, coveredChains: new Set() })).toEqual(coin);
});

it('counts a coin once when its id changes', () => {
  const stored = toBalances({ [`eip155:7/erc20:${ZERO_ADDRESS}`]: '5' });
  const incoming = toBalances({ 'eip155:7/slip44:77': '5' });
  expect(mergeAccountBalances({ stored, incoming, keep: [], defaults, coveredChains: new Set() })).toEqual(incoming);
});

it.each<{ scopes: CaipChainId[]; forceUpdate?: boolean; chains: string[] }>([
  { scopes: ['eip155:0', SolScope.Mainnet], chains: ['eip155:137', SolScope.Mainnet] },
  { scopes: ['eip155:0x89', 'eip155:0'], chains: ['eip155:137'] },
  { scopes: ['eip155:0'], forceUpdate: true, chains: ['eip155:137', 'eip155:10'] },
  { scopes: [], chains: [] },
])('requests an account with $scopes on $chains', ({ scopes, forceUpdate, chains }) => {
  const request = buildDataRequest({
    accounts: [createSampleAccount({ id: 'id', address: ZERO_ADDRESS, scopes })],
    chainIds: ['eip155:10', 'eip155:137', SolScope.Mainnet],
    enabledChains: ['eip155:1', 'eip155:137', SolScope.Mainnet],
    forceUpdate,
  });
  expect(request.accountsWithSupportedChains[0]?.supportedChains).toEqual(chains);
});

it.each([
  { decimals: -1, amount: '1' },
  { decimals: 1.5, amount: '1' },
  { decimals: 6, amount: 'abc' },
  { decimals: 6, amount: '-1' },
  { decimals: 6, amount: 1 },
])('skips a pushed balance of $amount with $decimals decimals, and only that', ({ decimals, amount }) => {
  const spoilt = { asset: { type: A, unit: 'A', decimals }, postBalance: { amount } };
  const sound = { asset: { type: COIN, decimals: 18 }, postBalance: { amount: '0xde0b6b3a7640000' } };
  expect(buildAssetsBalanceUpdateFromPush({ updates: [spoilt, null] }, 'id')).toBeUndefined();
  expect(buildAssetsBalanceUpdateFromPush({ updates: [spoilt, sound] }, 'id')).toEqual({
    updateMode: 'merge',
    assetsBalance: { id: { [COIN]: { amount: '1' } } },
    assetsInfo: { [COIN]: { type: 'native', symbol: '', name: '', decimals: 18 } },
  });
});

it.each([
  'pathUSD',
  JSON.stringify({ 'eip155:1/erc20:0x12': { symbol: 'A', name: 'A', decimals: 6 } }),
  JSON.stringify({ [A]: { symbol: 'A', name: 'A', decimals: '6' } }),
])('refuses %s as default tokens', (json) => {
  expect(() => new DefaultTrackedAssets(json)).toThrow('no table');
});

it('knows the built-in coins at once, and loads the others from the registry once', async () => {
  const chains = [
    { chainId: 1, slip44: 5 },
    { chainId: 7, slip44: 77 },
    { chainId: '8', slip44: 1 },
    { chainId: 9, slip44: 0 },
    null,
  ];
  const fetchFunction = vi.fn(async () => Response.json(chains));
  const apiUrls = { ACCOUNTS: '', PRICES: '', TOKEN: '' };
  const apiClient = createApiPlatformClient({ clientProduct: 'test', clientVersion: '1', apiUrls });
  const natives = new NativeAssets({ apiClient, registry: { url: '', fetchFunction } });
  natives.initializeNativeAssetsMap();
  const constantMap = natives.getNativeAssetMap();
  expect(constantMap['eip155:1']).toBe(COIN);
  await vi.waitFor(() =>
    expect(natives.getNativeAssetMap()).toEqual({ ...constantMap, 'eip155:7': 'eip155:7/slip44:77' }),
  );
  natives.initializeNativeAssetsMap();
  expect(fetchFunction).toHaveBeenCalledTimes(1);
});

it('reads an answer that names accounts without their chain, and chains by their number', async () => {
  const account = createSampleAccount({ scopes: ['eip155:0'] });
  const balances = [{ accountId: `eip155:0:${account.address}`, assetId: A, balance: '5' }];
  const apiClient = createApiPlatformClient({
    clientProduct: 'test',
    clientVersion: '1',
    apiUrls: { ACCOUNTS: '', PRICES: '', TOKEN: '' },
    fetchFunction: async () => Response.json({ fullSupport: [1, 10], balances, unprocessedNetworks: [10] }),
  });
  const source = new AccountsApiDataSource({
    apiClient,
    messenger: { subscribe: () => {}, call: () => ({ remoteFeatureFlags: {} }) } as never,
    getAssetsState: () => ({ assetsBalance: {} }) as never,
    tokenDetectionEnabled: () => true,
    onActiveChainsUpdated: () => {},
  });
  await source.refreshActiveChains();
  const chainIds: CaipChainId[] = ['eip155:1', 'eip155:10'];
  const read = await source.fetch(buildDataRequest({ accounts: [account], chainIds, enabledChains: chainIds }));
  expect(read.assetsBalance).toEqual({ [account.id]: toBalances({ [A]: '5' }) });
  expect(read.completeChains).toEqual({ [account.id]: ['eip155:1'] });
});

it('requests prices again soon when that has failed', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const fetchV3SpotPrices = vi.fn().mockRejectedValueOnce(new Error('no line')).mockResolvedValue({});
  const state = { selectedCurrency: 'usd', assetsBalance: { account: toBalances({ [COIN]: '1' }) }, assetsPrice: {} };
  const prices = new PriceDataSource({
    apiClient: { prices: { fetchV3SpotPrices } } as never,
    getAssetsState: () => state as never,
  });
  const request = { accountsWithSupportedChains: [], chainIds: [], dataTypes: ['price' as const] };
  await prices.subscribe({ request, subscriptionId: 'prices', isUpdate: false, onAssetsUpdate: async () => {} });
  const countAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    return fetchV3SpotPrices.mock.calls.length;
  };
  expect([await countAfter(60_000), await countAfter(170_000), await countAfter(10_000)]).toEqual([2, 2, 3]);
  prices.destroy();
});

it('also reads the prices of coins on networks that the home hides', async () => {
  const fetchV3SpotPrices = vi.fn(async () => ({}));
  const assetsBalance = { account: toBalances({ [COIN]: '1', [ELSEWHERE]: '1' }) };
  const prices = new PriceDataSource({
    apiClient: { prices: { fetchV3SpotPrices } } as never,
    getAssetsState: () => ({ selectedCurrency: 'usd', assetsBalance, assetsPrice: {} }) as never,
  });
  const request = { accountsWithSupportedChains: [], chainIds: ['eip155:10' as const], dataTypes: ['price' as const] };
  await prices.subscribe({ request, subscriptionId: 'prices', isUpdate: false, onAssetsUpdate: async () => {} });
  expect(fetchV3SpotPrices).toHaveBeenCalledExactlyOnceWith([COIN, ELSEWHERE], expect.anything(), { staleTime: 0 });
  prices.destroy();
});

it('marks a price as stale that could not be read again, whatever the clock says, unless a newer one has arrived', async () => {
  const ofTomorrow = { price: 1, lastUpdated: Date.now() + 86_400_000 };
  const state = { selectedCurrency: 'usd', assetsPrice: { [COIN]: ofTomorrow, [ELSEWHERE]: ofTomorrow } };
  const fetchV3SpotPrices = async () => {
    state.assetsPrice = { ...state.assetsPrice, [ELSEWHERE]: { ...ofTomorrow } };
    throw new Error('no line');
  };
  const prices = new PriceDataSource({
    apiClient: { prices: { fetchV3SpotPrices } } as never,
    getAssetsState: () => state as never,
  });
  const request = { accountsWithSupportedChains: [], chainIds: [], dataTypes: ['price' as const] };
  const { unreadPrices } = await prices.fetch({ ...request, assetsForPriceUpdate: [COIN, ELSEWHERE] });
  expect(unreadPrices).toEqual([COIN]);
});

it('drops a slow read of a stake that a newer one has overtaken', async () => {
  let answerSlowly = (_wei: bigint) => {};
  const stakes = [new Promise<bigint>((resolve) => (answerSlowly = resolve)), 10n ** 18n];
  const openNode = async () => {
    const stake = stakes.shift();
    return {
      call: async ({ to }: { to?: string }) => to && `0x${(await stake)!.toString(16).padStart(64, '0')}`,
    };
  };
  const staked = new StakedBalanceDataSource({
    messenger: { subscribe: () => {}, call: () => ({ pooled_staking: {} }) } as never,
    nodes: { open: openNode } as never,
    getAssetsState: () => ({ assetsBalance: {} }) as never,
  });
  const account = createSampleAccount({ id: 'id', address: ZERO_ADDRESS, scopes: ['eip155:0'] });
  const read = async () => {
    const accountsWithSupportedChains = [{ account, supportedChains: ['eip155:1' as const] }];
    const request = { accountsWithSupportedChains, chainIds: ['eip155:1' as const], readNumber: takeReadNumber() };
    return (await staked.fetch(request)).assetsBalance?.id;
  };
  const [older, newer] = [read(), read()];
  expect(await newer).toEqual(toBalances({ [STAKED]: '1' }));
  answerSlowly(2n * 10n ** 18n);
  expect(await older).toBeUndefined();
});
