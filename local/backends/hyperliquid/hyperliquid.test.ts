import { type ApiRequestError, ExchangeClient, HttpTransport, InfoClient } from '@nktkas/hyperliquid';
import { generatePrivateKey, type PrivateKeyAccount, privateKeyToAccount } from 'viem/accounts';
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { controlWorld, type LocalWorld, startLocalWorld } from '../..';
import { localBuilder } from './info';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let me: Trader;
beforeAll(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
});
afterAll(() => world.stop());
beforeEach(async () => {
  me = await createTrader('1000');
  await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: 2500 });
});

type Trader = Awaited<ReturnType<typeof createTrader>>;
const ETH = 1;

function connect(wallet: PrivateKeyAccount, isTestnet = false) {
  const apiUrl = `${world.url}/hyperliquid/${isTestnet ? 'testnet' : 'mainnet'}`;
  const transport = new HttpTransport({ apiUrl, isTestnet });
  return { exchange: new ExchangeClient({ transport, wallet }), info: new InfoClient({ transport }), transport };
}

async function createTrader(dollars?: string) {
  const wallet = privateKeyToAccount(generatePrivateKey());
  const user = wallet.address;
  if (dollars) await control.run('hyperliquid', 'credit', { wallet: user, dollars });
  const { exchange, info, transport } = connect(wallet);
  const state = () => info.clearinghouseState({ user });
  return {
    wallet,
    user,
    exchange,
    info,
    transport,
    state,
    position: async () => (await state()).assetPositions[0]?.position,
    open: () => info.frontendOpenOrders({ user }),
    market: (b: boolean, s: string, more: object = {}) =>
      exchange.order({ orders: [{ ...order(b, s, b ? '2700' : '2300', 'FrontendMarket'), ...more }], grouping: 'na' }),
  };
}

const order = (b: boolean, s: string, p: string, tif: 'Gtc' | 'Ioc' | 'Alo' | 'FrontendMarket' = 'Gtc') => ({
  a: ETH,
  b,
  p,
  s,
  r: false,
  t: { limit: { tif } },
});
const exit = (tpsl: 'tp' | 'sl', triggerPx: string, s = '1', isMarket = true) => ({
  ...order(false, s, tpsl === 'sl' ? '2000' : triggerPx),
  r: true,
  t: { trigger: { isMarket, triggerPx, tpsl } },
});
const dollars = (text: string) => Math.round(Number(text) * 1e6);
/** The error of each refused element. */
const readStatuses = (action: Promise<unknown>) =>
  action.then(
    () => [],
    (error: ApiRequestError) =>
      (error.response as { response: { data: { statuses: unknown[] } } }).response.data.statuses,
  );

describe('the signer', () => {
  it('is recovered from the signature, so that a changed byte, a replay and another network are refused', async () => {
    const stranger = await createTrader();
    await expect(stranger.market(true, '1')).rejects.toThrow(
      `User or API Wallet ${stranger.user.toLowerCase()} does not exist.`,
    );

    const sent: unknown[] = [];
    const transport = {
      isTestnet: false,
      request: async <Answer>(endpoint: 'info' | 'exchange' | 'explorer', payload: unknown) => {
        sent.push(payload);
        return me.transport.request<Answer>(endpoint, payload);
      },
    };
    await new ExchangeClient({ transport, wallet: me.wallet }).updateLeverage({
      asset: ETH,
      isCross: false,
      leverage: 5,
    });
    const [signed] = sent as { action: object; nonce: number }[];
    const post = (payload: unknown, network = 'mainnet') =>
      fetch(`${world.url}/hyperliquid/${network}/exchange`, {
        method: 'POST',
        body: JSON.stringify(payload),
      }).then((response) => response.json());
    expect(await post(signed)).toMatchObject({ status: 'err', response: expect.stringContaining('Invalid nonce') });
    await control.run('hyperliquid', 'credit', { wallet: me.user, dollars: '10', network: 'testnet' });
    for (const answer of [
      await post({ ...signed, action: { ...signed?.action, leverage: 6 } }),
      await post(signed, 'testnet'),
    ]) {
      expect(answer).toMatchObject({ status: 'err', response: expect.stringContaining('does not exist') });
    }
  });

  it('can act only on the network that the signature names', async () => {
    const abroad = connect(me.wallet, true);
    await control.run('hyperliquid', 'credit', { wallet: me.user, dollars: '10', network: 'testnet' });
    await expect(
      abroad.exchange.approveBuilderFee({ builder: localBuilder, maxFeeRate: '0.1%' }),
    ).resolves.toBeDefined();
    expect(await abroad.info.maxBuilderFee({ user: me.user, builder: localBuilder })).toBe(100);
    expect(await me.info.maxBuilderFee({ user: me.user, builder: localBuilder })).toBe(0);
    const [here, there] = await Promise.all([me.info.meta(), abroad.info.meta()]);
    expect(here.universe[ETH]?.name).toBe('ETH');
    expect(there.universe[ETH]?.name).not.toBe('ETH');
  });
});

