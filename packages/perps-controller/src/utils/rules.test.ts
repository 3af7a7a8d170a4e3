/*
 * Checks the order, market, text and error helpers, the feature flag service and the shared
 * request cache against small literal inputs, often as tables whose rows pair an input with an
 * expected error code or value. The order cases spread their fields over one base order, so a row
 * shows just what it adds. The feature flag case gives the service a hand-made context whose
 * getters and setters work on local variables, and its calls build on one another in sequence. The
 * request cases share a cache that outlives a single case, so it is reset after each of them.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { CandlePeriod, calculateCandleCount, TimeDuration } from '../constants/connection';
import { HYPERLIQUID_ASSET_CONFIGS } from '../constants/hyperLiquidConfig';
import { FeatureFlagConfigurationService } from '../services/FeatureFlagConfigurationService';
import type { PerpsServiceContext } from '../types/context';
import type { PerpsMarketData, PerpsOrderParams } from '../types/records';
import { coalescePerpsRestRequest, resetPerpsRestCacheForTests } from './coalescePerpsRestRequest';
import { ensureError, isHyperLiquidUserNotFoundError, isKeyringLockedError } from './errors';
import { canonicalizeHyperLiquidDexes, compileMarketPattern, shouldIncludeMarket } from './marketPatterns';
import {
  applyMarketFilters,
  clonePerpsMarketData,
  getMarketTypeFilter,
  getPerpsDisplaySymbol,
  type PerpsMarketTypeFilter,
} from './markets';
import { isLimitExecutionOrderType } from './orderKinds';
import { formatAccountToCaipAccountId } from './rewards';
import { rankMarketsByQuery } from './searchMarkets';
import { parseVolume, sortMarkets } from './sortMarkets';
import { stripQuotes } from './text';
import {
  getMaxOrderValue,
  getSupportedPaths,
  validateBalance,
  validatePartialTpslSizes,
  validateStrategyOrderParams,
  validateWithdrawalParams,
} from './validation';

/**
 * The size of 1 is the yardstick for the partial exit sizes below: 0.5 fits into it and 1.5 does
 * not.
 */
const order = { symbol: 'BTC', isBuy: true, size: '1' } as const;

// Rows follow the order of the checks: fields of another strategy first, then plain order fields,
// then the strategy's own values. The empty `clientOrderId` must still count as set. A bare chase
// order passes because its settings have defaults, while zero repricings gives the duration code,
// which covers both limits. Rows without `error` expect a valid order.
it.each<{ fields: Partial<PerpsOrderParams>; error?: string }>([
  { fields: { orderType: 'market', twapDuration: 30 }, error: 'ORDER_STRATEGY_PARAMS_NOT_SUPPORTED' },
  { fields: { orderType: 'scale', chaseIntervalMs: 5000 }, error: 'ORDER_STRATEGY_PARAMS_NOT_SUPPORTED' },
  { fields: { orderType: 'twap', twapDuration: 30, clientOrderId: '' }, error: 'ORDER_STRATEGY_FIELD_UNSUPPORTED' },
  { fields: { orderType: 'twap' }, error: 'ORDER_TWAP_DURATION_REQUIRED' },
  { fields: { orderType: 'twap', twapDuration: 30.5 }, error: 'ORDER_TWAP_DURATION_INVALID' },
  { fields: { orderType: 'twap', twapDuration: 4 }, error: 'ORDER_TWAP_DURATION_INVALID' },
  { fields: { orderType: 'scale', scaleMinPrice: '1' }, error: 'ORDER_SCALE_RANGE_REQUIRED' },
  { fields: { orderType: 'scale', scaleMinPrice: '2', scaleMaxPrice: '2' }, error: 'ORDER_SCALE_RANGE_INVALID' },
  { fields: { orderType: 'scale', scaleMinPrice: '1', scaleMaxPrice: '2' }, error: 'ORDER_SCALE_COUNT_INVALID' },
  { fields: { orderType: 'chase' } },
  { fields: { orderType: 'chase', chaseMaxRepricings: 0 }, error: 'ORDER_CHASE_DURATION_INVALID' },
  { fields: { orderType: 'limit', price: '1' } },
])('an order with $fields gives $error', ({ fields, error }) => {
  // A valid result carries no `error`, so comparing with undefined also proves that the order was
  // accepted.
  expect(validateStrategyOrderParams({ ...order, ...fields } as PerpsOrderParams).error).toBe(error);
});

