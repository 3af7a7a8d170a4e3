import { getDefaultPreferencesControllerState } from '@nembra/preferences-controller';
import { getChainIdOfAsset, SolScope, toChecksumAddress, ZERO_ADDRESS } from '@nembra/primitives';
import { addSampleStakingContract, sampleAccount, sampleSolanaAccount } from '@nembra/test-kit';
import { describe, expect, it } from 'vitest';
import type { RootState } from '~/store/types';
import {
  ETH,
  POL,
  SAMPLE_GROUP_ID,
  type SampleHolding,
  type SampleWalletOptions,
  SOL,
  sampleToken,
  stateWithAssets,
  toAssetsState,
  USDC,
  USDC_ADDRESS,
} from '~/test/assetsState';
import { selectConversionRateByChainId } from '../currencyRateController';
import {
  addNonEvmTokensByChain,
  getMultichainNetworkAggregatedBalance,
  makeSelectNonEvmAssetById,
  selectNonEvmTokensForAccountAndChain,
} from '../multichain';
import { selectArePayTokensRead } from '../payTokens';
import { selectAssetByKey, selectSortedAssetsBySelectedAccountGroup } from './assetList';
import {
  selectAccountGroupBalanceForEmptyState,
  selectBalanceByAccountGroup,
  selectBalanceBySelectedAccountGroup,
  selectBalanceChangeBySelectedAccountGroup,
  selectBalanceChangeForAllWallets,
} from './balances';
import { selectHoldingsStatus, selectHoldsMoneyElsewhere, selectIsBalanceOld } from './holdingsStatus';
import * as views from './views';
import { selectIsTokenUnverified } from './vouchedAssets';

const STAKED: SampleHolding = {
  id: addSampleStakingContract(),
  info: { type: 'erc20', symbol: 'ETH', name: 'Staked', decimals: 18 },
  amount: '2',
};
const SEPOLIA: SampleHolding = { ...ETH, id: 'eip155:11155111/slip44:1' };

const stateOf = (holdings: SampleHolding[], options?: SampleWalletOptions) =>
  stateWithAssets(toAssetsState(holdings), options);
const rowsOf = (state: RootState) =>
  selectSortedAssetsBySelectedAccountGroup(state).map((key) => selectAssetByKey(state, key));
const symbolsOf = (state: RootState) => rowsOf(state).map((asset) => `${asset?.symbol}${asset?.isStaked ? '*' : ''}`);
const totalOf = (state: RootState) => selectBalanceBySelectedAccountGroup()(state)?.totalBalanceInUserCurrency;

const USDC_ON = {
  solana: `${SolScope.Mainnet}/token:EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v`,
  tron: 'tron:728126428/trc20:TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t',
  stellar: 'stellar:pubnet/asset:USDC-GA5ZSEJYB37JRC5AVCIA5MOP4RHTM335X2KGX3IHOJAPP5RE34K4KZVN',
} as const;

it.each([
  { chain: 'solana', lists: 'no list', isUnverified: true },
  { chain: 'solana', lists: 'a list', isUnverified: false },
  { chain: 'tron', lists: 'no list', isUnverified: true },
  // On Stellar, an account must accept a token before it can receive it.
  { chain: 'stellar', lists: 'no list', isUnverified: false },
] as const)('marks a token on $chain that stands on $lists: $isUnverified', ({ chain, lists, isUnverified }) => {
  const id = USDC_ON[chain];
  const occurrences = lists === 'a list' ? 1 : undefined;
  const info = { type: 'spl' as const, symbol: 'USDC', name: 'USD Coin', decimals: 6, occurrences };
  const state = stateOf([{ id, info, amount: '1' }]);
  expect(selectIsTokenUnverified(state, { address: id, chainId: getChainIdOfAsset(id) })).toBe(isUnverified);
});

it('gives no price to the native coin of a chain without prices, even if it has the symbol of another coin', () => {
  const toNetwork = (chainId: string) => [chainId, { chainId, nativeCurrency: 'ETH' }];
  const networkConfigurationsByChainId = Object.fromEntries(['0x1', '0x2105', '0x1e61'].map(toNetwork));
  const state = stateOf([ETH], { controllers: { NetworkController: { networkConfigurationsByChainId } } });
  const rateOf = (chainId: string) => selectConversionRateByChainId(state, chainId);
  expect([rateOf('0x1'), rateOf('0x2105'), rateOf('0x1e61')]).toEqual([2200, 2200, undefined]);
});

it.each([
  { chainId: 1, isRead: false },
  // Its native coin never has a price.
  { chainId: 7777, isRead: true },
])('does not wait for a missing price on chain $chainId: $isRead', ({ chainId, isRead }) => {
  const state = stateOf([{ ...ETH, id: `eip155:${chainId}/slip44:60`, price: undefined }]);
  expect(selectArePayTokensRead(state, sampleAccount.address)).toBe(isRead);
});

