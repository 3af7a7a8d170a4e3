import { accountOf, controlWorld, startLocalWorld } from 'local-world';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { startExchange } from './testSetUp';

const { run, createTrader, getApiUrls, getControl } = startExchange({ startLocalWorld, controlWorld });
const localBuilder = accountOf('perps-builder').address;
const USDC = 'eip155:42161/erc20:0xaf88d065e77c8cC2239327C5EDb3A432268e5831';

describe('reads', () => {
  it('return the markets of all DEXs with USDC collateral, each with its own price', async () => {
    const { provider } = await createTrader({ blocklistMarkets: ['xyz:TSLA'] });
    const rows = await provider.getMarketDataWithPrices();
    expect(rows.find(({ symbol }) => symbol === 'xyz:GOLD')).toMatchObject({ price: '$2,648.5', isHip3: true });
    expect(rows.find(({ symbol }) => symbol === 'DOGS')?.price).toBe('$0.000512');
    const names = (await provider.getMarkets()).map(({ name }) => name);
    for (const listed of [names, rows.map(({ symbol }) => symbol)]) {
      expect(listed).toEqual(expect.arrayContaining(['BTC', 'xyz:NVDA']));
      expect(listed).not.toContain('xyz:TSLA');
      expect(listed).not.toContain('alt:BTC');
    }
    // A user with a position in a hidden market still needs its rules to close it.
    const held = await Promise.all(['xyz', 'alt'].map((dex) => provider.getMarkets({ dex, skipFilters: true })));
    expect(held.flat().map(({ name }) => name)).toEqual(expect.arrayContaining(['xyz:TSLA', 'alt:BTC']));
  });

  it('fail without the main DEX, and without another one only if the answer must be complete', async () => {
    const { provider, buy } = await createTrader();
    await buy();
    await run('failDex', { dex: 'xyz', isFailing: true });
    expect(await provider.getPositions()).toMatchObject([{ symbol: 'ETH', size: '0.4' }]);
    await expect(provider.getPositions({ mustBeComplete: true })).rejects.toThrow();
    expect(await provider.closePositions({ closeAll: true })).toMatchObject({ successCount: 1, failureCount: 1 });
    await run('failDex', { dex: 'xyz', isFailing: false });
    await run('failDex', { dex: '', isFailing: true });
    for (const read of [provider.getPositions(), provider.getOpenOrders(), provider.getAccountState()]) {
      await expect(read).rejects.toThrow();
    }
    await run('failDex', { dex: '', isFailing: false });
  });

  it('fail on an unreadable answer instead of showing an empty account', async () => {
    const { provider, user } = await createTrader();
    await provider.getMarkets();
    await getControl().setScenario('hyperliquid', 'wrong');
    await expect(provider.getAccountState({ standalone: true, userAddress: user })).rejects.toThrow('cannot be read');
  });

  it('need no wallet for the account of any address', async () => {
    const { user, buy } = await createTrader();
    await buy();
    const { provider, state } = await createTrader({}, '');
    state.selected = undefined;
    const params = { standalone: true, userAddress: user };
    expect(await provider.getPositions(params)).toMatchObject([{ symbol: 'ETH' }]);
    expect(Number((await provider.getAccountState(params)).totalBalance)).toBeGreaterThan(990);
    expect((await provider.getMarkets({ standalone: true })).length).toBeGreaterThan(20);
    expect(provider.getWebSocketConnectionState()).toBe('disconnected');
  });
});

/** Fills this size of a resting buy order. */
async function fillAt2489(size: string) {
  await run('thinBook', { coin: 'ETH', size });
  await run('setPrice', { coin: 'ETH', price: 2489 });
}

/** Sends each request with one of these actions twice, and returns the second answer, as Android may do. */
function sendTwice(...actions: string[]) {
  const { fetch } = globalThis;
  const line = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const { action } = JSON.parse(String(request[1]?.body));
    if (actions.includes(action?.type)) await fetch(...request);
    return fetch(...request);
  });
  onTestFinished(() => line.mockRestore());
}