describe('an order', () => {
  it('trades at the best prices, and everything is accounted for to the last unit', async () => {
    await me.exchange.updateLeverage({ asset: ETH, isCross: false, leverage: 10 });
    const { response } = await me.market(true, '2');
    expect(response.data.statuses).toEqual([{ filled: { totalSz: '2.0', avgPx: '2500.2', oid: expect.any(Number) } }]);
    expect(await me.position()).toMatchObject({
      coin: 'ETH',
      szi: '2.0',
      entryPx: '2500.2',
      leverage: { type: 'isolated' },
    });

    await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: 2600 });
    await me.exchange.order({ orders: [{ ...order(false, '2', '2500', 'Ioc'), r: true }], grouping: 'na' });
    const fills = await me.info.userFills({ user: me.user });
    expect(fills.map(({ dir, startPosition }) => `${dir} ${startPosition}`)).toEqual([
      'Close Long 2.0',
      'Open Long 0.0',
    ]);
    const result = fills.reduce((sum, { closedPnl, fee }) => sum + dollars(closedPnl) - dollars(fee), 0);
    const { marginSummary, withdrawable, assetPositions } = await me.state();
    expect(assetPositions).toEqual([]);
    expect(dollars(marginSummary.accountValue)).toBe(1e9 + result);
    expect(withdrawable).toBe(marginSummary.accountValue);
    expect(fills[1]).toMatchObject({ px: '2500.2', fee: '2.25018', closedPnl: '0.0' });
  });

  it.each([
    { name: 'a bad tick', wish: order(true, '1', '2400.123'), error: 'Price must be divisible by tick size' },
    { name: 'too fine a size', wish: order(true, '0.00001', '2400'), error: 'Order has invalid size' },
    { name: 'a small value', wish: order(true, '0.004', '2400'), error: 'minimum value of $10' },
    { name: 'too little margin', wish: order(true, '50', '2400'), error: 'Insufficient margin' },
    { name: 'nothing to reduce', wish: { ...order(true, '1', '2400'), r: true }, error: 'Reduce only order' },
    { name: 'a post that would trade', wish: order(true, '1', '2600', 'Alo'), error: 'immediately matched, bbo was' },
    { name: 'nobody at that price', wish: order(true, '1', '2400', 'Ioc'), error: 'could not immediately match' },
    { name: 'a stop above the price', wish: exit('sl', '2600'), error: 'Invalid TP/SL price' },
    { name: 'a delisted market', wish: { ...order(true, '100', '0.4'), a: 21 }, error: 'Trading is halted' },
  ])('with $name is refused, the others of the action are not', async ({ wish, error }) => {
    const good = order(true, '0.1', '2300');
    const statuses = await readStatuses(me.exchange.order({ orders: [good, wish], grouping: 'na' }));
    expect(statuses).toEqual([{ resting: { oid: expect.any(Number) } }, { error: expect.stringContaining(error) }]);
    expect(await me.open()).toHaveLength(1);
  });

  it('rests in the book, and is filled in parts by later orders', async () => {
    await control.run('hyperliquid', 'thinBook', { coin: 'ETH', size: '0' });
    const other = await createTrader('1000');
    const cloid = `0x${'7'.repeat(32)}` as const;
    await me.exchange.order({ orders: [{ ...order(true, '1', '2450'), c: cloid }], grouping: 'na' });
    await other.exchange.order({ orders: [order(true, '1', '2450')], grouping: 'na' });
    const seller = await createTrader('5000');
    await seller.exchange.order({ orders: [order(false, '1.5', '2440', 'Ioc')], grouping: 'na' });
    expect((await me.position())?.szi).toBe('1.0');
    expect((await other.position())?.szi).toBe('0.5');
    expect(await other.open()).toMatchObject([{ sz: '0.5', origSz: '1.0', side: 'B' }]);
    expect(await me.info.orderStatus({ user: me.user, oid: cloid })).toMatchObject({ order: { status: 'filled' } });
    expect((await me.info.userFills({ user: me.user }))[0]).toMatchObject({
      crossed: false,
      px: '2450.0',
      fee: '0.3675',
    });
    await control.run('hyperliquid', 'thinBook', { coin: 'ETH' });
  });

  it('is changed and cancelled, with a result for each element', async () => {
    const { response } = await me.exchange.order({ orders: [order(true, '1', '2300')], grouping: 'na' });
    const { resting } = response.data.statuses[0] as { resting: { oid: number } };
    await me.exchange.modify({ oid: resting.oid, order: order(true, '2', '2310') });
    const [changed] = await me.open();
    expect(changed).toMatchObject({ limitPx: '2310.0', sz: '2.0' });
    const cancels = [changed!.oid, resting.oid].map((o) => ({ a: ETH, o }));
    expect(await readStatuses(me.exchange.cancel({ cancels }))).toEqual([
      'success',
      { error: expect.stringContaining('already canceled, or filled') },
    ]);
    const history = await me.info.historicalOrders({ user: me.user });
    expect(history.map(({ status }) => status)).toEqual(['canceled', 'canceled']);
  });

  it('activates its take profit and stop loss when it is filled; one cancels the other', async () => {
    const orders = [order(true, '1', '2700', 'FrontendMarket'), exit('tp', '2600', '1', false), exit('sl', '2400')];
    const { response } = await me.exchange.order({ orders, grouping: 'normalTpsl' });
    expect(response.data.statuses.slice(1)).toEqual(['waitingForTrigger', 'waitingForTrigger']);
    expect((await me.open()).map(({ orderType }) => orderType)).toEqual(['Stop Market', 'Take Profit Limit']);
    await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: 2390 });
    expect(await me.position()).toBeUndefined();
    expect(await me.open()).toEqual([]);
    const history = await me.info.historicalOrders({ user: me.user });
    expect(history.map(({ status }) => status)).toEqual(['filled', 'siblingFilledCanceled', 'filled']);
  });

  it('keeps its take profit and stop loss inactive while it rests, and cancels them with itself', async () => {
    const orders = [order(true, '1', '2300'), exit('sl', '2200')];
    const { response } = await me.exchange.order({ orders, grouping: 'normalTpsl' });
    expect(response.data.statuses[1]).toBe('waitingForFill');
    const [parent, ...others] = await me.open();
    expect(others).toEqual([]);
    expect(parent?.children).toMatchObject([{ orderType: 'Stop Market', reduceOnly: true }]);
    await me.exchange.cancel({ cancels: [{ a: ETH, o: parent!.oid }] });
    expect(await me.open()).toEqual([]);
  });

  it('is placed although its stop loss is refused', async () => {
    await control.run('hyperliquid', 'refuseElement', { index: 1, error: 'Too many stops' });
    const orders = [order(true, '1', '2700', 'FrontendMarket'), exit('sl', '2400')];
    const statuses = await readStatuses(me.exchange.order({ orders, grouping: 'normalTpsl' }));
    expect(statuses).toEqual([{ filled: expect.anything() }, { error: 'Too many stops' }]);
    expect((await me.position())?.szi).toBe('1.0');
  });

  it('closes the whole position, whatever its size by then, and is cancelled with it', async () => {
    const exits = { orders: [exit('tp', '2600'), exit('sl', '2400')], grouping: 'positionTpsl' as const };
    expect(await readStatuses(me.exchange.order(exits))).toMatchObject([
      { error: expect.stringContaining('increase position') },
      {},
    ]);
    await me.market(true, '1');
    await me.exchange.order(exits);
    await me.market(true, '1');
    expect(await me.open()).toMatchObject([{ isPositionTpsl: true, sz: '0.0' }, { isPositionTpsl: true }]);
    await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: 2610 });
    expect(await me.position()).toBeUndefined();
    expect((await me.info.userFills({ user: me.user }))[0]).toMatchObject({ sz: '2.0', dir: 'Close Long' });
    expect(await me.open()).toEqual([]);
  });

  it('can reverse a position, but not add to a market at its open interest cap', async () => {
    await me.market(true, '1');
    await me.market(false, '3');
    expect((await me.position())?.szi).toBe('-2.0');
    expect((await me.info.userFills({ user: me.user }))[0]?.dir).toBe('Long > Short');
    await control.run('hyperliquid', 'capOpenInterest', { coin: 'ETH', isCapped: true });
    expect(await me.info.perpsAtOpenInterestCap()).toEqual(['ETH']);
    await expect(me.market(false, '1')).rejects.toThrow('open interest is capped');
    await me.market(true, '2', { r: true });
    await control.run('hyperliquid', 'capOpenInterest', { coin: 'ETH', isCapped: false });
  });

  it('is carried out although its answer is lost', async () => {
    const cloid = `0x${'9'.repeat(32)}` as const;
    await control.setScenario('hyperliquid', 'answer-lost', { only: '/exchange' });
    await expect(me.market(true, '1', { c: cloid })).rejects.toThrow();
    await control.setScenario('hyperliquid', 'normal');
    expect(await me.info.orderStatus({ user: me.user, oid: cloid })).toMatchObject({ order: { status: 'filled' } });
  });

  it('pays a builder at most the approved fee', async () => {
    const paid = (f: number) =>
      me.exchange.order({
        orders: [order(true, '1', '2700', 'FrontendMarket')],
        grouping: 'na',
        builder: { b: localBuilder, f },
      });
    await expect(paid(50)).rejects.toThrow('Builder fee has not been approved');
    await me.exchange.approveBuilderFee({ builder: localBuilder, maxFeeRate: '0.05%' });
    await expect(paid(51)).rejects.toThrow('Builder fee has not been approved');
    await paid(50);
    expect((await me.info.userFills({ user: me.user }))[0]).toMatchObject({ builderFee: '1.2501', fee: '2.37519' });
  });
});

