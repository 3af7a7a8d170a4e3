import { controlWorld, startLocalWorld } from 'local-world';
import { describe, expect, it, vi } from 'vitest';
import { startExchange } from './testSetUp';

const { run, createTrader, getControl, getApiUrls } = startExchange({ startLocalWorld, controlWorld });

describe('a scale order', () => {
  const ladder = {
    orderType: 'scale',
    size: '0.05',
    scaleMinPrice: '2000',
    scaleMaxPrice: '2400',
    scaleNumOrders: 5,
  } as const;

  it('keeps the accepted part of its orders, and is cancelled as a whole', async () => {
    const { provider, buy } = await createTrader();
    await run('refuseElement', { index: 2, error: 'Not now' });
    await getControl().setScenario('hyperliquid', 'answer-lost', { only: '"Gtc"' });
    const placed = await buy(ladder);
    expect(placed).toMatchObject({ success: true, submittedSize: '0.04', warnings: [expect.any(String)] });
    await getControl().setScenario('hyperliquid', 'normal');
    const resting = (await provider.getOpenOrders()).map(({ orderId }) => orderId);
    expect(new Set(placed.childOrderIds)).toEqual(new Set(resting));

    const handle = { orderId: placed.orderId!, symbol: 'ETH', orderType: 'scale' as const };
    await run('refuseElement', { index: 1, error: 'Not now' });
    expect(await provider.cancelOrder(handle)).toMatchObject({
      success: false,
      error: 'ORDER_STRATEGY_CANCEL_INCOMPLETE',
    });
    expect(await provider.getOpenOrders()).toHaveLength(1);
    expect(await provider.cancelOrder(handle)).toMatchObject({ success: true });
    expect(await provider.getOpenOrders()).toEqual([]);
    expect(await provider.cancelOrder(handle)).toMatchObject({ error: 'ORDER_STRATEGY_HANDLE_UNKNOWN' });
  });

  it.each([
    { scaleMinPrice: '2400', scaleMaxPrice: '2400.01', error: 'ORDER_SCALE_RANGE_INVALID' },
    { size: '0.01', error: 'ORDER_SCALE_NOTIONAL_TOO_SMALL' },
  ])('is refused: $error', async ({ error, ...params }) => {
    const { buy } = await createTrader();
    expect(await buy({ ...ladder, ...params })).toEqual({ success: false, error });
  });
});

describe('a TWAP order', () => {
  it('is found when its answer is lost, and can be cancelled', async () => {
    const { provider, buy } = await createTrader();
    await buy({ size: '0.1' });
    await getControl().setScenario('hyperliquid', 'answer-lost', { only: '/exchange' });
    const placed = await buy({ orderType: 'twap', size: '0.2', twapDuration: 5 });
    expect(placed).toMatchObject({ success: true, orderId: expect.stringMatching(/^\d+$/) });
    await getControl().run('world', 'moveClock', { seconds: 60 });
    await vi.waitFor(async () => expect(await provider.getPositions()).toMatchObject([{ size: '0.14' }]));
    const handle = { orderId: placed.orderId!, symbol: 'ETH', orderType: 'twap' as const };
    expect(await provider.cancelOrder(handle)).toMatchObject({ success: true });
    await getControl().run('world', 'moveClock', { seconds: 300 });
    expect(await provider.getPositions()).toMatchObject([{ size: '0.14' }]);
  });
});

