/*
 * Checks the calculating rules of the trading feature with plain values, without rendering a
 * component. The cases call functions for amounts, fees, token lists, chain order, schedules and
 * scan results directly, and hand-made state or quotes hold just the fields that a case needs. The
 * SOL sale below is shared by the shortage cases and the case for the sellable amount, so a change
 * to its numbers affects both.
 */
import type { BridgeQuote, BridgeToken } from '@nembra/bridge-controller';
import { SolScope } from '@nembra/primitives';
import { expect, it } from 'vitest';
import { selectAllowedChainRanking } from '~/selectors/bridge';
import type { RootState } from '~/store/types';
import { getNativeSourceToken } from '~/util/swaps';
import { getSellableCoins } from './banners/getSellableCoins';
import { normalizeSourceAmountToMaxLength } from './inputs/normalizeSourceAmountToMaxLength';
import { validateRecurringSchedule } from './orders/schedule';
import { sumFees } from './quote/sumFees';
import { findCoinShortage } from './quote/useBridgeQuoteData';
import { describeFinding } from './quote/useValidatedQuote';
import { getChainValueOrder, parsePositionOverrides } from './selector/chainValueOrder';
import {
  filterOutRwaTokens,
  filterWatchlistBridgeTokens,
  getBalancesByAssetId,
  joinTokenLists,
  mergeBridgeTokensWithBalances,
} from './selector/tokenLists';
import { completePair } from './startPair';

const sol = getNativeSourceToken(SolScope.Mainnet);
/**
 * One SOL is a billion lamports, and the fee of 0.000005 SOL is 5,000 of them.
 */
const solSale = {
  sourceToken: sol,
  balance: 1_000_000_000n,
  leastLeft: 890_880n,
  activeQuote: {
    quote: { feeData: { network: { asset: sol, normalizedAmount: '0.000005' } } },
  } as unknown as BridgeQuote,
};

it('shortens an amount only by its decimals', () => {
  // The limit of 8 counts the decimal point: `123.456789` keeps `123.4567`. A point or zeros left
  // at the end are dropped, and whole digits are never cut, so `123456789.5` stays as it is
  // although it is longer.
  const amounts = ['123.456789', '1234567.89', '12345678.9', '123456789.5', '1234.5000', '0.000000001', '100'];
  expect(amounts.map((amount) => normalizeSourceAmountToMaxLength(amount, 8))).toEqual([
    '123.4567',
    '1234567',
    '12345678',
    '123456789.5',
    '1234.5',
    '0',
    '100',
  ]);
});

it("uses the wallet's name for a network, not the swap service's", () => {
  // `0xa` is 10 in hexadecimal, hence `eip155:10` in the result. The flags are empty, so the case
  // also covers a ranking without remote settings.
  const networkConfigurationsByChainId = { '0xa': { chainId: '0xa', name: 'OP Mainnet' } };
  const backgroundState = {
    NetworkController: { networkConfigurationsByChainId },
    RemoteFeatureFlagController: { remoteFeatureFlags: {} },
  };
  const chains = selectAllowedChainRanking({ engine: { backgroundState } } as unknown as RootState);
  expect(chains).toEqual([{ chainId: 'eip155:10', name: 'OP Mainnet' }]);
});

// With the fee of 5,000, the first sale leaves exactly 0, which is allowed because an emptied
// account needs no minimum. One lamport more leaves -1. The third leaves 495,000, below the
// minimum of 890,880, and the last leaves 995,000.
it.each([
  { amount: 999_995_000n, shortage: undefined },
  { amount: 999_995_001n, shortage: 'fee' },
  // The rest would be below the account's minimum balance.
  { amount: 999_500_000n, shortage: 'rest' },
  { amount: 999_000_000n, shortage: undefined },
])('for a sale of $amount out of a billion lamports, reports the shortage: $shortage', ({ amount, shortage }) => {
  expect(findCoinShortage({ ...solSale, amount: `${amount}` })).toBe(shortage);
});

it.each([
  { fees: 'of the network and the wallet', changes: {}, total: '25.03' },
  { fees: 'that the wallet pays', changes: { gasSponsored: true }, total: '25' },
  { fees: 'in a token without a price', changes: { srcAsset: { assetId: 'other' } }, total: undefined },
])('adds up the fees $fees', ({ changes, total }) => {
  // 10,000,000 units with 9 decimals are 0.01 coins, worth 25 at a rate of 2,500. The network adds
  // 0.03 unless the fee is sponsored.
  const own = { amount: '10000000', asset: { assetId: 'own', decimals: 9 } };
  // `changes` comes last so that it can replace `srcAsset`. The fee's token then differs from the
  // sold one, and its price counts as unknown.
  const quote = { srcAsset: own.asset, feeData: { nembrabridge: own }, ...changes };
  const priced = { quote, gasFee: { total: { valueInCurrency: '0.03' } } } as unknown as BridgeQuote;
  expect(sumFees(priced, 2500)).toBe(total);
});

it('offers an amount of SOL that can be sold', () => {
  const { sourceToken, balance, leastLeft, activeQuote: quote } = solSale;
  const sellable = getSellableCoins({ balance, decimals: sourceToken.decimals, leastLeft, quote });
  // This keeps back 898,380 lamports: the minimum of 890,880 and 7,500 for the fee, half as much
  // again as the quoted 5,000. After the quoted fee, 893,380 remain, so no shortage is reported.
  expect(sellable).toBe(999_101_620n);
  expect(findCoinShortage({ ...solSale, amount: `${sellable}` })).toBeUndefined();
});