it('refuses exits larger than the order, or without a price', () => {
  // Returns just the verdict, since an excessive size and a missing price share one error code.
  const check = (fields: object) => validatePartialTpslSizes({ ...order, orderType: 'market', ...fields }).isValid;
  expect(check({ takeProfitSize: '0.5', takeProfitPrice: '9' })).toBe(true);
  expect(check({ takeProfitSize: '1.5', takeProfitPrice: '9' })).toBe(false);
  expect(check({ stopLossSize: '0.5' })).toBe(false);
});

it('knows the largest order value by leverage, and which order types have a limit price', () => {
  // Leverage tiers include their lower bound: 25 gets the highest limit, 24.9 already falls to the
  // tier from 20, and 9.99 lands in the lowest one.
  expect([25, 24.9, 9.99].map((leverage) => getMaxOrderValue(leverage, 'market'))).toEqual([15e6, 5e6, 5e5]);
  // A stop limit order counts as a limit order, so the limit for leverage 10 is multiplied before
  // it is returned.
  expect(getMaxOrderValue(10, 'stop_limit')).toBe(20e6);
  expect(
    ['limit', 'stop_limit', 'stop_market', 'market'].map((kind) => isLimitExecutionOrderType(kind as 'limit')),
  ).toEqual([true, true, false, false]);
});

// Each row passes the checks before the one it names, which pins their order: asset, amount, then
// destination. An empty destination is accepted like a missing one.
it.each([
  { request: {}, error: 'WITHDRAW_ASSET_ID_REQUIRED' },
  { request: { assetId: 'a' }, error: 'WITHDRAW_AMOUNT_REQUIRED' },
  { request: { assetId: 'a', amount: '0' }, error: 'WITHDRAW_AMOUNT_POSITIVE' },
  { request: { assetId: 'a', amount: '5', destination: '0x12' }, error: 'WITHDRAW_INVALID_DESTINATION' },
  { request: { assetId: 'a', amount: '5', destination: '' }, error: undefined },
])('a withdrawal of $request gives $error', ({ request, error }) => {
  expect(validateWithdrawalParams(request as never).error).toBe(error);
});

it('allows withdrawing the whole balance but no more, and finds the supported assets', () => {
  // A balance of 5 covers exactly 5. NaN must be refused, although a plain "greater than"
  // comparison would let it through.
  expect([5, 5.000001, Number.NaN].map((amount) => validateBalance(amount, 5).isValid)).toEqual([true, false, false]);
  const usdc = HYPERLIQUID_ASSET_CONFIGS.usdc!;
  expect(getSupportedPaths()).toEqual([usdc.mainnet]);
  // The symbol step replaces the list instead of narrowing it, so the asset comes back whatever
  // the chain filter has left.
  expect(getSupportedPaths({ symbol: 'usdc', chainId: 'eip155:1/', isTestnet: true })).toEqual([usdc.testnet]);
  expect(getSupportedPaths({ assetId: usdc.mainnet.toUpperCase() })).toEqual([usdc.mainnet]);
  // `toString` is inherited by plain objects, so a lookup without an own-property check would find
  // a function there. It must count as an unknown symbol, after which the asset id matches
  // nothing.
  expect(getSupportedPaths({ assetId: 'other', symbol: 'toString' })).toEqual([]);
});