describe('an order', () => {
  it('opens, gets exits and margin, flips and closes, and the balance matches all profits and fees', async () => {
    const { provider, buy, signers, user } = await createTrader();
    const result = await buy({ leverage: 10, takeProfitPrice: '2800', stopLossPrice: '2300' });
    expect(result).toMatchObject({ success: true, filledSize: '0.4', averagePrice: '2500.2' });
    expect(result.warnings).toBeUndefined();
    const [position] = await provider.getPositions();
    expect(position).toMatchObject({ takeProfitPrice: '2800.0', stopLossPrice: '2300.0', stopLossCount: 1 });
    const foretold = await provider.calculateLiquidationPrice({
      entryPrice: 2500.2,
      leverage: 10,
      direction: 'long',
      asset: 'ETH',
    });
    expect(Math.abs(Number(foretold) / Number(position?.liquidationPrice) - 1)).toBeLessThan(0.001);

    expect(await provider.updateMargin({ symbol: 'ETH', amount: '10.000001' })).toEqual({ success: true });
    const [grown] = await provider.getPositions();
    expect(Number(grown?.leverage.rawUsd) - Number(position?.leverage.rawUsd)).toBeCloseTo(10.000001, 6);
    expect(await provider.closePosition({ symbol: 'ETH', size: '0.2' })).toMatchObject({ filledSize: '0.2' });
    expect(await provider.flipPosition({ position: position! })).toMatchObject({ filledSize: '0.4' });
    expect(await provider.getPositions()).toMatchObject([{ size: '-0.2', stopLossCount: 0 }]);
    await run('setPrice', { coin: 'ETH', price: 2400 });
    expect(await provider.closePosition({ symbol: 'ETH', size: '' })).toMatchObject({ filledSize: '0.2' });

    const fills = await provider.getOrderFills();
    const earned = fills.reduce((sum, { pnl, fee }) => sum + Number(pnl) - Number(fee), 1000);
    const account = await provider.getAccountState();
    expect(Number(account.totalBalance)).toBeCloseTo(earned, 6);
    expect(account.withdrawableBalance).toBe(account.totalBalance);
    expect(await provider.withdraw({ assetId: USDC, amount: account.totalBalance })).toMatchObject({ success: true });
    expect((await provider.getAccountState()).totalBalance).toBe('0');
    expect(new Set(signers)).toEqual(new Set([user.toLowerCase()]));
  });

  it.each([
    { size: 'abc', error: 'ORDER_SIZE_MIN' },
    { size: '1,5', error: 'ORDER_SIZE_MIN' },
    { size: '1e-7', error: 'ORDER_SIZE_MIN' },
    { size: '-1', error: 'ORDER_SIZE_MIN' },
    { size: '0.001', currentPrice: 2500, error: 'ORDER_SIZE_MIN' },
    { orderType: 'limit', error: 'ORDER_LIMIT_PRICE_REQUIRED' },
    { orderType: 'limit', price: '2,500', error: 'ORDER_PRICE_POSITIVE' },
    { orderType: 'stop_market', error: 'ORDER_TRIGGER_PRICE_REQUIRED' },
    { takeProfitPrice: '0.0000001', error: 'ORDER_PRICE_POSITIVE' },
  ] as const)('is refused before anything is signed: $error $size', async ({ error, ...params }) => {
    const { buy, signers } = await createTrader();
    expect(await buy(params)).toEqual({ success: false, error });
    // Preparing the account comes before the order is built, and needs one signature.
    expect(signers.length).toBeLessThanOrEqual(1);
  });

  it('stays placed when its stop loss is refused, with a warning in the result', async () => {
    const { provider, buy } = await createTrader();
    await run('refuseElement', { index: 1, error: 'Invalid TP/SL price. asset=1' });
    const result = await buy({ stopLossPrice: '2300' });
    expect(result).toMatchObject({ success: true, filledSize: '0.4', warnings: ['Invalid TP/SL price. asset=1'] });
    expect(await provider.getPositions()).toMatchObject([{ size: '0.4', stopLossCount: 0 }]);
  });

  it.each([
    { name: 'a market long', order: { stopLossPrice: '2510' } },
    { name: 'a market short', order: { isBuy: false, takeProfitPrice: '2510' } },
    { name: 'a limit long', order: { orderType: 'limit', price: '2600', stopLossPrice: '2550' } },
    { name: 'a limit short', order: { isBuy: false, orderType: 'limit', price: '2400', stopLossPrice: '2450' } },
  ] as const)(
    'is refused when the market has passed an exit of $name, which would close it at once',
    async ({ order }) => {
      const { provider, buy } = await createTrader();
      expect(await buy(order)).toEqual({ success: false, error: 'ORDER_EXIT_PRICE_PASSED' });
      expect(await provider.getOrderFills()).toEqual([]);
    },
  );

  it('reports how much of it was filled', async () => {
    const { provider, buy } = await createTrader();
    await run('thinBook', { coin: 'ETH', size: '0.1' });
    expect(await buy()).toMatchObject({ success: true, submittedSize: '0.4', filledSize: '0.1' });
    await run('thinBook', { coin: 'ETH', size: '0' });
    expect(await provider.closePosition({ symbol: 'ETH' })).toMatchObject({ success: false });
    await run('thinBook', { coin: 'ETH', size: '0.06' });
    expect(await provider.closePositions({ closeAll: true })).toMatchObject({
      successCount: 0,
      results: [{ success: false, filledSize: '0.06' }],
    });
    await run('thinBook', { coin: 'ETH' });
    // Below the exchange's minimum, which does not apply to a whole position.
    await run('setPrice', { coin: 'ETH', price: 200 });
    expect(await provider.closePosition({ symbol: 'ETH' })).toMatchObject({ success: true, filledSize: '0.04' });
  });

  it('is not filled beyond the allowed slippage from the price that the user saw', async () => {
    const { provider, buy } = await createTrader();
    const seen = { currentPrice: 2500, maxSlippageBps: 100 };
    await run('setPrice', { coin: 'ETH', price: 2600 });
    expect(await buy(seen)).toMatchObject({ success: false });
    expect(await provider.getPositions()).toEqual([]);
    await run('setPrice', { coin: 'ETH', price: 2400 });
    expect(await buy(seen)).toMatchObject({ success: true, averagePrice: '2400.2' });
    await run('setPrice', { coin: 'ETH', price: 2300 });
    const [position] = await provider.getPositions();
    const earlier = { ...seen, currentPrice: 2400 };
    expect(await provider.closePosition({ symbol: 'ETH', ...earlier })).toMatchObject({ success: false });
    expect(await provider.flipPosition({ position: position!, ...earlier })).toMatchObject({ success: false });
    expect(await provider.getPositions()).toMatchObject([{ size: '0.4' }]);
  });

  it('cannot be changed once a part of it is filled', async () => {
    const { provider, buy } = await createTrader();
    await run('thinBook', { coin: 'ETH', size: '0.1' });
    const { orderId = '' } = await buy({ orderType: 'limit', price: '2510' });
    expect(await provider.getPositions()).toMatchObject([{ size: '0.1' }]);
    const newOrder = { symbol: 'ETH', isBuy: true, size: '0.4', orderType: 'limit', price: '2400' } as const;
    expect(await provider.editOrder({ orderId, newOrder })).toEqual({ success: false, error: 'ORDER_PARTLY_FILLED' });
    expect(await provider.getOpenOrders()).toMatchObject([{ orderId, remainingSize: '0.3' }]);
    expect(await provider.cancelOrder({ orderId, symbol: 'ETH' })).toMatchObject({ success: true });
    await run('thinBook', { coin: 'ETH' });
  });

  it('is sent once and reported as placed when its answer is lost', async () => {
    const { provider, buy } = await createTrader();
    await buy({ size: '0.1' });
    await getControl().setScenario('hyperliquid', 'answer-lost', { only: '/exchange' });
    expect(await buy()).toMatchObject({ success: true, filledSize: '0.4', averagePrice: '2500.2' });
    expect(await provider.getPositions()).toMatchObject([{ size: '0.5' }]);
    const limit = await buy({ orderType: 'limit', price: '2000', size: '0.1' });
    expect(limit.success).toBe(true);
    const changed = await provider.editOrder({
      orderId: limit.orderId!,
      newOrder: { symbol: 'ETH', isBuy: false, size: '0.2', orderType: 'limit', price: '2100' },
    });
    expect(await provider.getOpenOrders()).toMatchObject([{ orderId: changed.orderId, side: 'buy', price: '2100.0' }]);
    expect(await provider.cancelOrder({ orderId: changed.orderId!, symbol: 'ETH' })).toMatchObject({ success: true });
    expect(await provider.getOpenOrders()).toEqual([]);
  });

  it("is reported as placed when the phone's system has sent the request twice", async () => {
    const { provider, buy } = await createTrader();
    sendTwice('order', 'modify');
    expect(await buy()).toMatchObject({ success: true, filledSize: '0.4' });
    const limit = await buy({ orderType: 'limit', price: '2000', size: '0.1' });
    const newOrder = { symbol: 'ETH', isBuy: true, size: '0.2', orderType: 'limit', price: '2100' } as const;
    expect(await provider.editOrder({ orderId: limit.orderId!, newOrder })).toMatchObject({ success: true });
    expect(await provider.getPositions()).toMatchObject([{ size: '0.4' }]);
    expect(await provider.getOpenOrders()).toMatchObject([{ price: '2100.0' }]);
  });

  it('is placed, replaced and cancelled when its cancellation and leverage are sent twice', async () => {
    const { provider, buy } = await createTrader();
    const newOrder = { symbol: 'ETH', isBuy: true, size: '0.2', orderType: 'limit', price: '2000' } as const;
    const { orderId = '' } = await buy(newOrder);
    sendTwice('cancel', 'updateLeverage');
    const second = await buy({ ...newOrder, leverage: 7 });
    expect(second).toMatchObject({ success: true });
    expect(await provider.cancelOrder({ orderId: second.orderId!, symbol: 'ETH' })).toMatchObject({ success: true });
    expect(await provider.editOrder({ orderId, newOrder: { ...newOrder, price: '2100' } })).toMatchObject({
      success: true,
    });
    expect(await provider.getOpenOrders()).toMatchObject([{ price: '2100.0' }]);
  });

  it('runs over time, and its position gets margin, once when these requests are sent twice', async () => {
    const { provider, buy } = await createTrader();
    await buy({ leverage: 5 });
    const readMargin = async () => Number((await provider.getPositions())[0]?.leverage.rawUsd);
    const before = await readMargin();
    sendTwice('updateIsolatedMargin', 'twapOrder', 'twapCancel');
    expect(await provider.updateMargin({ symbol: 'ETH', amount: '10' })).toEqual({ success: true });
    expect(await readMargin()).toBeCloseTo(before + 10);
    const twap = { orderType: 'twap', twapDuration: 30, size: '1' } as const;
    const { success, orderId = '' } = await buy(twap);
    expect(success).toBe(true);
    expect(await provider.cancelOrder({ orderId, symbol: 'ETH', orderType: 'twap' })).toMatchObject({ success: true });
  });

  it.each(['normal', 'answer-lost'] as const)(
    'is placed as often as it is asked for, like a change of the margin (%s)',
    async (scenario) => {
      const { provider, buy } = await createTrader();
      await buy({ size: '0.1', leverage: 5 });
      const readMargin = async () => Number((await provider.getPositions())[0]?.leverage.rawUsd);
      const before = await readMargin();
      await getControl().setScenario('hyperliquid', scenario, { only: '/exchange' });
      const addMargin = () => provider.updateMargin({ symbol: 'ETH', amount: '10' });
      expect(await Promise.all([addMargin(), addMargin()])).toEqual([{ success: true }, { success: true }]);
      expect(await readMargin()).toBeCloseTo(before + 20);
      const more = { size: '0.1', leverage: 5 };
      expect(await Promise.all([buy(more), buy(more)])).toMatchObject([{ success: true }, { success: true }]);
      expect(await provider.getPositions()).toMatchObject([{ size: '0.3' }]);
    },
  );

  it('keeps its take profit and stop loss when it is changed, beside a position of the same market', async () => {
    const { provider, buy } = await createTrader();
    await buy({ size: '0.1' });
    const newOrder = { symbol: 'ETH', isBuy: true, size: '0.2', orderType: 'limit', price: '2000' } as const;
    const { orderId = '' } = await buy({ ...newOrder, takeProfitPrice: '2200', stopLossPrice: '1900' });
    const changed = await provider.editOrder({ orderId, newOrder: { ...newOrder, price: '2100', size: '0.3' } });
    expect(changed).toEqual({ success: true, orderId: expect.any(String), submittedSize: '0.3' });
    const exits = { takeProfitPrice: '2200.0', stopLossPrice: '1900.0' };
    const standing = [{ orderId: changed.orderId, price: '2100.0', size: '0.3', ...exits }];
    expect(await provider.getOpenOrders()).toMatchObject(standing);
    expect(await provider.getPositions()).toMatchObject([{ size: '0.1', takeProfitCount: 0, stopLossCount: 0 }]);

    const edit = (price: string) => provider.editOrder({ orderId: changed.orderId!, newOrder: { ...newOrder, price } });
    expect(await edit('2300')).toEqual({ success: false, error: 'ORDER_EXIT_PRICE_PASSED' });
    expect(await provider.getOpenOrders()).toMatchObject(standing);
    // The order is only replaced once its cancellation has succeeded.
    await run('refuseElement', { index: 0, error: 'Not now' });
    expect(await edit('2150')).toEqual({ success: false, error: 'Not now' });
    expect(await provider.getOpenOrders()).toMatchObject(standing);
  });

  it.each([
    {
      name: 'no other was taken',
      at: 2,
      happen: () => run('refuseElement', { index: 0, error: 'Not now' }),
      error: 'ORDER_NOT_REPLACED',
    },
    {
      name: 'a part of it was filled meanwhile',
      at: 1,
      happen: () => fillAt2489('0.1'),
      error: 'ORDER_FILLED_MEANWHILE',
    },
    {
      name: 'a part of it was filled meanwhile, without a stop loss',
      at: 1,
      happen: () => fillAt2489('0.1'),
      stopLossPrice: '',
      error: 'ORDER_FILLED_MEANWHILE',
    },
    {
      name: 'all of it was filled meanwhile',
      at: 1,
      happen: () => fillAt2489('0.4'),
      error: 'Cannot modify canceled or filled order',
    },
  ])('is reported as gone when it was being changed and $name', async (one) => {
    const { at, happen, error, stopLossPrice = '1900' } = one;
    const { provider, buy, state } = await createTrader();
    const newOrder = { symbol: 'ETH', isBuy: true, size: '0.4', orderType: 'limit', price: '2490' } as const;
    const { orderId = '' } = await buy({ ...newOrder, stopLossPrice });
    let signed = 0;
    // The cancellation is signed first, and then the new order.
    state.onSign = () => (++signed === at ? happen() : undefined);
    const changed = await provider.editOrder({ orderId, newOrder: { ...newOrder, price: '1990' } });
    await run('thinBook', { coin: 'ETH' });
    expect(changed).toEqual({ success: false, error });
    expect((await provider.getOpenOrders()).filter(({ reduceOnly }) => !reduceOnly)).toEqual([]);
  });

  it('is not executed when its request arrives after the failure', async () => {
    const { provider, buy, logger } = await createTrader();
    await buy({ size: '0.1', leverage: 10 });
    const late: (() => Promise<Response>)[] = [];
    const { fetch } = globalThis;
    const line = vi.spyOn(globalThis, 'fetch').mockImplementation((...request) => {
      const action = JSON.parse(String(request[1]?.body)).action?.type;
      if (!action || action === 'noop') return fetch(...request);
      late.push(() => fetch(...request));
      return Promise.reject(new TypeError('Network request failed'));
    });
    try {
      const twap = { orderType: 'twap', twapDuration: 30, size: '1' } as const;
      const results = await Promise.all([
        buy(),
        buy(twap),
        provider.updateMargin({ symbol: 'ETH', amount: '10' }),
        provider.withdraw({ assetId: USDC, amount: '20' }),
      ]);
      expect(results.map(({ success }) => success)).toEqual([false, false, false, false]);
      // A signed request in the log could be sent by a reader of the log.
      expect(logger.error).toHaveBeenCalledTimes(4);
      for (const [error] of logger.error.mock.calls) expect(error).not.toHaveProperty('request');
      const before = await provider.getAccountState();
      for (const arrive of late) {
        expect(await (await arrive()).json()).toMatchObject({ response: expect.stringContaining('nonce') });
      }
      expect(late).toHaveLength(4);
      expect(await provider.getAccountState()).toEqual(before);
    } finally {
      line.mockRestore();
    }
  });

  it('has an unknown outcome when the exchange cannot be asked', async () => {
    const { buy, state } = await createTrader();
    await buy({ size: '0.1' });
    state.onSign = () => getControl().setScenario('hyperliquid', 'down');
    expect(await buy()).toEqual({ success: false, error: 'ORDER_OUTCOME_UNKNOWN' });
  });

  it('joins a position with cross margin opened by another app', async () => {
    const { provider, user, buy } = await createTrader();
    await run('openCross', { wallet: user, coin: 'ETH', size: '0.1' });
    expect(await buy({ leverage: 5 })).toMatchObject({ success: true });
    expect(await provider.getPositions()).toMatchObject([{ size: '0.5', leverage: { type: 'cross', value: 5 } }]);
  });

  it('does not show a selling stop loss as protection of a short position', async () => {
    const { provider, buy } = await createTrader();
    await buy({ isBuy: false });
    await buy({ orderType: 'limit', price: '2400', size: '0.1', stopLossPrice: '2340' });
    await run('setPrice', { coin: 'ETH', price: 2395 });
    const [short] = await provider.getPositions();
    expect(short).toMatchObject({ size: '-0.3', stopLossCount: 0, stopLossOrders: [] });
    expect(short).not.toHaveProperty('stopLossPrice');
    expect(await provider.getOpenOrders()).toMatchObject([{ side: 'sell', triggerPrice: '2340.0' }]);
  });

  it('flips a position once and sets its exits once when called twice', async () => {
    const { provider, buy } = await createTrader();
    await buy();
    const [position] = await provider.getPositions();
    const exits = { symbol: 'ETH', stopLossPrice: '2300' };
    await Promise.all([provider.updatePositionTPSL(exits), provider.updatePositionTPSL(exits)]);
    expect(await provider.getPositions()).toMatchObject([{ stopLossCount: 1 }]);
    const flips = [1, 2].map(() => provider.flipPosition({ position: position! }));
    expect(await Promise.all(flips)).toMatchObject([{ success: true }, { success: false }]);
    expect(await provider.getPositions()).toMatchObject([{ size: '-0.4' }]);
  });

  it.each(['normal', 'answer-lost'] as const)(
    'flips a position to its own size when its stop loss closes it before the order arrives (%s)',
    async (scenario) => {
      const { provider, buy, state } = await createTrader();
      await buy({ stopLossPrice: '2480' });
      const [position] = await provider.getPositions();
      await getControl().setScenario('hyperliquid', scenario, { only: '/exchange' });
      state.onSign = () => run('setPrice', { coin: 'ETH', price: 2479 });
      const flipped = { success: true, filledSize: '0.4', submittedSize: '0.4', averagePrice: '2478.8' };
      expect(await provider.flipPosition({ position: position! })).toMatchObject(flipped);
      expect(await provider.getPositions()).toMatchObject([{ size: '-0.4' }]);
    },
  );

  it('names no average price of a flip while the exchange lists only a part of its fills', async () => {
    const { provider, buy } = await createTrader();
    await buy();
    const [position] = await provider.getPositions();
    await getControl().setScenario('hyperliquid', 'answer-lost', { only: '/exchange' });
    const { fetch } = globalThis;
    const line = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
      const answer = await fetch(...request);
      if (JSON.parse(String(request[1]?.body)).type !== 'userFills') return answer;
      const fills: { dir: string }[] = await answer.json();
      return Response.json(fills.filter(({ dir }) => dir !== 'Close Long'));
    });
    onTestFinished(() => line.mockRestore());
    const flipped = { success: true, filledSize: '0.8', averagePrice: undefined };
    expect(await provider.flipPosition({ position: position! })).toMatchObject(flipped);
  });

  it('reports how much of a flip was filled, and why nothing was opened', async () => {
    const { provider, buy, state } = await createTrader();
    const flip = async () => provider.flipPosition({ position: (await provider.getPositions())[0]! });
    await buy();
    await run('thinBook', { coin: 'ETH', size: '0.5' });
    expect(await flip()).toMatchObject({ success: true, filledSize: '0.5', submittedSize: '0.8' });
    expect(await provider.getPositions()).toMatchObject([{ size: '-0.1' }]);
    await run('thinBook', { coin: 'ETH' });
    await run('refuseElement', { index: 1, error: 'Insufficient margin to place order. asset=1' });
    const closed = { filledSize: '0.1', submittedSize: '0.2', warnings: ['ORDER_MARGIN_INSUFFICIENT'] };
    expect(await flip()).toMatchObject({ success: true, ...closed });
    expect(await provider.getPositions()).toEqual([]);

    await buy({ stopLossPrice: '2400' });
    state.onSign = () => run('setPrice', { coin: 'ETH', price: 2390 });
    expect(await flip()).toEqual({ success: false, error: 'No position found for ETH' });
    expect(await provider.getPositions()).toEqual([]);
  });

  it.each([
    { exit: 'a take profit closes it', exits: { takeProfitPrice: '2510' }, price: 2511 },
    { exit: 'a stop loss closes half of it', exits: { stopLossPrice: '2480', stopLossSize: '1' }, price: 2479 },
  ])('flips a position that uses half the balance to its own size when $exit meanwhile', async ({ exits, price }) => {
    const { provider, buy, state } = await createTrader();
    await buy({ size: '2', leverage: 10, ...exits });
    const [position] = await provider.getPositions();
    state.onSign = () => run('setPrice', { coin: 'ETH', price });
    expect(await provider.flipPosition({ position: position! })).toMatchObject({ success: true });
    expect(await provider.getPositions()).toMatchObject([{ size: '-2.0' }]);
  });

  it('opens nothing when a stop loss closes a position during its flip that uses most of the balance', async () => {
    const { provider, buy, state } = await createTrader();
    await buy({ size: '2.8', leverage: 10, stopLossPrice: '2480' });
    const [position] = await provider.getPositions();
    state.onSign = () => run('setPrice', { coin: 'ETH', price: 2479 });
    const gone = { success: false, error: 'No position found for ETH' };
    expect(await provider.flipPosition({ position: position! })).toEqual(gone);
    expect(await provider.getPositions()).toEqual([]);
  });

  it('flips a position that is too small to be opened alone', async () => {
    const { provider, buy } = await createTrader();
    await buy({ size: '0.004' });
    await run('setPrice', { coin: 'ETH', price: 2400 });
    const [position] = await provider.getPositions();
    expect(await provider.flipPosition({ position: position! })).toMatchObject({ success: true, filledSize: '0.008' });
    expect(await provider.getPositions()).toMatchObject([{ size: '-0.004' }]);
  });

  it('places new exits before cancelling the old ones', async () => {
    const { provider, buy } = await createTrader();
    await buy({ takeProfitPrice: '2800', stopLossPrice: '2300' });
    expect(
      await provider.updatePositionTPSL({ symbol: 'ETH', takeProfitPrice: '2800', stopLossPrice: '2400' }),
    ).toMatchObject({ success: true });
    expect(await provider.getPositions()).toMatchObject([
      { takeProfitPrice: '2800.0', takeProfitCount: 1, stopLossPrice: '2400.0', stopLossCount: 1 },
    ]);
    await run('refuseElement', { index: 0, error: 'Invalid TP/SL price. asset=1' });
    expect(await provider.updatePositionTPSL({ symbol: 'ETH', stopLossPrice: '2450' })).toMatchObject({
      success: false,
    });
    expect(await provider.getPositions()).toMatchObject([{ takeProfitCount: 0, stopLossPrice: '2400.0' }]);
  });

  it('keeps the old exits when the new ones are refused, and reports one error', async () => {
    const { provider, buy } = await createTrader();
    await buy({ takeProfitPrice: '2800', stopLossPrice: '2300' });
    const { fetch } = globalThis;
    const line = vi.spyOn(globalThis, 'fetch').mockImplementation((...request) => {
      if (JSON.parse(String(request[1]?.body)).action?.type !== 'order') return fetch(...request);
      const data = { statuses: [{ error: 'Too many orders' }] };
      return Promise.resolve(Response.json({ status: 'ok', response: { type: 'order', data } }));
    });
    const exits = { symbol: 'ETH', takeProfitPrice: '2900', stopLossPrice: '2400' };
    const result = await provider.updatePositionTPSL(exits);
    line.mockRestore();
    expect(result).toEqual({ success: false, error: 'Too many orders' });
    expect(await provider.getPositions()).toMatchObject([{ takeProfitPrice: '2800.0', stopLossPrice: '2300.0' }]);
  });

  it('has its own result when several are cancelled', async () => {
    const { provider, buy } = await createTrader();
    const placed = [
      await buy({ orderType: 'limit', price: '2000' }),
      await buy({ orderType: 'limit', price: '2001' }),
    ].map(({ orderId = '' }) => ({ orderId, symbol: 'ETH' }));
    await run('refuseElement', { index: 0, error: 'Not now' });
    const strangers = [
      { orderId: 'scale-1', symbol: 'ETH', orderType: 'scale' as const },
      { orderId: '7', symbol: 'NONE' },
    ];
    expect(await provider.cancelOrders([...placed, ...strangers])).toMatchObject({
      success: true,
      successCount: 1,
      failureCount: 3,
      results: [{ success: false, error: 'Not now' }, { success: true }, { success: false }, { success: false }],
    });
    expect(await provider.cancelOrders([])).toEqual({ success: false, successCount: 0, failureCount: 0, results: [] });
  });
});