it('accepts one referral code for an account', async () => {
  const { info, exchange, user } = me;
  const { referrerState } = await info.referral({ user: localBuilder });
  const { code } = (referrerState as { data: { code: string } }).data;
  await expect(exchange.setReferrer({ code: 'OTHER' })).rejects.toThrow('does not exist');
  await exchange.setReferrer({ code });
  await expect(exchange.setReferrer({ code })).rejects.toThrow('already set');
  expect((await info.referral({ user })).referredBy).toMatchObject({ code });
  await exchange.agentSetAbstraction({ abstraction: 'u' });
  expect(await info.userAbstraction({ user })).toBe('unifiedAccount');
});

describe('a position', () => {
  it('is liquidated at the announced price, and loses at most its margin', async () => {
    await me.exchange.updateLeverage({ asset: ETH, isCross: false, leverage: 20 });
    await me.market(true, '4');
    const { entryPx, liquidationPx } = (await me.position())!;
    const [entry, half] = [Number(entryPx), 1 / (2 * 25)];
    expect(Number(liquidationPx)).toBeCloseTo(entry - ((1 / 20 - half) * entry) / (1 - half), 2);
    await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: Math.ceil(Number(liquidationPx)) });
    expect(await me.position()).toBeDefined();
    await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: Math.floor(Number(liquidationPx)) });
    expect(await me.position()).toBeUndefined();
    const [fill] = await me.info.userFills({ user: me.user });
    expect(fill).toMatchObject({ dir: 'Liquidated Long', liquidation: { method: 'market' } });
    expect(Number((await me.state()).withdrawable)).toBeGreaterThan(1000 - (4 * entry) / 20 - 10);
  });

  it('on cross margin shares the whole balance', async () => {
    await control.run('hyperliquid', 'openCross', { wallet: me.user, coin: 'ETH', size: '-2' });
    const { position } = (await me.state()).assetPositions[0]!;
    expect(position).toMatchObject({ szi: '-2.0', leverage: { type: 'cross', value: 25 } });
    // 1000 dollars cover a rise of 500 for each of the two coins, minus the maintenance margin.
    expect(Number(position.liquidationPx)).toBeCloseTo((1000 + 2 * 2499.8) / (2 * 1.02), -1);
    await expect(me.exchange.updateLeverage({ asset: ETH, isCross: false, leverage: 5 })).rejects.toThrow(
      'Cannot switch',
    );
  });

  it('accepts more margin, and releases what it does not need', async () => {
    await me.exchange.updateLeverage({ asset: ETH, isCross: false, leverage: 10 });
    await me.market(true, '1');
    const before = Number((await me.position())?.marginUsed);
    const change = (ntli: number) => me.exchange.updateIsolatedMargin({ asset: ETH, isBuy: true, ntli });
    await change(100e6);
    expect(Number((await me.position())?.marginUsed)).toBeCloseTo(before + 100, 5);
    await expect(change(-200e6)).rejects.toThrow('Insufficient margin');
    await change(-99e6);
    await expect(change(900e6)).rejects.toThrow('Insufficient margin');
  });

  it('keeps a tenth of its value as margin, whatever its leverage, and all of it in markets with strict margin', async () => {
    const take = (asset: number, ntli: number) => me.exchange.updateIsolatedMargin({ asset, isBuy: true, ntli });
    await me.exchange.updateLeverage({ asset: ETH, isCross: false, leverage: 25 });
    await me.market(true, '1');
    await take(ETH, 200e6);
    await expect(take(ETH, -60e6)).rejects.toThrow('Insufficient margin');
    await take(ETH, -45e6);
    const nova = (await me.info.meta()).universe.findIndex(({ name }) => name === 'NOVA');
    const order = { a: nova, b: true, p: '2.3', s: '100', r: false, t: { limit: { tif: 'Ioc' } } } as const;
    await me.exchange.order({ orders: [order], grouping: 'na' });
    await take(nova, 100e6);
    await expect(take(nova, -1e6)).rejects.toThrow('Insufficient margin');
  });

  it('pays funding every hour, while a TWAP order trades its slices', async () => {
    await me.market(true, '1');
    const twap = { a: ETH, b: true, s: '1', r: false, m: 30, t: false };
    const { response } = await me.exchange.twapOrder({ twap });
    expect(response.data.status).toEqual({ running: { twapId: expect.any(Number) } });
    await control.run('world', 'moveClock', { seconds: 3 * 3600 });
    const position = await me.position();
    expect(position?.szi).toBe('2.0');
    const fundings = await me.info.userFunding({ user: me.user, startTime: 0 });
    expect(fundings).toHaveLength(3);
    const paid = fundings.reduce((sum, { delta }) => sum - dollars(delta.usdc), 0);
    expect(dollars(position!.cumFunding.allTime)).toBe(paid);
    expect(paid).toBeGreaterThan(0);
    expect((await me.info.userFills({ user: me.user })).filter(({ twapId }) => twapId !== null)).toHaveLength(60);
  });

  it('needs its money on its own DEX, unless the account is unified', async () => {
    const { info, exchange, user } = me;
    const market = { a: 110_003, b: true, p: '2700', s: '0.1', r: false, t: { limit: { tif: 'Ioc' as const } } };
    const trade = () => exchange.order({ orders: [market], grouping: 'na' });
    await expect(trade()).rejects.toThrow('Insufficient margin');
    const usdc = (await info.spotMeta()).tokens[0]!;
    const transfer = { destination: user, token: `${usdc.name}:${usdc.tokenId}`, amount: '50' } as const;
    await exchange.sendAsset({ ...transfer, sourceDex: '', destinationDex: 'xyz' });
    await trade();
    expect((await info.clearinghouseState({ user, dex: 'xyz' })).assetPositions[0]?.position.coin).toBe('xyz:GOLD');
    expect(Number((await me.state()).withdrawable)).toBe(950);

    await exchange.userSetAbstraction({ user, abstraction: 'unifiedAccount' });
    await trade();
    await expect(exchange.sendAsset({ ...transfer, sourceDex: '', destinationDex: 'xyz' })).rejects.toThrow(
      'Cannot transfer with DEX abstraction enabled',
    );
    const [dollars] = (await info.spotClearinghouseState({ user })).balances;
    const fills = await info.userFills({ user });
    const fees = fills.reduce((sum, { fee }) => sum + Number(fee), 0);
    const loss = 2 * 0.1 * (Number(fills[0]!.px) - 2648.5);
    expect(Number(dollars!.total)).toBeCloseTo(1000 - fees - loss, 5);
  });
});