describe('the views by address', () => {
  it.each([[[ETH, STAKED]], [[STAKED, ETH]]])('keep the native and the staked balance, in either order', (holdings) => {
    const state = stateOf(holdings);
    expect(views.getAccountTrackerControllerAccountsByChainId(state)).toEqual({
      '0x1': {
        [toChecksumAddress(sampleAccount.address)]: {
          balance: '0x14d1120d7b160000',
          stakedBalance: '0x1bc16d674ec80000',
        },
      },
    });
    expect(views.getTokensControllerAllTokens(state)).toEqual({});
  });

  it("hold exact amounts, cut to the token's decimals, and custom tokens before their first read", () => {
    const assets = toAssetsState([
      { ...ETH, amount: '123456789.123456789123456789' },
      { ...USDC, amount: '0.1234567' },
    ]);
    const custom = sampleToken(1);
    assets.assetsInfo[custom.id] = custom.info;
    assets.customAssets[sampleAccount.id] = [custom.id];
    expect(views.getTokenBalancesControllerTokenBalances(stateWithAssets(assets))[sampleAccount.address]).toEqual({
      '0x1': {
        [ZERO_ADDRESS]: `0x${123456789123456789123456789n.toString(16)}`,
        [USDC_ADDRESS]: '0x1e240',
        '0x0000000000000000000000000000000000001001': '0x0',
      },
    });
  });

  it("price tokens in their chain's native coin, or not at all if that has no price", () => {
    const holdings = [{ ...ETH, price: 1500 }, { ...USDC, price: 3000 }, sampleToken(1, 'eip155:137')];
    const marketData = views.getTokenRatesControllerMarketData(stateOf(holdings));
    expect(marketData['0x1']?.[USDC_ADDRESS]).toMatchObject({ price: 2, currency: 'ETH', assetId: USDC.id });
    expect(marketData['0x89']).toBeUndefined();
  });
});

describe('the total', () => {
  it.each<[string, SampleHolding[], SampleWalletOptions, number]>([
    ['all kinds of holdings', [ETH, POL, USDC, STAKED, SOL], { enabled: ['0x1', '0x89', SolScope.Mainnet] }, 8650.5],
    ['no disabled network', [ETH, POL, SOL], { enabled: ['0x89'] }, 400],
    ['no hidden token', [ETH, { ...USDC, hidden: true }], {}, 3300],
    ['a token without a price as nothing', [ETH, { ...USDC, price: undefined }], {}, 3300],
    ['a priced token beside a coin without a price', [{ ...ETH, price: undefined }, USDC], {}, 250.5],
  ])('counts %s, and is the sum of the rows', (_what, holdings, options, total) => {
    const state = stateOf(holdings, options);
    expect(totalOf(state)).toBeCloseTo(total);
    expect(selectBalanceByAccountGroup(SAMPLE_GROUP_ID)(state).totalBalanceInUserCurrency).toBeCloseTo(total);
    expect(rowsOf(state).reduce((sum, asset) => sum + (asset?.fiat?.balance ?? 0), 0)).toBeCloseTo(total);
  });

  it('counts TRX that is staked, being unstaked or earned, and its price change', () => {
    const TRX: SampleHolding = { ...SOL, id: 'tron:728126428/slip44:195', amount: '10', price: 2, change: 100 };
    const parts = ['195-staked-for-energy', '195-in-lock-period', '195-staking-rewards', 'energy'].map(
      (kind, index): SampleHolding => ({
        ...TRX,
        id: `tron:728126428/slip44:${kind}`,
        amount: `${10 ** index}`,
        price: undefined,
      }),
    );
    const state = stateOf([TRX, ...parts], { enabled: ['tron:728126428'] });
    expect(totalOf(state)).toBeCloseTo(2 * 121);
    expect(selectBalanceChangeBySelectedAccountGroup('1d')(state)?.amountChangeInUserCurrency).toBeCloseTo(121);
  });

  it('is the sum of the rows if ether has a price on only one chain', () => {
    const onBase = { ...ETH, id: 'eip155:8453/slip44:60', price: undefined } as const;
    const state = stateOf([ETH, onBase], { enabled: ['0x1', '0x2105'] });
    expect(rowsOf(state).reduce((sum, asset) => sum + (asset?.fiat?.balance ?? 0), 0)).toBeCloseTo(totalOf(state) ?? 0);
  });

  it('counts test networks only on request, and never to decide whether the wallet is empty', () => {
    const enabled = ['0xaa36a7'];
    const asked = stateOf([SEPOLIA], { enabled, settings: { showFiatOnTestnets: true } });
    expect([totalOf(stateOf([SEPOLIA], { enabled })), totalOf(asked)]).toEqual([0, 3300]);
    expect(selectAccountGroupBalanceForEmptyState(asked)?.totalBalanceInUserCurrency).toBe(0);
    expect(selectAccountGroupBalanceForEmptyState(stateOf([ETH], { enabled }))?.totalBalanceInUserCurrency).toBe(3300);
  });

  it('is null without a selected group, and zero for a missing group', () => {
    const state = stateOf([ETH], { controllers: { AccountTreeController: undefined } });
    expect(selectBalanceBySelectedAccountGroup()(state)).toBeNull();
    expect(selectBalanceByAccountGroup('gone/1')(state)).toEqual({
      walletId: 'gone',
      groupId: 'gone/1',
      totalBalanceInUserCurrency: 0,
      userCurrency: 'usd',
    });
  });
});

