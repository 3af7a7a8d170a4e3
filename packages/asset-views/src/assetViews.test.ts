import { ZERO_ADDRESS } from '@nembra/primitives';
import { expect, it } from 'vitest';
import {
  type AssetListState,
  type BalanceChangeInputs,
  calculateBalanceChangeForAccountGroup,
  getAggregatedBalanceForAccount,
  getFiatBalanceForEvmToken,
  getTronResources,
  type MarketDataByChain,
  parseBalanceWithDecimals,
  selectAssetsBySelectedAccountGroup,
  toCurrencyRates,
} from './index';

const ONE_COIN = '0xde0b6b3a7640000';
const currencyRates = { ETH: { conversionRate: 2000, usdConversionRate: 2000, conversionDate: 0 } };

it.each([
  ['1.5', 18, '0x14d1120d7b160000'],
  ['0.1234567', 6, '0x1e240'],
  ['0', 18, '0x0'],
  ['7.9', 0, '0x7'],
])('%s with %i decimals is %s', (amount, decimals, raw) => {
  expect(parseBalanceWithDecimals(amount, decimals)).toBe(raw);
});

it("does not let a chain that borrows another coin's symbol set that coin's price", () => {
  const coins = { 'eip155:100/slip44:700': 1, 'eip155:43114/slip44:9005': 20 };
  const each = <Value>(toValue: (price: number) => Value) =>
    Object.fromEntries(Object.entries(coins).map(([assetId, price]) => [assetId, toValue(price)]));
  const rates = toCurrencyRates({
    assetsPrice: each((price) => ({ price, lastUpdated: 0 })),
    assetsInfo: each(() => ({ type: 'native' as const, symbol: 'AVAX', name: 'AVAX', decimals: 18 })),
    networkConfigurationsByChainId: { '0x64': { nativeCurrency: 'AVAX' }, '0xa86a': { nativeCurrency: 'AVAX' } },
  });
  expect(rates.AVAX?.conversionRate).toBe(20);
});

it('ignores a market record without a price', () => {
  const marketData = { '0x1': { [ZERO_ADDRESS]: { currency: 'ETH' } } } as unknown as MarketDataByChain;
  const value = (symbol?: string) =>
    getFiatBalanceForEvmToken(ONE_COIN, 18, marketData, currencyRates, '0x1', ZERO_ADDRESS, symbol);
  expect([value(), value('ETH')]).toEqual([undefined, { balance: 2000, conversionRate: 2000 }]);
});

it.each([
  { name: 'ether on Base, without a price there', chainId: '0x2105', assetId: 'eip155:8453/slip44:60', value: 2000 },
  { name: 'the coin of Gnosis, named like ether', chainId: '0x64', assetId: 'eip155:100/slip44:700', value: 0 },
] as const)('rows and totals agree about $name', ({ chainId, assetId, value }) => {
  const owner = '0x00000000000000000000000000000000000000AA';
  const state = {
    selectedAccountGroup: 'w/0',
    accountTree: { wallets: { w: { groups: { 'w/0': { accounts: ['a'] } } } } },
    internalAccounts: { accounts: { a: { id: 'a', address: owner, type: 'eip155:eoa' } } },
    accountsByChainId: { [chainId]: { [owner]: { balance: ONE_COIN } } },
    networkConfigurationsByChainId: { [chainId]: { nativeCurrency: 'ETH' } },
    assetsPrice: { 'eip155:1/slip44:60': { price: 2000, lastUpdated: 0 } },
    assetsInfo: { [assetId]: { type: 'native', symbol: 'ETH', name: 'Ether', decimals: 18 } },
    assetsBalance: { a: { [assetId]: { amount: '1' } } },
    assetPreferences: {},
    allTokens: {},
    marketData: {},
    currencyRates,
  } as unknown as AssetListState & Parameters<typeof getAggregatedBalanceForAccount>[0];
  const [row] = selectAssetsBySelectedAccountGroup(state)[chainId] ?? [];
  const total = getAggregatedBalanceForAccount(state, ['a'], { eip155: { [chainId]: true } }).totalBalanceInFiat;
  expect([row?.fiat?.balance ?? 0, total]).toEqual([value, value]);
});

it('counts a coin without market data as unchanged if the price of its symbol is known', () => {
  const inputs: BalanceChangeInputs = {
    accountTree: { wallets: { w: { groups: { 'w/0': { accounts: ['a', 'gone'] } } } } },
    internalAccounts: { accounts: { a: { id: 'a', address: '0xa', type: 'eip155:eoa' } } },
    tokenBalances: { '0xa': { '0x1': { [ZERO_ADDRESS]: ONE_COIN } } },
    marketData: {},
    conversionRates: {},
    balances: {},
    allIgnoredAssets: {},
    allTokens: {},
    currencyRates,
    currentCurrency: 'eur',
    enabledNetworkMap: { eip155: { '0x1': true } },
  };
  const networkConfigurationsByChainId = { '0x1': { nativeCurrency: 'ETH' } };
  expect(calculateBalanceChangeForAccountGroup(inputs, 'w/0', '7d').currentTotalInUserCurrency).toBe(0);
  expect(calculateBalanceChangeForAccountGroup({ ...inputs, networkConfigurationsByChainId }, 'w/0', '7d')).toEqual({
    period: '7d',
    currentTotalInUserCurrency: 2000,
    previousTotalInUserCurrency: 2000,
    amountChangeInUserCurrency: 0,
    percentChange: 0,
    userCurrency: 'eur',
  });
});

it("adds up staked TRX on the enabled chains, with the later account's amount", () => {
  const assetsBalance = {
    a: { 'tron:1/slip44:195-staked-for-energy': { amount: '5' } },
    b: {
      'tron:1/slip44:195-staked-for-energy': { amount: '0.1' },
      'tron:1/slip44:195-staked-for-bandwidth': { amount: '0.2' },
      'tron:2/slip44:energy': { amount: '9' },
    },
  };
  const resources = getTronResources(
    { assetsBalance, assetsPrice: {}, selectedCurrency: 'usd' },
    { accountIds: ['a', 'b'], chainIds: ['tron:1'] },
  );
  expect(resources).toMatchObject({ totalStakedTrx: 0.3, stakedTrxForEnergy: { balance: '0.1' } });
  expect(resources.energy).toBeUndefined();
});