describe('signing', () => {
  it('uses only the account that was selected when the operation began', async () => {
    const { provider, state, other, buy, signers } = await createTrader();
    await run('credit', { wallet: other, dollars: '1000' });
    await buy({ size: '0.1' });
    state.onSign = () => {
      state.selected = other;
    };
    expect(await buy()).toEqual({ success: false, error: 'ACCOUNT_CHANGED' });
    state.onSign = () => undefined;
    expect(await provider.getPositions()).toEqual([]);
    signers.length = 0;
    expect(await buy()).toMatchObject({ success: true });
    expect(new Set(signers)).toEqual(new Set([other.toLowerCase()]));
    expect(await provider.getPositions()).toMatchObject([{ size: '0.4' }]);
  });

  it('uses that account also for a change that waits for another one', async () => {
    const { provider, user, state, other, buy } = await createTrader();
    await run('credit', { wallet: other, dollars: '1000' });
    const readMargin = async () => Number((await provider.getPositions())[0]?.leverage.rawUsd);
    const margins = new Map<string, number>();
    for (const selected of [other, user]) {
      state.selected = selected;
      await buy({ size: '0.1', leverage: 5 });
      margins.set(selected, await readMargin());
    }
    const addMargin = () => provider.updateMargin({ symbol: 'ETH', amount: '10' });
    const changes = [addMargin(), addMargin()];
    await changes[0];
    state.selected = other;
    expect(await changes[1]).toEqual({ success: false, error: 'ACCOUNT_CHANGED' });
    expect(await readMargin()).toBeCloseTo(margins.get(other)!);
    state.selected = user;
    expect(await readMargin()).toBeCloseTo(margins.get(user)! + 10);
  });

  it("stops after a network switch, and then uses the new network's markets", async () => {
    const { provider, user, state, buy } = await createTrader();
    await run('credit', { wallet: user, dollars: '1000', network: 'testnet' });
    await buy({ size: '0.1' });
    let toggled: Promise<unknown> | undefined;
    state.onSign = () => {
      toggled ??= provider.toggleTestnet();
      return toggled;
    };
    expect(await buy()).toEqual({ success: false, error: 'ACCOUNT_CHANGED' });
    expect(await buy()).toMatchObject({ success: true });
    expect(await provider.getPositions()).toMatchObject([{ symbol: 'ETH', size: '0.4' }]);
    await provider.toggleTestnet();
    expect(await provider.getPositions()).toMatchObject([{ symbol: 'ETH', size: '0.1' }]);
  });

  it('stops after the provider is disconnected', async () => {
    const { provider, state, buy, signers, user } = await createTrader();
    await buy({ size: '0.1' });
    state.onSign = () => provider.disconnect();
    const reads = [provider.getAccountState(), provider.getOrders(), provider.getMarketDataWithPrices()];
    expect(await buy()).toEqual({ success: false, error: 'CLIENT_NOT_INITIALIZED' });
    const asked = signers.length;
    expect(await buy()).toEqual({ success: false, error: 'CLIENT_NOT_INITIALIZED' });
    expect(signers).toHaveLength(asked);
    await Promise.allSettled(reads);
    expect(provider.getWebSocketConnectionState()).toBe('disconnected');
    const params = { standalone: true, userAddress: user };
    expect(await provider.getPositions(params)).toMatchObject([{ size: '0.1' }]);
  });

  it('fails while the wallet is locked, and works again after it is unlocked', async () => {
    const { state, buy, signers } = await createTrader();
    state.isUnlocked = false;
    expect(await buy()).toEqual({ success: false, error: 'KEYRING_LOCKED' });
    expect(signers).toEqual([]);
    state.isUnlocked = true;
    expect(await buy()).toMatchObject({ success: true });
  });

  it('fails for an account that the exchange does not know', async () => {
    const { buy, logger } = await createTrader({}, '');
    expect(await buy()).toEqual({ success: false, error: 'EXCHANGE_ACCOUNT_NOT_FOUND' });
    expect(logger.error).not.toHaveBeenCalled();
  });
});

