/*
 * Checks, with small handmade records, how the exchange's data becomes the app's own and how an
 * order is written for the exchange. Most tests pass plain objects to one function and compare the
 * result, so they need no server. The casts let the records leave out fields that the tested
 * function does not need. Only the signing cache keeps state between calls, and its test empties
 * it at the end.
 */
import type { ClearinghouseStateResponse, UserNonFundingLedgerUpdatesResponse } from '@nktkas/hyperliquid';
import { expect, it, vi } from 'vitest';
import { hyperLiquidModeFoldsSpot, shouldDeferUnifiedAccountSetup } from './accountModes';
import {
  adaptAccountStateFromSDK,
  adaptHyperLiquidLedgerUpdateToUserHistoryItem,
  adaptOrderToSDK,
  adaptPositionTriggerOrderFromSDK,
  buildAssetMapping,
} from './adapters';
import { type BookTop, processAggregatedOrderBook, processBboData } from './orderBook';
import { adaptFillFromSDK } from './orderRecords';
import { PerpsSigningCache } from './PerpsSigningCache';
import { queryStandaloneClearinghouseStates } from './standaloneInfoClient';

/**
 * Written in mixed case on purpose: several tests pass it in another case on one side, and the
 * comparison must still match.
 */
const me = '0xaf88d065e77c8cC2239327C5EDb3A432268e5831';
const other = '0x2df1c51e09aecf9cacb7bc98cb1742757f163df7';

it("calculates each DEX's asset ids like the exchange", () => {
  const metaUniverse = [{ name: 'a' }, { name: 'b' }];
  const idsOf = (perpDexIndex: number) => [
    ...buildAssetMapping({ metaUniverse, perpDexIndex }).symbolToAssetId.values(),
  ];
  // The main DEX counts from 0. A DEX with index 2 starts at 100,000 + 2 × 10,000 = 120,000.
  expect([idsOf(0), idsOf(2)]).toEqual([
    [0, 1],
    [120_000, 120_001],
  ]);
});

it("writes an order in the exchange's format, and lists the known DEXs when a market is missing", () => {
  const mapping = new Map([
    ['BTC', 3],
    ['xyz:A', 110_000],
    ['xyz:B', 110_001],
  ]);
  const order = { symbol: 'BTC', isBuy: false, size: '1', triggerPrice: '0.000001', orderType: 'stop_market' } as const;
  // A sell accepts a price 10% below its trigger: 0.000001 × 0.9 = 0.0000009. It must be written
  // out in full, where JavaScript's own conversion would give 9e-7. The client id "mine" must not
  // appear in the order.
  expect(adaptOrderToSDK({ ...order, slippage: 0.1, clientOrderId: 'mine' }, mapping)).toEqual({
    a: 3,
    b: false,
    p: '0.0000009',
    s: '1',
    r: false,
    t: { trigger: { isMarket: true, triggerPx: '0.000001', tpsl: 'sl' } },
  });
  expect(() => adaptOrderToSDK({ ...order, orderType: 'market', timeInForce: 'GTC' }, mapping)).toThrow(
    'ORDER_TIME_IN_FORCE_NOT_SUPPORTED',
  );
  // The DEX is named once although two of its markets are known, and BTC, which has no prefix,
  // adds no name.
  expect(() => adaptOrderToSDK({ ...order, symbol: 'abc:A' }, mapping)).toThrow(
    'Asset abc:A not found in asset mapping. Available HIP-3 DEXs: xyz Check console logs for',
  );
});