it('converts any value to an error, and finds a locked keyring among its causes', () => {
  // The context appears in the message for undefined but not for 42, and a `message` that is not a
  // string is turned into text.
  expect([undefined, 42, { message: 7 }].map((value) => ensureError(value, 'here').message)).toEqual([
    'Unknown error (no details provided) [here]',
    'Unknown error',
    '7',
  ]);
  // The marker sits two causes deep, so looking at the outer error or its direct cause is not
  // enough.
  const locked = new Error('KEYRING_LOCKED');
  expect(isKeyringLockedError(new Error('a', { cause: new Error('b', { cause: locked }) }))).toBe(true);
  // An error that is its own cause must end the search with false instead of looping forever.
  const circle = new Error('a');
  circle.cause = circle;
  expect(isKeyringLockedError(circle)).toBe(false);
  expect(isHyperLiquidUserNotFoundError('USER OR API WALLET 0X12 DOES NOT EXIST.')).toBe(true);
});

it('sorts markets by their displayed values, including rows without one', () => {
  // "$<1" counts as 0.5, which puts it between zero and one dollar. Texts without digits give -1,
  // so they sort below a real zero.
  expect(['$1.2B', '$850M', '$<1', '', '$12,345', '$---'].map(parseVolume)).toEqual([1.2e9, 8.5e8, 0.5, -1, 12345, -1]);
  // The sort keys are -2.3, 0, 2.5, 0 and 1200: "--" has no number and the missing value reads as
  // "0". The symbols are the row indexes, so the expected lists show where each row went.
  const rows = ['-2.3%', '--', '+2.5%', undefined, '+1,200%'].map((change24hPercent, index) => ({
    symbol: String(index),
    change24hPercent,
  })) as PerpsMarketData[];
  const order = (direction?: 'asc') =>
    sortMarkets({ markets: rows, sortBy: 'priceChange', direction }).map(({ symbol }) => symbol);
  // Rows 1 and 3 tie at 0 and keep their order in both directions, so ascending is not simply the
  // descending list reversed.
  expect([order(), order('asc')]).toEqual([
    ['4', '2', '1', '3', '0'],
    ['0', '1', '3', '2', '4'],
  ]);
});

it('filters markets by category, and copies rows so that callers may change them', () => {
  const rows = [
    { symbol: 'BTC' },
    { symbol: 'xyz:TSLA', isHip3: true, marketType: 'stock', keywords: ['car'] },
    { symbol: 'xyz:ODD', isHip3: true, isNewMarket: true },
  ] as PerpsMarketData[];
  // The third row has no market type and is flagged as new, which gives it the category "new".
  expect(rows.map(getMarketTypeFilter)).toEqual(['crypto', 'stock', 'new']);
  const pick = (categories: PerpsMarketTypeFilter[], limit?: number) =>
    applyMarketFilters(rows, { categories, limit }).map(({ symbol }) => getPerpsDisplaySymbol(symbol));
  // An empty category list selects nothing; it does not mean "all". Display symbols lose their DEX
  // prefix, so "xyz:TSLA" reads "TSLA".
  expect([pick(['stock', 'new']), pick(['all'], 1), pick([])]).toEqual([['TSLA', 'ODD'], ['BTC'], []]);
  // Pushing into the copy's nested `keywords` shows that the arrays are copied too, not just the
  // rows.
  clonePerpsMarketData(rows)[1]?.keywords?.push('stock');
  expect(rows[1]?.keywords).toEqual(['car']);
  // A week has 168 hours, and 168 / 4 gives 42 candles.
  expect(calculateCandleCount(TimeDuration.OneWeek, CandlePeriod.FourHours)).toBe(42);
});

it('ranks markets by how well they match a search', () => {
  const markets = ['USDT Tether', 'ETHFI x', 'BTC Bitcoin', 'ETH Ethereum'].map((text) => {
    const [symbol = '', name = ''] = text.split(' ');
    return { symbol, name };
  });
  // "ETH" matches exactly, "ETHFI" starts with the query, and USDT matches inside its name
  // "Tether". Bitcoin drops out.
  expect(rankMarketsByQuery(markets, ' eth ').map(({ symbol }) => symbol)).toEqual(['ETH', 'ETHFI', 'USDT']);
  // `toBe` compares identity: a blank query must hand back the same array, not a copy.
  expect(rankMarketsByQuery(markets, ' ')).toBe(markets);
});