describe('collateral', () => {
  /** A hardware wallet is not asked to change the account's mode, so each DEX keeps a separate balance. */
  const createSeparate = async () => {
    const trader = await createTrader();
    trader.state.isHardware = true;
    const balances = async () => {
      const { subAccountBreakdown = {} } = await trader.provider.getAccountState();
      return { main: subAccountBreakdown.main?.totalBalance, xyz: subAccountBreakdown.xyz?.totalBalance };
    };
    const gold = { symbol: 'xyz:GOLD', size: '0.1', leverage: 10 };
    return { ...trader, balances, gold };
  };

  it("moves to the order's DEX, and back when the position is closed", async () => {
    const { provider, buy, balances, gold } = await createSeparate();
    expect(await buy(gold)).toMatchObject({ success: true, filledSize: '0.1' });
    const [position] = await provider.getPositions();
    expect(position).toMatchObject({ symbol: 'xyz:GOLD' });
    await vi.waitFor(async () => expect(Number((await balances()).xyz)).toBeCloseTo(Number(position?.marginUsed), 6));
    expect(await provider.closePosition({ symbol: 'xyz:GOLD' })).toMatchObject({ success: true });
    await vi.waitFor(async () => expect(Number((await balances()).xyz)).toBe(0));
  });

  it('is enough for a short position, and for a flip that needs most of the balance', async () => {
    const { provider, buy, gold } = await createSeparate();
    expect(await buy({ ...gold, isBuy: false })).toMatchObject({ success: true });
    expect(await provider.closePosition({ symbol: gold.symbol })).toMatchObject({ success: true });
    await buy({ ...gold, size: '0.8', leverage: 5 });
    const [position] = await provider.getPositions();
    expect(await provider.flipPosition({ position: position! })).toMatchObject({ success: true });
    expect(await provider.getPositions()).toMatchObject([{ size: '-0.8' }]);
  });

  it('is not moved from a DEX without USDC when a position of another app is closed there', async () => {
    const { provider, user, signers } = await createSeparate();
    await run('credit', { wallet: user, dollars: '500', dex: 'alt' });
    await run('openCross', { wallet: user, coin: 'alt:BTC', size: '0.02' });
    expect(await provider.closePosition({ symbol: 'alt:BTC', size: '0.01' })).toMatchObject({ filledSize: '0.01' });
    expect(await provider.closePosition({ symbol: 'alt:BTC' })).toMatchObject({ filledSize: '0.01' });
    expect(await provider.getPositions()).toEqual([]);
    // The provider would move the collateral in the background after a close.
    await new Promise((resolve) => setTimeout(resolve, 300));
    expect(signers).toHaveLength(2);
  });

  it('moves to the DEX of a position that gets more margin', async () => {
    const { provider, buy, balances, gold } = await createSeparate();
    await buy(gold);
    const [{ marginUsed = '' } = {}] = await provider.getPositions();
    const before = Number(marginUsed);
    await vi.waitFor(async () => expect(Number((await balances()).xyz)).toBeCloseTo(before, 6));
    expect(await provider.updateMargin({ symbol: 'xyz:GOLD', amount: '20' })).toEqual({ success: true });
    expect(Number((await balances()).xyz)).toBeCloseTo(before + 20, 6);
  });

  it('allows flipping or enlarging a position that uses most of it', async () => {
    const { provider, buy, gold } = await createSeparate();
    expect(await buy({ ...gold, size: '0.3', leverage: 1 })).toMatchObject({ filledSize: '0.3' });
    expect(await buy({ ...gold, size: '0.02', leverage: undefined })).toMatchObject({ filledSize: '0.02' });
    const [position] = await provider.getPositions();
    expect(await provider.flipPosition({ position: position! })).toMatchObject({ filledSize: '0.64' });
    expect(await provider.getPositions()).toMatchObject([{ size: '-0.32' }]);
  });

  it('moves only as much as an order adds to a position', async () => {
    const { buy, balances, gold } = await createSeparate();
    await buy({ ...gold, size: '0.3', leverage: 1 });
    const before = Number((await balances()).main);
    const order = { ...gold, size: '0.02', leverage: undefined, orderType: 'limit', price: '2600' } as const;
    expect(await buy(order)).toMatchObject({ success: true });
    expect(Number((await balances()).main)).toBeGreaterThan(before - 60);
  });

  it('allows an order that needs nearly the whole balance', async () => {
    const { buy, gold } = await createSeparate();
    // The margin is 985 of 1000 dollars, but would be 1025 at the highest price that the order accepts.
    expect(await buy({ ...gold, size: '3.72' })).toMatchObject({ success: true, filledSize: '3.72' });
  });

  it('moves to the main DEX from another one when needed', async () => {
    const { provider, buy, balances } = await createSeparate();
    await provider.transferBetweenDexs({ sourceDex: '', destinationDex: 'xyz', amount: '950' });
    expect(await buy({ leverage: 10 })).toMatchObject({ success: true, filledSize: '0.4' });
    expect(await provider.updateMargin({ symbol: 'ETH', amount: '300' })).toEqual({ success: true });
    expect(Number((await balances()).main)).toBeGreaterThan(390);
  });

  it('moves back after a refused order, even when answers are lost', async () => {
    const { buy, balances, gold, state } = await createSeparate();
    await run('refuseElement', { index: 0, error: 'Not now' });
    expect(await buy(gold)).toEqual({ success: false, error: 'Not now' });
    expect(await balances()).toEqual({ main: '1000', xyz: '0' });
    await run('refuseElement', { index: 0, error: 'Not now' });
    await getControl().setScenario('hyperliquid', 'answer-lost', { only: '/exchange' });
    let signed = 0;
    state.onSign = () => {
      // After the transfer, the leverage and the order, answers arrive again.
      if (++signed === 4) return getControl().setScenario('hyperliquid', 'normal');
    };
    expect((await buy({ ...gold, leverage: 5 })).success).toBe(false);
    expect(await balances()).toEqual({ main: '1000', xyz: '0' });
  });

  it('moves back to its account even when another one is selected meanwhile', async () => {
    const { buy, balances, gold, state, user, other } = await createSeparate();
    let signed = 0;
    state.onSign = () => {
      // The first signatures are for the transfer and the leverage, the third is for the order.
      if (++signed === 3) state.selected = other;
    };
    expect(await buy(gold)).toEqual({ success: false, error: 'ACCOUNT_CHANGED' });
    state.selected = user;
    expect(await balances()).toEqual({ main: '1000', xyz: '0' });
  });

  it('is not moved in a unified account, and a DEX without USDC refuses the order', async () => {
    const { provider, buy, signers } = await createTrader();
    expect(await buy({ symbol: 'xyz:GOLD', size: '0.1', leverage: 10 })).toMatchObject({ success: true });
    const signed = signers.length;
    expect(await buy({ symbol: 'alt:BTC', size: '0.01', leverage: 10 })).toEqual({
      success: false,
      error: 'UNSUPPORTED_COLLATERAL',
    });
    expect(signers).toHaveLength(signed);
    expect(Number((await provider.getAccountState()).totalBalance)).toBeGreaterThan(990);
  });

  it('is counted once in a unified account while a position holds it', async () => {
    const { provider, buy } = await createTrader();
    expect(await buy({ leverage: 2 })).toMatchObject({ success: true });
    const { subAccountBreakdown, ...account } = await provider.getAccountState();
    const { totalBalance, spendableBalance, marginUsed } = account;
    expect(account).toMatchObject(subAccountBreakdown!.main!);
    expect(Number(marginUsed)).toBeGreaterThan(400);
    // Only the fee and the spread are gone.
    expect(Number(totalBalance)).toBeLessThanOrEqual(1000);
    expect(Number(totalBalance)).toBeGreaterThan(995);
    expect(Number(spendableBalance)).toBeCloseTo(Number(totalBalance) - Number(marginUsed), 5);
  });
});