it('lists deposits, withdrawals and received transfers as history, but not sent ones', () => {
  // The index becomes the hash, so an id in the expected results tells the position in the list:
  // history-0x2 is the third update.
  const update = (delta: object, index: number) => ({ time: index, hash: `0x${index}`, delta });
  const transfer = (user: string, destination: string, usdc: string) => ({
    type: 'internalTransfer',
    usdc,
    user,
    destination,
    fee: '0',
  });
  const updates = [
    { type: 'deposit', usdc: '5' },
    { type: 'withdraw', usdc: '7', nonce: 1, fee: '1' },
    transfer(other, me.toLowerCase(), '3'),
    transfer(me, other, '4'),
    transfer(other, me, 'x'),
    { type: 'accountClassTransfer', usdc: '9', toPerp: true },
    { type: 'send', token: 'USDC', amount: '6', user: other, destination: me },
    { type: 'send', token: 'HYPE', amount: '6', user: other, destination: me },
    { type: 'send', token: 'USDC', amount: '6', user: me, destination: me },
  ].map(update) as UserNonFundingLedgerUpdatesResponse;
  // Left out are the sent transfer (3), the amount that is no number (4), the move between the
  // user's own balances (5), the token other than USDC (7) and the transfer to oneself (8).
  const items = adaptHyperLiquidLedgerUpdateToUserHistoryItem(updates, me);
  expect(items.map(({ id, type, amount }) => `${id} ${type} ${amount}`)).toEqual([
    'history-0x0 deposit 5',
    'history-0x1 withdrawal 7',
    'history-0x2 deposit 3',
    'history-0x6 deposit 6',
  ]);
  const sent = adaptHyperLiquidLedgerUpdateToUserHistoryItem(updates, me, { withSent: true });
  // Only the transfer to another user is added, as a withdrawal. The one to oneself stays out even
  // here.
  expect(sent.filter((item) => !items.some(({ id }) => id === item.id))).toMatchObject([
    { id: 'history-0x3', type: 'withdrawal', amount: '4' },
  ]);
});

it('marks a fill as a liquidation only for the liquidated user', () => {
  const fill = { oid: 1, tid: 1, side: 'B', dir: 'Open Long' };
  const users = [me, other, undefined].map((liquidatedUser) => {
    const liquidation = { liquidatedUser, markPx: '1', method: 'market' };
    return adaptFillFromSDK({ ...fill, liquidation } as never, me.toLowerCase()).liquidation !== undefined;
  });
  // The third fill names no liquidated user; adaptFillFromSDK then assumes the fill's own user, so
  // the mark stays.
  expect(users).toEqual([true, false, true]);
});

it("calculates an account's return from the margin that its positions were opened with", () => {
  const position = (unrealizedPnl: string, returnOnEquity: string, marginUsed: string) => ({
    position: { unrealizedPnl, returnOnEquity, marginUsed },
  });
  const state = {
    withdrawable: '20',
    marginSummary: { accountValue: '100.50', totalMarginUsed: '40' },
    assetPositions: [position('3', '0.1', '30'), position('-1', '-0.1', '10')],
  } as ClearinghouseStateResponse;
  // Profit divided by return gives the margin at opening: 3 / 0.1 = 30 and -1 / -0.1 = 10. The
  // account's return is then 2 / 40 = 5%.
  expect(adaptAccountStateFromSDK(state)).toMatchObject({
    totalBalance: '100.5',
    unrealizedPnl: '2',
    returnOnEquity: '5',
  });
  // The losing position has used up most of its isolated margin.
  const losing = { ...state, assetPositions: [position('-60', '-0.6', '40'), position('30', '0.3', '100')] };
  // The opening margins are 60 / 0.6 = 100 and 30 / 0.3 = 100, so the return is -30 / 200 = -15%.
  // Dividing by the margin in use now, 140, would give about -21%.
  expect(adaptAccountStateFromSDK(losing as never)).toMatchObject({ unrealizedPnl: '-30', returnOnEquity: '-15' });
  const empty = { ...state, marginSummary: { accountValue: '0', totalMarginUsed: '0' }, assetPositions: [] };
  // Without positions there is no margin to divide by, and the result must be 0 rather than NaN.
  expect(adaptAccountStateFromSDK(empty as never)).toMatchObject({ returnOnEquity: '0' });
});

it('tells a take profit from a stop loss even without a label', () => {
  const read = (rawOrder: object) =>
    adaptPositionTriggerOrderFromSDK({
      rawOrder: { oid: 7, reduceOnly: true, ...rawOrder },
      positionSize: '-2',
      entryPrice: '100',
    });
  // The label wins over the price: 90 would be a profit for a short position opened at 100, yet
  // the order is a stop. A size of zero stands for the whole position, given without its sign.
  expect(read({ orderType: 'Stop Limit', triggerPx: '90', sz: '0.0' })).toMatchObject({ direction: 'stop', size: '2' });
  // Without a label the price decides: a short position gains below its entry price. As 0.5 is
  // less than 2, the exit is partial.
  expect(read({ triggerPx: '90', sz: '0.5' })).toMatchObject({ direction: 'take_profit', isPartial: true });
  // A trigger at exactly the entry price is neither a profit nor a loss, so there is nothing to
  // report.
  expect(read({ triggerPx: '100' })).toBeUndefined();
});