describe('HIP-3 markets', () => {
  // Keeps each pattern next to its compiled matcher, the form in which `shouldIncludeMarket` takes
  // its lists.
  const compile = (...patterns: string[]) =>
    patterns.map((pattern) => ({ pattern, matcher: compileMarketPattern(pattern) }));
  // A market without a DEX stays in even when it is blocked. For the others an empty allowlist
  // admits the market, a bare DEX name covers its markets but not those of "xyza", a pattern
  // without "*" must match in full, and the blocklist beats the allowlist.
  it.each([
    { symbol: 'BTC', dex: null, allow: ['xyz'], block: ['BTC'], isIn: true },
    { symbol: 'xyz:TSLA', dex: 'xyz', allow: [], block: [], isIn: true },
    { symbol: 'xyz:TSLA', dex: 'xyz', allow: ['xyz:T*'], block: [], isIn: true },
    { symbol: 'xyz:TSLA', dex: 'xyz', allow: ['xyz:TS'], block: [], isIn: false },
    { symbol: 'xyz:TSLA', dex: 'xyz', allow: ['xyz'], block: ['xyz:TSLA'], isIn: false },
    { symbol: 'xyza:TSLA', dex: 'xyza', allow: ['xyz'], block: [], isIn: false },
  ])('$symbol with allowlist $allow and blocklist $block is offered: $isIn', ({ symbol, dex, allow, block, isIn }) => {
    expect(shouldIncludeMarket(symbol, dex, true, compile(...allow), compile(...block))).toBe(isIn);
  });

  it('have one canonical list of DEXs, and accept no regular expressions', () => {
    // "main" comes first and the rest is sorted without duplicates, so the same set gives the same
    // list in whatever order it arrives.
    expect(canonicalizeHyperLiquidDexes(['xyz', 'abc', 'xyz'])).toEqual(['main', 'abc', 'xyz']);
    expect(() => compileMarketPattern('(a+)+$')).toThrow();
  });
});

it('accepts only valid remote lists, and counts each change once', () => {
  const infrastructure = {
    logger: { error: vi.fn() },
    debugLogger: { log: vi.fn() },
    featureFlags: { validateVersionGated: (flag: unknown) => (typeof flag === 'boolean' ? flag : undefined) },
  };
  const service = new FeatureFlagConfigurationService(infrastructure);
  // Nested quotes are stripped, and the empty piece and "a b" are dropped while the valid names
  // survive. The whole string logs one error.
  expect(service.validateMarketList(`"'BTC'", 'ETH',,a b`, 'allowlist', [])).toEqual(['BTC', 'ETH']);
  expect(infrastructure.logger.error).toHaveBeenCalledOnce();
  // Unusable values give undefined rather than an empty list, because an empty list is a valid
  // setting that clears the markets.
  expect([['BTC', ''], 7, ''].map((value) => service.validateMarketList(value, 'allowlist', []))).toEqual([
    undefined,
    undefined,
    undefined,
  ]);

  let config = { enabled: true, allowlistMarkets: ['local'], blocklistMarkets: [] as string[], source: 'fallback' };
  let regions = { list: ['US'], source: 'fallback' };
  const context = {
    getHip3Config: () => config,
    // Merges partial changes, so the local allowlist survives an update that carries just a
    // blocklist.
    setHip3Config: (changes: object) => {
      config = { ...config, ...changes };
    },
    incrementHip3ConfigVersion: vi.fn(),
    getBlockedRegionList: () => regions,
    setBlockedRegionList: (list: string[], source: string) => {
      regions = { list, source };
    },
    refreshEligibility: async () => {},
  } as unknown as PerpsServiceContext;
  const remoteFeatureFlags = { perpsGeoBlockedRegions: 'jp', perpsHip3BlocklistMarkets: ['xyz:GOLD', 'abc'] };
  service.refreshEligibility({ remoteFeatureFlagControllerState: { remoteFeatureFlags }, context });
  // Reverses the very array passed before. The second refresh must see no change, and the stored
  // list must keep its first order, so it cannot share this array.
  remoteFeatureFlags.perpsHip3BlocklistMarkets.reverse();
  service.refreshEligibility({ remoteFeatureFlagControllerState: { remoteFeatureFlags }, context });
  // Once remote regions are in place, a fallback list must not replace them.
  service.setBlockedRegions({ list: ['US'], source: 'fallback', context });
  expect(config).toMatchObject({ allowlistMarkets: ['local'], blocklistMarkets: ['xyz:GOLD', 'abc'] });
  expect(context.incrementHip3ConfigVersion).toHaveBeenCalledOnce();
  expect(regions).toEqual({ list: ['JP'], source: 'remote' });
  // An emptied blocklist takes effect at once, not only at the next start.
  remoteFeatureFlags.perpsHip3BlocklistMarkets = [];
  service.refreshEligibility({ remoteFeatureFlagControllerState: { remoteFeatureFlags }, context });
  expect(config).toMatchObject({ allowlistMarkets: ['local'], blocklistMarkets: [] });
});