describe('a withdrawal', () => {
  it('is sent once when its answer is lost', async () => {
    const { provider } = await createTrader();
    await provider.getMarkets();
    await getControl().setScenario('hyperliquid', 'answer-lost', { only: '/exchange' });
    const result = await provider.withdraw({ assetId: USDC, amount: '20.5' });
    expect(result).toMatchObject({ success: true, withdrawalId: expect.any(String) });
    const history = await provider.getUserHistory();
    expect(history.filter(({ type }) => type === 'withdrawal')).toMatchObject([
      { withdrawalId: result.withdrawalId, amount: '19.5' },
    ]);
    expect((await provider.getAccountState()).totalBalance).toBe('979.5');
  });

  it('is made once when its request is sent twice', async () => {
    const { provider } = await createTrader();
    sendTwice('withdraw3');
    const { success, withdrawalId } = await provider.withdraw({ assetId: USDC, amount: '20' });
    expect(success).toBe(true);
    expect(await provider.getUserHistory()).toMatchObject([{ type: 'deposit' }, { withdrawalId }]);
    expect((await provider.getAccountState()).totalBalance).toBe('980');
  });

  it('returns its id in the history when its outcome is unknown', async () => {
    const { provider, state } = await createTrader();
    state.onSign = () => getControl().setScenario('hyperliquid', 'down');
    const result = await provider.withdraw({ assetId: USDC, amount: '20' });
    expect(result).toEqual({
      success: false,
      error: 'WITHDRAW_OUTCOME_UNKNOWN',
      withdrawalId: expect.stringMatching(/^\d{13}$/),
    });
  });

  it('uses the balances of all DEXs when the account is not unified', async () => {
    const { provider, state } = await createTrader();
    state.isHardware = true;
    await getControl().setScenario('hyperliquid', 'answer-lost', { only: '/exchange' });
    const transfer = { sourceDex: '', destinationDex: 'xyz', amount: '100' };
    expect(await provider.transferBetweenDexs(transfer)).toEqual({ success: true });
    expect(await provider.withdraw({ assetId: USDC, amount: '950' })).toMatchObject({ success: true });
    expect((await provider.getAccountState()).subAccountBreakdown?.xyz?.totalBalance).toBe('50');
  });

  it.each([
    { amount: '1,5', error: 'WITHDRAW_AMOUNT_POSITIVE' },
    { amount: '1', error: 'WITHDRAW_AMOUNT_POSITIVE' },
    { amount: '1000.01', error: 'WITHDRAW_INSUFFICIENT_BALANCE' },
  ])('is refused for an amount of $amount', async ({ amount, error }) => {
    const { provider, signers } = await createTrader();
    expect(await provider.withdraw({ assetId: USDC, amount })).toEqual({ success: false, error });
    expect(signers).toEqual([]);
  });
});