describe("the day's change", () => {
  it.each<[string, SampleHolding[], { current: number; previous: number }]>([
    ['looks back from the price of today', [ETH, POL], { current: 3700, previous: 3500 }],
    ['takes in staked coins and other chains', [ETH, STAKED, SOL], { current: 8000, previous: 7200 }],
    [
      'drops what fell by all or has no change',
      [ETH, { ...POL, change: -100 }, { ...USDC, change: undefined }],
      { current: 3300, previous: 3000 },
    ],
    [
      'drops hidden assets',
      [ETH, { ...USDC, hidden: true }, { ...SOL, hidden: true }],
      { current: 3300, previous: 3000 },
    ],
    ['is nothing of nothing', [], { current: 0, previous: 0 }],
  ])('%s', (_what, holdings, { current, previous }) => {
    const state = stateOf(holdings, { enabled: ['0x1', '0x89', SolScope.Mainnet] });
    const change = selectBalanceChangeBySelectedAccountGroup('1d')(state);
    expect(change).toMatchObject({
      currentTotalInUserCurrency: current,
      previousTotalInUserCurrency: previous,
      amountChangeInUserCurrency: current - previous,
      percentChange: expect.closeTo(previous && (current / previous - 1) * 100),
    });
    expect(selectBalanceChangeForAllWallets('1d')(state)).toEqual(change);
  });
});

describe('the token list', () => {
  it('names a stake as it was paid in, although the pool rounds it down', () => {
    const staked = selectAssetByKey(stateOf([{ ...STAKED, amount: '1.999999999999999999' }]), {
      ...selectSortedAssetsBySelectedAccountGroup(stateOf([STAKED]))[0]!,
      isStaked: true,
    });
    expect(staked).toMatchObject({ balance: '2', rawBalance: '0x1bc16d674ec7ffff' });
  });

  const empty = (holding: SampleHolding) => ({ ...holding, amount: '0' });

  it('sorts by value; at equal value, native coins come before tokens and Ethereum before Polygon', () => {
    expect(symbolsOf(stateOf([POL, USDC, ETH, STAKED]))).toEqual(['ETH*', 'ETH', 'POL', 'USDC']);
    expect(symbolsOf(stateOf([USDC, sampleToken(1), POL, ETH].map(empty)))).toEqual(['ETH', 'POL', 'T1', 'USDC']);
  });

  it('sorts names in ascending order, whatever order is stored', () => {
    const tokenSortConfig = { key: 'name', order: 'dsc', sortCallback: 'alphaNumeric' };
    const PreferencesController = { ...getDefaultPreferencesControllerState(), tokenSortConfig };
    const state = stateOf([{ ...USDC, amount: '99999' }, POL, ETH], { controllers: { PreferencesController } });
    expect(symbolsOf(state)).toEqual(['ETH', 'POL', 'USDC']);
  });

  it('hides empty tokens on request, but never a native coin', () => {
    expect(symbolsOf(stateOf([ETH, USDC].map(empty), { settings: { hideZeroBalanceTokens: true } }))).toEqual(['ETH']);
  });

  it('remains the same object while only amounts change', () => {
    const keys = selectSortedAssetsBySelectedAccountGroup(stateOf([ETH, USDC]));
    expect(selectSortedAssetsBySelectedAccountGroup(stateOf([ETH, { ...USDC, amount: '7' }]))).toBe(keys);
  });
});

it('lists the networks that are unread or stale, and those on which the account has assets', () => {
  const assets = toAssetsState([{ ...ETH, price: undefined }], { 'eip155:1': 'stale' });
  expect(selectHoldingsStatus(stateWithAssets(assets, { enabled: ['0x1', '0x89', '0xdead'] }))).toEqual({
    unreadChainIds: ['eip155:137'],
    neverReadChainIds: [],
    awaitsOtherChains: false,
    staleChainIds: ['eip155:1'],
    hasFreshChain: false,
    heldChainIds: ['eip155:1'],
    lacksPrices: true,
    lacksSomePrice: false,
    holdsUnpriced: false,
    holdsAnything: true,
  });
});