describe('a chase order', () => {
  const chase = { orderType: 'chase', size: '0.1', chaseIntervalMs: 1_000 } as const;
  const handleOf = ({ orderId = '' }) => ({ orderId, symbol: 'ETH', orderType: 'chase' as const });

  it('follows the best price until it is cancelled', async () => {
    const { provider, buy } = await createTrader();
    const placed = await buy(chase);
    expect(placed).toMatchObject({ success: true });
    expect(await provider.getOpenOrders()).toMatchObject([{ price: '2499.9', side: 'buy' }]);
    await run('setPrice', { coin: 'ETH', price: 2600 });
    await vi.waitFor(async () => expect(await provider.getOpenOrders()).toMatchObject([{ price: '2599.9' }]), 30_000);
    expect(await provider.cancelOrder(handleOf(placed))).toMatchObject({ success: true });
    expect(await provider.getOpenOrders()).toEqual([]);
  });

  it('is not placed again after it was cancelled elsewhere', async () => {
    const { provider, buy } = await createTrader();
    const placed = await buy(chase);
    const [{ orderId = '' } = {}] = await provider.getOpenOrders();
    await provider.cancelOrder({ orderId, symbol: 'ETH' });
    await vi.waitFor(
      async () =>
        expect(await provider.cancelOrder(handleOf(placed))).toMatchObject({ error: 'ORDER_STRATEGY_HANDLE_UNKNOWN' }),
      30_000,
    );
    expect(await provider.getOpenOrders()).toEqual([]);
  });

  it('ends with an account switch, a disconnect or its time limit, and cancels its order', async () => {
    const { provider, buy, state, user, other } = await createTrader();
    const openOrders = () => provider.getOpenOrders({ standalone: true, userAddress: user });
    await buy(chase);
    state.selected = other;
    await vi.waitFor(async () => expect(await openOrders()).toEqual([]), 30_000);
    state.selected = user;
    await buy({ ...chase, chaseMaxDurationMs: 3_000 });
    expect(await openOrders()).toHaveLength(1);
    await vi.waitFor(async () => expect(await openOrders()).toEqual([]), 30_000);
    await buy(chase);
    await provider.disconnect();
    expect(await openOrders()).toEqual([]);
  });

  it('is found again when the connection fails while its order is moved', async () => {
    const { provider, user, buy } = await createTrader();
    const openOrders = () => provider.getOpenOrders({ standalone: true, userAddress: user });
    const handle = handleOf(await buy(chase));
    const { fetch } = globalThis;
    let isCut = false;
    const line = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
      if (!String(request[0]).startsWith(getApiUrls().mainnet)) return fetch(...request);
      const answer = isCut ? undefined : await fetch(...request);
      isCut ||= JSON.parse(String(request[1]?.body)).action?.type === 'order';
      if (isCut || !answer) throw new TypeError('Network request failed');
      return answer;
    });
    await run('setPrice', { coin: 'ETH', price: 2600 });
    await vi.waitFor(() => expect(isCut).toBe(true), 30_000);
    // Wait until the retries have ended and the outcome is unknown.
    await new Promise((resolve) => setTimeout(resolve, 2_500));
    line.mockRestore();
    expect(await openOrders()).toMatchObject([{ price: '2599.9' }]);
    await run('setPrice', { coin: 'ETH', price: 2700 });
    await vi.waitFor(async () => expect(await openOrders()).toMatchObject([{ price: '2699.9' }]), 30_000);
    expect(await provider.cancelOrder(handle)).toMatchObject({ success: true });
    expect(await openOrders()).toEqual([]);
  });

  it('stops when the wallet is locked, and its order can be cancelled after the unlock', async () => {
    const { provider, buy, state, signers } = await createTrader();
    const handle = handleOf(await buy(chase));
    state.isUnlocked = false;
    const signed = signers.length;
    await run('setPrice', { coin: 'ETH', price: 2600 });
    await new Promise((resolve) => setTimeout(resolve, 2_500));
    expect(signers).toHaveLength(signed);
    expect(await provider.getOpenOrders()).toMatchObject([{ price: '2499.9' }]);
    state.isUnlocked = true;
    expect(await provider.cancelOrder(handle)).toMatchObject({ success: true });
    expect(await provider.getOpenOrders()).toEqual([]);
  });

  it('is limited to three at a time, also when they start together', async () => {
    const { provider, buy } = await createTrader();
    const results = await Promise.all([1, 2, 3, 4].map(() => buy({ ...chase, size: '0.01' })));
    expect(results.filter(({ success }) => success)).toHaveLength(3);
    expect(results.find(({ success }) => !success)?.error).toBe('ORDER_CHASE_LIMIT_REACHED');
    // The chase orders must not outbid each other.
    expect(new Set((await provider.getOpenOrders()).map(({ price }) => price))).toEqual(new Set(['2499.9']));
  });
});