it('knows fees, leverage limits, liquidation prices, and the limits of deposits and withdrawals', async () => {
  const { provider } = await createTrader();
  const costs = { ETH: 0.45, 'xyz:GOLD': 0.9, 'xyz:AAPL': 0.09 };
  for (const [symbol, cost] of Object.entries(costs)) {
    const { feeAmount } = await provider.calculateFees({ orderType: 'market', amount: '1000', symbol });
    expect(feeAmount).toBeCloseTo(cost, 9);
  }
  expect(await provider.getMaxLeverage('xyz:EUR')).toBe(50);
  const position = { entryPrice: 100, leverage: 10, asset: 'xyz:EUR' };
  expect(Number(await provider.calculateLiquidationPrice({ ...position, direction: 'long' }))).toBeCloseTo(90.909, 3);
  expect(Number(await provider.calculateLiquidationPrice({ ...position, direction: 'short' }))).toBeCloseTo(108.911, 3);
  const tooMuch = provider.calculateLiquidationPrice({ ...position, leverage: 120, direction: 'long' });
  await expect(tooMuch).rejects.toThrow('Invalid leverage: 120x exceeds maximum allowed leverage of 100x');
  expect(provider.getDepositRoutes()).toMatchObject([{ assetId: USDC, constraints: { minAmount: '5' } }]);
  expect(provider.getWithdrawalRoutes()).toMatchObject([{ constraints: { minAmount: '1.01', fees: { fixed: 1 } } }]);
});

