import { HyperLiquidProvider, type PerpsOrderParams, type PerpsPosition } from '@nembra/perps-controller';
import { controlWorld, startLocalWorld } from 'local-world';
import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { getSpareMargin } from '../position/getSpareMargin';
import type { PerpsOrderForm } from './orderForm';
import { type ReckonedOrder, reckonOrder, toOrderParams } from './reckonOrder';

const PRICE = 2500;
/** The price at which positions are opened. Until the order, longs lose 4 % of their value and shorts gain it. */
const FIRST_PRICE = 2600;
const BELOW = 2399;
const ABOVE = 2601;
const MARKET = { marketPrice: PRICE, bestBid: 2499.8, bestAsk: 2500.2, szDecimals: 4, maxLeverage: 25 };
const maxSlippageBps = 300;
/** With more accounts at once, requests would time out. */
const AT_ONCE = 6;

const EMPTY = { coins: '', limitPrice: '', triggerPrice: '', takeProfitPrice: '', stopLossPrice: '' };
const BASE = { ...EMPTY, asset: 'ETH', amount: '500', leverage: 3, reduceOnly: false };
const LONG = { ...BASE, direction: 'long' } as const;
const SHORT = { ...BASE, direction: 'short' } as const;
const LONG_EXITS = { takeProfitPrice: '2900', stopLossPrice: '2100' };
const SHORT_EXITS = { takeProfitPrice: '2100', stopLossPrice: '2900' };

/** `filledAt` is the market price at which the order is filled. */
const ORDERS: { name: string; form: PerpsOrderForm; filledAt?: number }[] = [
  { name: 'a market long', form: { ...LONG, ...LONG_EXITS, type: 'market' } },
  { name: 'a market short', form: { ...SHORT, ...SHORT_EXITS, type: 'market' } },
  { name: 'a limit long', form: { ...LONG, ...LONG_EXITS, type: 'limit', limitPrice: '2400' }, filledAt: BELOW },
  { name: 'a limit short', form: { ...SHORT, ...SHORT_EXITS, type: 'limit', limitPrice: '2600' }, filledAt: ABOVE },
  { name: 'a passed limit long', form: { ...LONG, ...LONG_EXITS, type: 'limit', limitPrice: '2600' } },
  { name: 'a passed limit short', form: { ...SHORT, ...SHORT_EXITS, type: 'limit', limitPrice: '2400' } },
  { name: 'a stop long', form: { ...LONG, type: 'stop_market', triggerPrice: '2600' }, filledAt: ABOVE },
  { name: 'a stop short', form: { ...SHORT, type: 'stop_market', triggerPrice: '2400' }, filledAt: BELOW },
];
const POSITIONS = [
  { held: 0, on: 'no position' },
  { held: 1, on: 'a position of its side' },
  { held: -0.5, on: 'a smaller position of the other side' },
  { held: -1, on: 'an equal position of the other side' },
  { held: -1.5, on: 'a larger position of the other side' },
];
type Cell = (typeof ORDERS)[number] & (typeof POSITIONS)[number] & { heldLeverage?: number };
const CELLS: Cell[] = [
  ...ORDERS.flatMap((order) => POSITIONS.map((position) => ({ ...order, ...position }))),
  ...[
    { name: 'a market long with more leverage', form: { ...LONG, type: 'market', leverage: 10 } as const, held: 1 },
    {
      name: 'a market short with more leverage',
      form: { ...SHORT, type: 'market', leverage: 10 } as const,
      held: -0.5,
    },
  ].map((cell) => ({ ...cell, on: 'a long that has lost', heldLeverage: 9 })),
];
type Played = { told: ReckonedOrder; before?: PerpsPosition; after?: PerpsPosition; fee: number; toldFee: number };

let world: Awaited<ReturnType<typeof startLocalWorld>>;
const played = new Map<Cell, Played>();
const exchange = (command: string, input: object) =>
  controlWorld(world.url).run('hyperliquid', command as never, input as never);
const setPrice = (price: number) => exchange('setPrice', { coin: 'ETH', price });