it('sums up an order book, and gives no middle price when a side is empty', () => {
  const level = (px: string, sz: string) => ({ px, sz, n: 1 });
  const bids = [level('100', '1'), level('99', '2')];
  // The spread is 101 - 100 = 1, and 1 / 100.5 is 0.9950%. maxTotal is the larger side's total: 3
  // against 1.5.
  expect(processAggregatedOrderBook({ levels: [bids, [level('101', '1.5')]] })).toMatchObject({
    bids: [{}, { total: '3', notional: '198.00', totalNotional: '298.00' }],
    spread: '1.00000',
    midPrice: '100.50000',
    spreadPercentage: '0.9950',
    maxTotal: '3',
  });
  const lone = processAggregatedOrderBook({ levels: [bids, []] }, 1);
  expect(lone).toMatchObject({ bids: [{}], spread: '0.00000', midPrice: '0.00000', spreadPercentage: '0' });
});

it('reports no price from the best bid and ask alone', () => {
  const orderBookCache = new Map<string, BookTop>();
  const notifySubscribers = vi.fn();
  const createPriceUpdate = (symbol: string, price: string) => ({ symbol, price, timestamp: 1 });
  const cachedPriceData = new Map();
  const data = { coin: 'BTC', time: 1, bbo: [{ px: '9', sz: '1', n: 1 }, null] } as never;
  const options = { symbol: 'BTC', data, orderBookCache, cachedPriceData, createPriceUpdate, notifySubscribers };
  // The message is about BTC, so a handler for ETH must leave the cache alone.
  processBboData({ ...options, symbol: 'ETH' });
  expect(orderBookCache.size).toBe(0);
  processBboData(options);
  // toEqual would also fail on an extra bestAsk or spread with a value, so this checks that one
  // side alone gives neither.
  expect(orderBookCache.get('BTC')).toEqual({ bestBid: '9', lastUpdated: expect.any(Number) });
  expect(notifySubscribers).not.toHaveBeenCalled();
  // The same message notifies once a price is known, which shows that the missing price alone held
  // it back.
  cachedPriceData.set('BTC', createPriceUpdate('BTC', '8'));
  processBboData(options);
  expect(notifySubscribers).toHaveBeenCalledOnce();
});

it('knows which modes include spot money, and postpones the switch when signing is not allowed', () => {
  expect(
    ['unifiedAccount', 'dexAbstraction', undefined].map((mode) => hyperLiquidModeFoldsSpot(mode as never)),
  ).toEqual([true, false, false]);
  expect([false, true].map((flag) => shouldDeferUnifiedAccountSetup('default', flag))).toEqual([true, false]);
  // While the mode is still unknown, nothing is postponed, even though signing is not allowed.
  expect(shouldDeferUnifiedAccountSetup(undefined, false)).toBe(false);
});

it('finds a wallet in any letter case, on its own network', () => {
  // Upper case changes the 0x prefix as well, and the wallet must be found all the same.
  PerpsSigningCache.setWalletRegistered('mainnet', me.toUpperCase(), true);
  expect(PerpsSigningCache.getWalletRegistered('mainnet', me)).toEqual({ known: true, registered: true });
  // An unknown wallet gives undefined, which callers can tell apart from one known to be
  // unregistered.
  expect(PerpsSigningCache.getWalletRegistered('testnet', me)).toBeUndefined();
  PerpsSigningCache.clear();
});

it('returns the answers of the DEXs that did not fail', async () => {
  const clearinghouseState = async ({ dex }: { dex?: string }) => {
    if (dex === 'abc') throw new Error('down');
    return { time: dex ? 2 : 1 } as ClearinghouseStateResponse;
  };
  // null asks for the main DEX, which the function above sees as a missing name and answers with
  // time 1. The failed DEX leaves no empty place, and the others keep their order.
  const states = await queryStandaloneClearinghouseStates({ clearinghouseState }, me, [null, 'abc', 'xyz']);
  expect(states.map(({ time }) => time)).toEqual([1, 2]);
});