it('charges only the builder fee that the user has approved, less the discount', async () => {
  const { provider, user, signers, buy } = await createTrader({
    builders: { mainnet: { address: localBuilder, referralCode: 'local' } },
  });
  provider.setUserFeeDiscount(8_000);
  expect(await provider.calculateFees({ orderType: 'market', amount: '1000', symbol: 'ETH' })).toMatchObject({
    protocolFeeAmount: 0.45,
    nembraFeeAmount: 0.2,
  });
  const { filledSize, averagePrice } = await buy();
  const value = Number(filledSize) * Number(averagePrice);
  const [fill] = await provider.getOrderFills();
  expect(Number(fill?.fee)).toBeCloseTo(value * (0.00045 + 0.0002), 5);
  const ask = (type: string) =>
    fetch(`${getApiUrls().mainnet}/info`, { method: 'POST', body: JSON.stringify({ type, user }) }).then((answer) =>
      answer.json(),
    );
  expect(await ask('referral')).toMatchObject({ referredBy: { code: 'LOCAL' } });
  const asked = signers.length;
  await buy();
  expect(signers).toHaveLength(asked + 1);

  const plain = await createTrader({ builders: { mainnet: { address: localBuilder } } });
  plain.state.isHardware = true;
  expect(await plain.buy()).toMatchObject({ success: true });
  expect(plain.signers).toHaveLength(1);
  // Setting the leverage needs its own signature, but only when it changes.
  for (const signatures of [3, 4]) {
    expect(await plain.buy({ symbol: 'SOL', size: '1', leverage: 5 })).toMatchObject({ success: true });
    expect(plain.signers).toHaveLength(signatures);
  }
});