async function openAccount(): Promise<HyperLiquidProvider> {
  const account = privateKeyToAccount(generatePrivateKey());
  await exchange('credit', { wallet: account.address, dollars: '1000' });
  const writers = { formatPerpsFiat: String, formatVolume: String, formatPercentage: String };
  return new HyperLiquidProvider({
    infrastructure: {
      logger: { error() {} },
      debugLogger: { log() {} },
      streamManager: { pauseChannel() {}, resumeChannel() {}, clearAllChannels() {} },
      marketDataFormatters: { ...writers, priceRangesUniversal: [] },
    },
    wallet: {
      getSelectedAccount: () => ({ address: account.address, isHardware: false }),
      isUnlocked: () => true,
      signTypedData: (_address, typedData) => account.signTypedData(typedData as never),
    },
    apiUrls: { mainnet: `${world.url}/hyperliquid/mainnet`, testnet: `${world.url}/hyperliquid/testnet` },
  });
}

async function trade(provider: HyperLiquidProvider, params: Partial<PerpsOrderParams>) {
  const order = { symbol: 'ETH', isBuy: true, size: '0', orderType: 'market', ...params } as const;
  const result = await provider.placeOrder(order);
  expect(result).toMatchObject({ success: true });
  expect(result.warnings).toBeUndefined();
}

const reckon = (form: PerpsOrderForm, availableBalance: number, position?: PerpsPosition) =>
  reckonOrder(form, { ...MARKET, position, availableBalance, slippageBps: maxSlippageBps });

/** Opens an account with a position that has its own stop loss and `held` times the order's size. */
async function hold({ form, held, heldLeverage: leverage = form.leverage }: Cell) {
  const provider = await openAccount();
  const size = (Number(reckon(form, 0).size) * Math.abs(held)).toFixed(MARKET.szDecimals);
  const isBuy = (form.direction === 'long') === held > 0;
  if (held) await trade(provider, { isBuy, size, leverage, stopLossPrice: isBuy ? '2000' : '3000' });
  return provider;
}

async function place(provider: HyperLiquidProvider, { form: given }: Cell, isMost = false) {
  const [before] = await provider.getPositions();
  const balance = Number((await provider.getAccountState()).spendableBalance);
  const form = isMost ? { ...given, amount: String(reckon(given, balance, before).maxAmount) } : given;
  const told = reckon(form, balance, before);
  await trade(provider, toOrderParams(form, { ...MARKET, ...told, maxSlippageBps }));
  return { provider, told, before };
}

/** Opens the positions, moves the price and places the orders. */
async function placeAll(cells: readonly Cell[], isMost = false) {
  await setPrice(FIRST_PRICE);
  const providers = await inTurns(cells, hold);
  await setPrice(PRICE);
  return inTurns(cells, async (cell, index) => ({ cell, order: await place(providers[index]!, cell, isMost) }));
}

async function inTurns<Result>(cells: readonly Cell[], run: (cell: Cell, index: number) => Promise<Result>) {
  const results: Result[] = [];
  for (let next = 0; next < cells.length; next += AT_ONCE) {
    const some = cells.slice(next, next + AT_ONCE);
    results.push(...(await Promise.all(some.map((cell, index) => run(cell, next + index)))));
  }
  return results;
}

async function readBooks({ form }: Cell, { provider, told, before }: Awaited<ReturnType<typeof place>>) {
  const { isMaker, worth } = told;
  const orderType = form.limitPrice ? 'limit' : 'market';
  const { feeRate = 0 } = await provider.calculateFees({ symbol: 'ETH', orderType, isMaker });
  const fills = await provider.getOrderFills();
  const [after] = await provider.getPositions();
  await provider.disconnect();
  const opened = fills.findLast(() => before !== undefined);
  const fee = fills.reduce((sum, fill) => sum + (fill.orderId === opened?.orderId ? 0 : Number(fill.fee)), 0);
  return { told, before, after, fee, toldFee: worth * feeRate };
}

beforeAll(async () => {
  world = await startLocalWorld();
  const placed = await placeAll(CELLS);
  for (const price of [PRICE, BELOW, ABOVE]) {
    await setPrice(price);
    for (const { cell, order } of placed) {
      if ((cell.filledAt ?? PRICE) === price) played.set(cell, await readBooks(cell, order));
    }
  }
});
afterAll(() => world.stop());