it('sorts chains by the value held on them, after the pinned ones', () => {
  const ranking = ['1', '10', '56', '137'].map((id) => ({ chainId: `eip155:${id}` as const, name: id }));
  // An asset's own `chainId` counts before the key of its list, so the 7 belongs to chain 137 and
  // not to `0xa`. The 900 under a key that is no chain and the infinite balance must not affect
  // the order.
  const assets = {
    '0xa': [{ fiat: { balance: 5 } }, { chainId: 'eip155:137', fiat: { balance: 7 } }],
    odd: [{ fiat: { balance: 900 } }],
    'eip155:56': [{ fiat: { balance: Number.POSITIVE_INFINITY } }, { fiat: { balance: -3 } }],
  };
  const namesOf = (overrides: unknown) =>
    getChainValueOrder(ranking, assets, parsePositionOverrides(overrides)).map(({ name }) => name);
  expect(namesOf(undefined)).toEqual(['137', '10', '1', '56']);
  const pinned = (id: string, name = id) => ({ chainId: `eip155:${id}`, name });
  // Chain 999 is not in the ranking and is left out, the blank name makes the pin of chain 1
  // invalid, and the repeated 56 appears once. The others keep their order by value.
  expect(namesOf({ positionOverrides: [pinned('56'), pinned('999'), pinned('1', ' '), pinned('56')] })).toEqual([
    '56',
    '137',
    '10',
    '1',
  ]);
});

it("lists each token once, with the user's balance", () => {
  const address = '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48';
  const held: BridgeToken = { address, chainId: '0x1', symbol: 'USDC', decimals: 6, balance: '5', tokenFiatAmount: 5 };
  // The id has the address in lower case, while `held` has mixed case and no id. The balance is
  // found only if both lead to the same key.
  const assetId = `eip155:1/erc20:${address.toLowerCase()}` as const;
  const offered: BridgeToken = { ...held, assetId, balance: undefined, tokenFiatAmount: 4 };
  const share: BridgeToken = { ...held, address: '0x01', name: 'Apple (Ondo Tokenized)' };
  const [merged] = mergeBridgeTokensWithBalances([offered], getBalancesByAssetId([held]));
  expect(merged).toMatchObject({ balance: '5', tokenFiatAmount: 5, assetId });
  // The twin has the same asset id, so the entry of the first list is kept.
  expect(joinTokenLists([offered], [{ ...offered, symbol: 'twin' }, share])).toEqual([offered, share]);
  expect(filterOutRwaTokens([offered, share])).toEqual([offered]);
  const elsewhere: BridgeToken = { ...offered, assetId: 'eip155:10/erc20:0x01' };
  const dearer = { ...offered, tokenFiatAmount: 9 };
  // The token on chain 10 is dropped because only chain 1 is allowed. The higher value comes
  // first, and two entries with the same id both stay, as this filter does not remove duplicates.
  expect(filterWatchlistBridgeTokens([offered, elsewhere, dearer], ['eip155:1'])).toEqual([dearer, offered]);
});

it('always starts with two different tokens', () => {
  const coin = getNativeSourceToken('0x1');
  const symbols = (pair: Parameters<typeof completePair>[0], home = 'eip155:1') => {
    const { sourceToken, destToken } = completePair(pair, home);
    return `${sourceToken?.symbol} ${destToken?.symbol}`;
  };
  const usdc = completePair({}, 'eip155:1').destToken;
  expect(symbols({})).toBe('ETH USDC');
  expect(symbols({ sourceToken: usdc })).toBe('USDC ETH');
  // The given destination is the usual source, so the source has to give way. If both are given
  // and equal, as in the last case, the source stays and the destination is replaced.
  expect(symbols({ destToken: coin })).toBe('USDC ETH');
  expect(symbols({ destToken: usdc })).toBe('ETH USDC');
  expect(symbols({ sourceToken: coin, destToken: coin })).toBe('ETH USDC');
});

// The last case is about the product: 12 months are accepted as an interval, but 6 repeats make 72
// months in total.
it.each([
  { schedule: { every: '2', unit: 'week', repeat: '10' }, error: undefined },
  { schedule: { every: '', unit: 'week', repeat: '10' }, error: 'EveryInvalid' },
  { schedule: { every: '24', unit: 'hour', repeat: '1' }, error: 'EveryExceedsUnitMax' },
  { schedule: { every: '1', unit: 'day', repeat: '0' }, error: 'RepeatInvalid' },
  { schedule: { every: '12', unit: 'month', repeat: '6' }, error: 'DurationExceedsMax' },
] as const)('finds $error in $schedule', ({ schedule, error }) => {
  expect(validateRecurringSchedule(schedule)).toBe(error);
});

it('describes what a scan has found, and returns nothing if it found nothing', () => {
  // The empty reason must not hide `error`. A detail message goes before both, and with another
  // status the same texts are ignored.
  const found = { status: 'ERROR', result: { validation: { reason: '' } }, error: 'drained' };
  expect(describeFinding(found)).toBe('drained');
  expect(describeFinding({ ...found, error_details: { message: 'program failed' } })).toBe('The program failed.');
  expect(describeFinding({ ...found, status: 'SUCCESS' })).toBeUndefined();
});