it('reads all funding payments, however many there are', async () => {
  const moveClock = (seconds: number) => getControl().run('world', 'moveClock', { seconds });
  // Funding is paid at every full hour, and none may begin during this test.
  await moveClock((5_400 - (Math.floor(Date.now() / 1_000) % 3_600)) % 3_600);
  const { provider, buy } = await createTrader();
  await buy({ size: '0.01' });
  await buy({ symbol: 'SOL', size: '0.2' });
  await moveClock(15 * 86_400);
  const endTime = Date.now() + 16 * 86_400_000;
  const all = await provider.getFunding({ endTime });
  expect(all).toHaveLength(2 * 15 * 24);
  expect(await provider.getFunding({ endTime, offset: 5, limit: 600 })).toEqual(all.slice(5, 605));
  expect(await provider.getHistoricalPortfolio()).toMatchObject({
    accountValue1dAgo: expect.stringMatching(/^99/),
    accountValue: expect.stringMatching(/^99/),
  });
});

it('asks for a single month of funding payments, as the exchange limits how much is read in a minute', async () => {
  const { provider } = await createTrader();
  const line = vi.spyOn(globalThis, 'fetch');
  onTestFinished(() => line.mockRestore());
  await provider.getFunding();
  const asked = line.mock.calls.map(([, options]) => JSON.parse(String(options?.body)));
  expect(asked.filter(({ type }) => type === 'userFunding')).toHaveLength(1);
});