it('formats account ids for rewards', () => {
  const address = '0xaf88d065e77c8cc2239327c5edb3a432268e5831';
  const id = 'eip155:1:0xaf88d065e77c8cC2239327C5EDb3A432268e5831';
  // "0x1" is read as hexadecimal and "1" as decimal, both giving chain 1; "x" is no number and
  // gives null.
  expect(['0x1', '1', 'x'].map((chain) => formatAccountToCaipAccountId(address, chain))).toEqual([id, id, null]);
  // A lone quote pairs with itself and leaves an empty text, while unlike quotes at the two ends
  // stay.
  expect([`"'BTC'"`, '"', `"BTC'`].map(stripQuotes)).toEqual(['BTC', '', `"BTC'`]);
});

describe('shared requests', () => {
  // The cases reuse the key "key", so an answer left in the cache would leak into the next one.
  afterEach(resetPerpsRestCacheForTests);

  it('return one answer, and a forced request replaces a running one', async () => {
    // Collects the resolvers so that the case decides when each request ends. Index 0 belongs to
    // the first two calls, index 1 to the forced one.
    const answers: ((value: string) => void)[] = [];
    const request = vi.fn(() => new Promise<string>((resolve) => answers.push(resolve)));
    const [first, second] = [coalescePerpsRestRequest('key', request), coalescePerpsRestRequest('key', request)];
    const forced = coalescePerpsRestRequest('key', request, { forceRefresh: true });
    // The forced request finishes first and the replaced one last. Early callers still get "old",
    // but that late answer must not overwrite "new" in the cache.
    answers[1]?.('new');
    answers[0]?.('old');
    expect(await Promise.all([first, second, forced])).toEqual(['old', 'old', 'new']);
    expect(await coalescePerpsRestRequest('key', request)).toBe('new');
    expect(request).toHaveBeenCalledTimes(2);
  });

  it('start anew after a failure, when the answer has expired and when the clock was set back', async () => {
    const request = vi.fn().mockRejectedValueOnce(new Error('down')).mockResolvedValue('up');
    await expect(coalescePerpsRestRequest('key', request)).rejects.toThrow('down');
    // With a lifetime of 0 the answer is already stale for the next call, which therefore makes
    // the third request.
    expect(await coalescePerpsRestRequest('key', request, { ttlMs: 0 })).toBe('up');
    await coalescePerpsRestRequest('key', request);
    expect(request).toHaveBeenCalledTimes(3);
    // A clock at 0 lies before the time at which the answer was stored. Such an answer must not
    // count as fresh, or it could stay in use for a very long time.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(0);
    await coalescePerpsRestRequest('key', request);
    // Restored before the assertion, so that a failure there leaves no frozen clock behind.
    clock.mockRestore();
    expect(request).toHaveBeenCalledTimes(4);
  });
});