it.each(CELLS)("the exchange's books match the form for $name on $on", (cell) => {
  const { told, before, after, fee, toldFee } = played.get(cell)!;
  const { change, size, liquidationPrice = 0 } = told.outcome!;
  expect(fee).toBeCloseTo(toldFee, 2);
  expect(Number(after?.size ?? 0)).toBeCloseTo(size, 8);
  // The position's profit or loss until the order was filled is part of its margin.
  const gained = Number(before?.size ?? 0) * ((cell.filledAt ?? PRICE) - PRICE);
  const kept = change === 'grows' ? Number(before?.marginUsed) + gained : 0;
  expect(Math.abs(Number(after?.marginUsed ?? 0) - kept - told.margin)).toBeLessThan(1);
  expect(Math.abs(Number(after?.liquidationPrice ?? 0) - liquidationPrice)).toBeLessThan(PRICE / 1000);

  const stopsOf = (position?: PerpsPosition) =>
    position?.stopLossOrders?.map((stop) => Number(stop.triggerPrice)) ?? [];
  const { stopLossPrice } = cell.form;
  const stops = {
    opens: [],
    grows: stopsOf(before),
    shrinks: stopsOf(before),
    closes: [],
    turns: [],
  }[change];
  const isNewKept = stopLossPrice && change !== 'shrinks' && change !== 'closes';
  expect(stopsOf(after).sort()).toEqual([...stops, ...(isNewKept ? [Number(stopLossPrice)] : [])].sort());
});

it('the exchange accepts the largest amount that the form offers', async () => {
  // The exchange only checks trigger orders once they are triggered.
  const cells = CELLS.filter(
    ({ form, held, heldLeverage }) => !form.triggerPrice && (!held || held < -1 || heldLeverage),
  );
  for (const { cell, order } of await placeAll(cells, true)) {
    const { provider, told, before } = order;
    const [after] = await provider.getPositions();
    expect(Number(after?.size ?? 0)).toBeCloseTo(cell.filledAt ? Number(before?.size ?? 0) : told.outcome!.size, 8);
    await provider.disconnect();
  }
});

it.each([3, 25])('the exchange releases the margin that can be taken out of a position with %dx', async (leverage) => {
  await setPrice(PRICE);
  const provider = await openAccount();
  await trade(provider, { size: '0.4', leverage });
  const move = (dollars: number) => provider.updateMargin({ symbol: 'ETH', amount: dollars.toFixed(2) });
  expect(await move(200)).toEqual({ success: true });
  const [position] = await provider.getPositions();
  expect(await move(-getSpareMargin(position!))).toEqual({ success: true });
  expect(await move(-5)).toMatchObject({ success: false });
  await provider.disconnect();
});

it.each([
  { name: 'a market long', form: { ...LONG, type: 'market' } },
  { name: 'a passed limit long', form: { ...LONG, type: 'limit', limitPrice: '2600' } },
] as const)(
  'opens no position with $name that should close a short which no longer exists',
  async ({ form: given }) => {
    await setPrice(PRICE);
    const provider = await openAccount();
    const short = { symbol: 'ETH', isBuy: false, size: '0.2', orderType: 'market', leverage: 3 } as const;
    await provider.placeOrder({ ...short, stopLossPrice: '2600' });
    const [position] = await provider.getPositions();
    const form = { ...given, coins: '0.2' };
    const told = reckonOrder(form, { ...MARKET, position, availableBalance: 500, slippageBps: maxSlippageBps });
    expect(told.outcome?.change).toBe('closes');
    for (const price of [ABOVE, PRICE]) await setPrice(price);
    expect(await provider.placeOrder(toOrderParams(form, { ...MARKET, ...told, maxSlippageBps }))).toEqual({
      success: false,
      error: expect.stringContaining('Reduce only order would increase position'),
    });
    expect(await provider.getPositions()).toEqual([]);
    await provider.disconnect();
  },
);

it.each([
  { form: 'the simple form', hasReduceOnlySwitch: false, after: [] },
  { form: 'a form that offers "reduce only"', hasReduceOnlySwitch: true, after: [{ size: '0.2' }] },
])('after a short has ended, a waiting limit from $form leaves $after', async ({ hasReduceOnlySwitch, after }) => {
  await setPrice(PRICE);
  const provider = await openAccount();
  const short = { symbol: 'ETH', isBuy: false, size: '0.2', orderType: 'market', leverage: 3 } as const;
  await provider.placeOrder({ ...short, stopLossPrice: '2600' });
  const [position] = await provider.getPositions();
  const form = { ...LONG, type: 'limit', limitPrice: '2400', coins: '0.2' } as const;
  const told = reckonOrder(form, { ...MARKET, position, availableBalance: 500, slippageBps: maxSlippageBps });
  const order = toOrderParams(form, { ...MARKET, ...told, maxSlippageBps, hasReduceOnlySwitch });
  expect(await provider.placeOrder(order)).toMatchObject({ success: true });
  for (const price of [ABOVE, BELOW]) await setPrice(price);
  expect(await provider.getPositions()).toMatchObject(after);
  await provider.disconnect();
});