it('has markets of every kind, with a price history since their listing', async () => {
  const { info } = me;
  const [meta, contexts] = await info.metaAndAssetCtxs();
  const [stocks] = await info.metaAndAssetCtxs({ dex: 'xyz' });
  expect(meta.universe.length + stocks.universe.length).toBeGreaterThan(30);
  expect((await info.perpDexs()).map((dex) => dex?.name)).toEqual([undefined, 'xyz', 'alt']);
  expect((await info.meta({ dex: 'alt' })).collateralToken).not.toBe(0);
  const contextOf = (coin: string) => contexts[meta.universe.findIndex(({ name }) => name === coin)];
  expect(contextOf('NOVA')?.prevDayPx).toBe('0.0');
  expect(contextOf('OLDC')?.midPx).toBeNull();

  const endTime = Date.now();
  const candles = (coin: string, interval: '1h' | '1d', days: number) =>
    info.candleSnapshot({ coin, interval, startTime: endTime - days * 86_400_000, endTime });
  const hours = await candles('kPEPE', '1h', 30);
  expect(hours).toHaveLength(30 * 24 + 1);
  for (const [index, { o, h, l, c }] of hours.entries()) {
    expect(Number(h)).toBeGreaterThanOrEqual(Math.max(Number(o), Number(c)));
    expect(Number(l)).toBeLessThanOrEqual(Math.min(Number(o), Number(c)));
    if (index > 0 && index < hours.length - 1) expect(o).toBe(hours[index - 1]?.c);
  }
  expect((await candles('NOVA', '1h', 30)).length).toBeLessThan(24);
  const book = await info.l2Book({ coin: 'BTC', nSigFigs: 3 });
  expect(book?.levels[0][0]?.px).toMatch(/^\d{3}00\.0$/);
});

it('fails one DEX while the others answer', async () => {
  await control.run('hyperliquid', 'failDex', { dex: 'xyz', isFailing: true });
  await expect(me.info.clearinghouseState({ user: me.user, dex: 'xyz' })).rejects.toThrow('500');
  await expect(me.state()).resolves.toBeDefined();
  await control.run('hyperliquid', 'failDex', { dex: 'xyz', isFailing: false });
});