const LISTED = { ...USDC, info: { ...USDC.info, occurrences: 9 } };

it.each([
  { what: 'a coin', holding: { ...POL, price: undefined }, lacks: true },
  { what: 'a listed token', holding: { ...LISTED, price: undefined }, lacks: true },
  { what: 'a token that anybody may have sent', holding: { ...sampleToken(1), price: undefined }, lacks: false },
  { what: 'test money', holding: { ...SEPOLIA, price: undefined }, lacks: false },
])('tells that the total leaves out $what without a price: $lacks', ({ holding, lacks }) => {
  const state = stateOf([ETH, holding], { enabled: ['0x1', '0x89', '0xaa36a7'] });
  expect(selectHoldingsStatus(state).holdsUnpriced).toBe(lacks);
});

it.each([
  { what: 'a coin', holding: POL, isTold: true },
  { what: 'a coin on a network that is shown', holding: POL, enabled: ['0x1', '0x89'], isTold: false },
  { what: 'an empty balance', holding: { ...POL, amount: '0' }, isTold: false },
  { what: 'test money', holding: SEPOLIA, isTold: false },
  { what: 'a token that anybody may have sent', holding: sampleToken(1, 'eip155:137'), isTold: false },
])('tells of money that the total leaves out: $what, $isTold', ({ holding, enabled = ['0x1'], isTold }) => {
  expect(selectHoldsMoneyElsewhere(stateOf([ETH, holding], { enabled }))).toBe(isTold);
});

it.each([
  { accountType: 'imported', solana: [], awaitsOtherChains: true },
  { accountType: 'imported_google', solana: [], awaitsOtherChains: true },
  { accountType: 'imported', solana: [{ ...SOL, amount: '0' }], awaitsOtherChains: false },
  { accountType: 'nembra', solana: [], awaitsOtherChains: false },
])('does not treat a restored wallet as empty before its other chains were read', (wallet) => {
  const state = stateOf([{ ...ETH, amount: '0' }, ...wallet.solana], {
    enabled: ['0x1', SolScope.Mainnet],
    controllers: {
      MultichainNetworkController: {
        multichainNetworkConfigurationsByChainId: { [SolScope.Mainnet]: { chainId: SolScope.Mainnet } },
      },
    },
  });
  const { accountType, awaitsOtherChains } = wallet;
  const restored = { ...state, onboarding: { ...state.onboarding, accountType } };
  expect(selectHoldingsStatus(restored)).toMatchObject({ awaitsOtherChains });
});

describe('assets of the other chains', () => {
  it('are records with an exact value, "0" without a rate', () => {
    const read = (holding: SampleHolding) =>
      selectNonEvmTokensForAccountAndChain(stateOf([holding]), sampleSolanaAccount.id, SolScope.Mainnet);
    expect(read({ ...SOL, amount: '0.1', price: 0.2 })).toMatchObject([
      { address: SOL.id, symbol: 'SOL', decimals: 9, isNative: true, balance: '0.1', balanceFiat: '0.02' },
    ]);
    expect(read({ ...SOL, price: undefined })).toMatchObject([{ balanceFiat: '0' }]);
  });

  it('are added to a map of tokens once, even if several accounts hold them', () => {
    const tokens = addNonEvmTokensByChain(stateOf([SOL]), { '0x1': [] }, [sampleSolanaAccount, sampleSolanaAccount]);
    expect(tokens).toMatchObject({ '0x1': [], [SolScope.Mainnet]: [{ address: SOL.id, isStaked: false }] });
  });

  it('are not looked up one by one while an EVM network is selected', () => {
    expect(makeSelectNonEvmAssetById()(stateOf([SOL]), { assetId: SOL.id })).toBeUndefined();
  });

  it('have no total if none has a rate', () => {
    const sum = (rates: Parameters<typeof getMultichainNetworkAggregatedBalance>[3]) =>
      getMultichainNetworkAggregatedBalance(
        { id: 'a' },
        { a: { [SOL.id]: { amount: '2', unit: 'SOL' } } },
        { a: [SOL.id] },
        rates,
      );
    expect(sum({})).toMatchObject({ totalBalanceFiat: undefined, fiatBalances: { [SOL.id]: '0' } });
    expect(sum({ [SOL.id]: { rate: '1.5' } })).toMatchObject({
      totalBalanceFiat: 3,
      totalNativeTokenBalance: { amount: '2' },
    });
  });
});

it('marks the balances that are no longer read while basic functionality is off', () => {
  const state = stateOf([ETH, SOL], { settings: { basicFunctionalityEnabled: false } });
  expect(selectIsBalanceOld(state, sampleSolanaAccount.id, SolScope.Mainnet)).toBe(true);
  expect(selectIsBalanceOld(state, sampleAccount.id, '0x1')).toBe(false);
});
