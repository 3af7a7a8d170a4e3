import { wait } from '@nembra/controller-host';
import type { PerpsOrderParams } from '@nembra/perps-controller';
import type { Hex } from '@nembra/primitives';
import { type connectToChain, type controlWorld, type LocalWorld, stablecoins, testWallets } from 'local-world';
import { erc20Abi, parseEther, parseUnits } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const usdc = stablecoins.arbitrumUsdc.address;
const assetId = `eip155:42161/erc20:${usdc}` as const;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let arbitrum: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;

beforeAll(async () => {
  ({
    world,
    control,
    chains: [arbitrum],
  } = await startAppWorld(42161));
  await open();
  await arbitrum.setBalance({ address: from, value: parseEther('1') });
  await arbitrum.mint({ token: usdc, to: from, amount: parseUnits('1000', 6) });
}, 180_000);
beforeEach(() => run('setPrice', { coin: 'ETH', price: 2500 }));
afterEach(() => control.setScenario('hyperliquid', 'normal'));
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

/**
 * How long arrivals may take to be noticed: an unreachable node is not asked for a while, and its last block stays
 * cached for some seconds.
 */
const ARRIVAL_MS = 80_000;

const perps = () => wallet.Engine.context.PerpsController;
const run = (command: string, input: object) => control.run('hyperliquid', command as never, input as never);
const readDollars = () =>
  arbitrum.readContract({ address: usdc, abi: erc20Abi, functionName: 'balanceOf', args: [from] });
const readBalance = async () => Number((await perps().getAccountState()).totalBalance);
const order: PerpsOrderParams = { symbol: 'ETH', isBuy: true, size: '0.1', orderType: 'market', currentPrice: 2500 };

async function open({ isNew = true } = {}): Promise<void> {
  wallet = await startEngine({ isNew });
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
  await perps().init();
}

async function restart(): Promise<void> {
  await wallet.Engine.destroyEngine();
  await open({ isNew: false });
}

const withdrawalsInLedger = async () => {
  const history = (await perps().getActiveProvider().getUserHistory()).filter(({ type }) => type === 'withdrawal');
  return history.length;
};

it('deposits, trades and withdraws, and all balances match', async () => {
  const start = { dollars: await readDollars(), balance: await readBalance() };
  const { transactionId } = await perps().depositWithConfirmation({ amount: '100.5' });
  expect(perps().state).toMatchObject({ depositInProgress: true, depositRequests: [{ status: 'pending' }] });
  await wallet.approve(transactionId);
  await vi.waitFor(() => expect(perps().state.depositInProgress).toBe(false), 30_000);
  expect(perps().state.lastDepositResult).toMatchObject({ success: true, amount: '100.5' });
  expect(start.dollars - (await readDollars())).toBe(parseUnits('100.5', 6));

  expect(
    await perps().placeOrder({ ...order, leverage: 10, takeProfitPrice: '2800', stopLossPrice: '2300' }),
  ).toMatchObject({ success: true, filledSize: '0.1' });
  expect(perps().getTradeConfiguration('ETH')).toEqual({ leverage: 10 });
  const report = { action: 'open', symbol: 'ETH', slPrice: 2300, tpPrice: 2800, isTestnet: false };
  await vi.waitFor(async () => expect(await control.run('perps-data-lake', 'readReports', {})).toMatchObject([report]));
  expect(await perps().updateMargin({ symbol: 'ETH', amount: '10' })).toEqual({ success: true });
  expect(await perps().closePosition({ symbol: 'ETH', size: '0.05' })).toMatchObject({ filledSize: '0.05' });
  const [position] = await perps().getPositions();
  expect(await perps().flipPosition({ position: position! })).toMatchObject({ success: true });
  await run('setPrice', { coin: 'ETH', price: 2400 });
  expect(await perps().closePosition({ symbol: 'ETH', size: '' })).toMatchObject({ filledSize: '0.05' });
  expect(await perps().getPositions()).toEqual([]);

  const fills = await perps().getOrderFills(undefined, { forceRefresh: true });
  const earned = fills.reduce((sum, { pnl, fee }) => sum + Number(pnl) - Number(fee), 0);
  const { totalBalance } = await perps().getAccountState();
  expect(Number(totalBalance)).toBeCloseTo(start.balance + 100.5 + earned, 6);

  const before = await readDollars();
  const results = await Promise.all([1, 2].map(() => perps().withdraw({ assetId, amount: '50.25' })));
  expect(results).toMatchObject([{ success: true }, { success: true }]);
  await vi.waitFor(() => expect(perps().state.withdrawInProgress).toBe(false), ARRIVAL_MS);
  expect(perps().state).toMatchObject({ withdrawalRequests: [], lastWithdrawResult: { success: true } });
  await vi.waitFor(async () => expect((await readDollars()) - before).toBe(parseUnits('98.5', 6)), 30_000);
  expect(await readBalance()).toBeCloseTo(Number(totalBalance) - 100.5, 6);
});

it('lists the dollars that come back, also if the user lists tokens by hand', async () => {
  const { AssetsController, PreferencesController } = wallet.Engine.context;
  PreferencesController.setUseTokenDetection(false);
  onTestFinished(() => PreferencesController.setUseTokenDetection(true));
  AssetsController.resetState();
  expect(await perps().withdraw({ assetId, amount: '11' })).toMatchObject({ success: true });
  const listAdded = () => Object.values(AssetsController.state.customAssets).flat();
  await vi.waitFor(() => expect(listAdded()).toContain(assetId.toLowerCase()));
  await vi.waitFor(() => expect(perps().state.withdrawInProgress).toBe(false), ARRIVAL_MS);
});

describe('an app closed', () => {
  it('before a deposit is approved sends nothing', async () => {
    const dollars = await readDollars();
    await perps().depositWithConfirmation({ amount: '20' });
    await restart();
    expect(perps().state).toMatchObject({ depositInProgress: false, lastDepositResult: { success: false } });
    expect(await readDollars()).toBe(dollars);
  });

  it('during a deposit credits it once after the restart, and drops its order', async () => {
    const balance = await readBalance();
    await control.setScenario('hyperliquid', 'held');
    const { transactionId } = await perps().depositWithOrder({ amount: '20', order });
    await wallet.approve(transactionId);
    await vi.waitFor(() => expect(perps().state.depositRequests.at(-1)?.status).toBe('bridging'), 30_000);
    await restart();
    expect(perps().state.depositInProgress).toBe(true);
    await control.setScenario('hyperliquid', 'normal');
    await vi.waitFor(() => expect(perps().state.depositInProgress).toBe(false), 30_000);
    expect(perps().state.lastDepositResult).toMatchObject({ success: true, amount: '20', order: 'dropped' });
    expect(perps().state.depositRequests.filter(({ amount }) => amount === '20')).toHaveLength(1);
    expect(await readBalance()).toBeCloseTo(balance + 20, 6);
    expect(await perps().getPositions()).toEqual([]);
  });

  it("before a withdrawal's answer finds it in the history and does not repeat it", async () => {
    const [balance, sent] = [await readBalance(), await withdrawalsInLedger()];
    await control.setScenario('hyperliquid', 'answer-lost', { only: '/exchange' });
    void perps().withdraw({ assetId, amount: '30' });
    await vi.waitFor(async () => expect(await withdrawalsInLedger()).toBe(sent + 1), { timeout: 10_000, interval: 20 });
    const ended = restart();
    await control.setScenario('hyperliquid', 'normal');
    await ended;
    await vi.waitFor(() => expect(perps().state.withdrawInProgress).toBe(false), ARRIVAL_MS);
    expect(perps().state.lastCompletedWithdrawalTxHashes).toHaveLength(sent + 1);
    expect(await withdrawalsInLedger()).toBe(sent + 1);
    expect(await readBalance()).toBeCloseTo(balance - 30, 6);
  });
});

describe('a slow deposit', () => {
  const dollars = '21';
  const readRequest = () => perps().state.depositRequests.findLast(({ amount }) => amount === dollars);
  const transactions = () => wallet.Engine.context.TransactionController;
  afterEach(() => control.setBlocks({ chainId: 42161, blocks: 'instant' }));

  it.each([
    { change: 'speedUpTransaction', isRestarted: false },
    { change: 'speedUpTransaction', isRestarted: true },
    { change: 'stopTransaction', isRestarted: false },
    { change: 'stopTransaction', isRestarted: true },
  ] as const)('is followed after $change, restarted: $isRestarted', async ({ change, isRestarted }) => {
    const before = await readDollars();
    await control.setBlocks({ chainId: 42161, blocks: 'manual' });
    const { transactionId } = await perps().depositWithOrder({ amount: dollars, order });
    await wallet.approve(transactionId);
    await vi.waitFor(() => expect(readRequest()?.status).toBe('bridging'), 30_000);
    await transactions()[change](transactionId);
    if (isRestarted) await restart();
    // A transfer of the same amount from another account.
    await run('credit', { wallet: from, dollars });
    await new Promise((resolve) => setTimeout(resolve, 4_000));
    expect(readRequest()?.status).toBe('bridging');
    expect(await perps().getPositions()).toEqual([]);

    await control.setBlocks({ chainId: 42161, blocks: 'instant' });
    await vi.waitFor(() => expect(perps().state.depositInProgress).toBe(false), 30_000);
    const isPaid = change === 'speedUpTransaction';
    const isPlaced = isPaid && !isRestarted;
    await vi.waitFor(() =>
      expect(perps().state.lastDepositResult).toMatchObject({
        success: isPaid,
        order: isPlaced ? 'placed' : 'dropped',
      }),
    );
    expect(before - (await readDollars())).toBe(isPaid ? parseUnits(dollars, 6) : 0n);
    expect(await perps().getPositions()).toHaveLength(isPlaced ? 1 : 0);
    if (isPlaced) await perps().closePosition({ symbol: 'ETH' });
  });
});

it('registers orders for notifications only after the user has enabled them', async () => {
  const { NotificationServicesController } = wallet.Engine.context;
  const readOrders = () => control.run('notifications', 'readOrders', {}) as Promise<{ orderId: string }[]>;
  const limit: PerpsOrderParams = { symbol: 'ETH', isBuy: true, size: '0.1', orderType: 'limit', price: '2000' };
  const unasked = await perps().placeOrder(limit);
  await NotificationServicesController.enableNembraNotifications();
  const { orderId } = await perps().placeOrder(limit);
  const { price: _, ...told } = limit;
  await vi.waitFor(async () => {
    expect(await readOrders()).toEqual([{ ...told, address: expect.any(String), orderId, isTestnet: false }]);
  }, 30_000);
  await perps().cancelOrders({ orderIds: [unasked.orderId!, orderId!] });
  await NotificationServicesController.disableNotificationServices();
});

it('does not repeat a withdrawal while its outcome is unknown', async () => {
  const sent = await withdrawalsInLedger();
  const balance = await readBalance();
  const send = globalThis.fetch;
  onTestFinished(() => {
    globalThis.fetch = send;
  });
  let isOffline = false;
  globalThis.fetch = async (url, init) => {
    // Only requests to the exchange fail: the local exchange itself runs in this process and must reach the chain.
    if (!String(url).includes('/hyperliquid')) return send(url, init);
    const answer = isOffline ? undefined : await send(url, init);
    if (String(url).endsWith('/exchange')) isOffline = true;
    if (!answer || isOffline) throw new TypeError('Network request failed');
    return answer;
  };
  const unknown = { success: false, error: 'WITHDRAW_OUTCOME_UNKNOWN' };
  expect(await perps().withdraw({ assetId, amount: '31' })).toMatchObject(unknown);
  globalThis.fetch = send;
  expect(await perps().withdraw({ assetId, amount: '31.0' })).toEqual(unknown);
  await vi.waitFor(() => expect(perps().state.withdrawInProgress).toBe(false), ARRIVAL_MS);
  expect(await withdrawalsInLedger()).toBe(sent + 1);
  expect(await readBalance()).toBeCloseTo(balance - 31, 6);
});

describe('an order that waits for its deposit', () => {
  it('is placed once, within the allowed slippage from the price that the user saw', async () => {
    // A take profit may be nearer than the worst allowed price.
    const withExit = { ...order, takeProfitPrice: '2520' };
    const { transactionId } = await perps().depositWithOrder({ amount: '12', order: withExit });
    await wallet.approve(transactionId);
    await vi.waitFor(() => expect(perps().state.lastDepositResult?.order).toBe('placed'), 30_000);
    expect(await perps().getPositions()).toMatchObject([{ symbol: 'ETH', size: '0.1' }]);
    await perps().closePosition({ symbol: 'ETH' });

    const late = await perps().depositWithOrder({ amount: '13', order });
    await run('setPrice', { coin: 'ETH', price: 2700 });
    await wallet.approve(late.transactionId);
    await vi.waitFor(() => expect(perps().state.lastDepositResult?.order).toBe('dropped'), 30_000);
    expect(await perps().getPositions()).toEqual([]);
  });

  it('reports a warning when its stop loss was refused', async () => {
    const { transactionId } = await perps().depositWithOrder({
      amount: '17',
      order: { ...order, stopLossPrice: '2300' },
    });
    await run('refuseElement', { index: 1, error: 'Invalid TP/SL price. asset=1' });
    await wallet.approve(transactionId);
    await vi.waitFor(
      () => expect(perps().state.lastDepositResult).toMatchObject({ order: 'placed', amount: '17' }),
      30_000,
    );
    expect(perps().state.lastDepositResult?.warning).toBe('Invalid TP/SL price. asset=1');
    await perps().closePosition({ symbol: 'ETH' });
  });

  it('survives an initialization that ends while its transaction is being created', async () => {
    await perps().disconnect();
    const send = globalThis.fetch;
    onTestFinished(() => {
      globalThis.fetch = send;
    });
    let answer = () => {};
    const held = new Promise<void>((resolve) => (answer = resolve));
    globalThis.fetch = async (url, init) => {
      await held;
      return send(url, init);
    };
    const deposit = perps().depositWithOrder({ amount: '16', order });
    await vi.waitFor(() => expect(perps().state.depositInProgress).toBe(true));
    await perps().init();
    answer();
    await wallet.approve((await deposit).transactionId);
    await vi.waitFor(() => expect(perps().state.lastDepositResult?.amount).toBe('16'), 30_000);
    await vi.waitFor(() => expect(perps().state.lastDepositResult?.order).toBe('placed'), 30_000);
    await perps().closePosition({ symbol: 'ETH' });
  });

  it('is placed after the next unlock when its deposit arrives while the wallet is locked', async () => {
    const { Authentication } = await import('~/core/Authentication');
    await control.setScenario('hyperliquid', 'held');
    const { transactionId } = await perps().depositWithOrder({ amount: '14', order });
    await wallet.approve(transactionId);
    const balance = await readBalance();
    await Authentication.lockApp();
    expect(await perps().placeOrder(order)).toEqual({ success: false, error: 'KEYRING_LOCKED' });
    expect(await perps().withdraw({ assetId, amount: '10' })).toEqual({ success: false, error: 'KEYRING_LOCKED' });
    expect(perps().state.withdrawalRequests).toEqual([]);
    await control.setScenario('hyperliquid', 'normal');
    await vi.waitFor(async () => expect(await readBalance()).toBeCloseTo(balance + 14, 6), 30_000);
    // The ledger is read several times meanwhile.
    await wait(5_000);
    await Authentication.unlockWallet({ password: testWallets.funded.password });
    await vi.waitFor(() => expect(perps().state.lastDepositResult?.amount).toBe('14'), 30_000);
    await vi.waitFor(() => expect(perps().state.lastDepositResult?.order).toBe('placed'), 30_000);
    expect(await perps().getPositions()).toMatchObject([{ symbol: 'ETH', size: '0.1' }]);
    await perps().closePosition({ symbol: 'ETH' });
  });

  it.each([
    { amount: '4.99', error: 'DEPOSIT_AMOUNT_MIN' },
    { amount: '1e2', error: 'DEPOSIT_AMOUNT_INVALID' },
    { amount: '10.0000001', error: 'DEPOSIT_AMOUNT_INVALID' },
  ])('is not accepted with a deposit of $amount dollars', async ({ amount, error }) => {
    const known = wallet.Engine.context.TransactionController.state.transactions.length;
    await expect(perps().depositWithConfirmation({ amount })).rejects.toThrow(error);
    expect(wallet.Engine.context.TransactionController.state.transactions).toHaveLength(known);
  });
});

describe('a switch during an operation', () => {
  it('of the account signs nothing with it and shows no data of the old one', async () => {
    const { AccountTreeController, MultichainAccountService } = wallet.Engine.context;
    const own = AccountTreeController.state.selectedAccountGroup || expect.fail();
    await MultichainAccountService.init();
    const entropySource = wallet.Engine.context.KeyringController.state.keyrings[0]!.metadata.id;
    await MultichainAccountService.createNextMultichainAccountGroup({ entropySource });
    const { wallets } = AccountTreeController.state.accountTree;
    const other = Object.values(wallets)
      .flatMap(({ groups }) => Object.values(groups))
      .at(-1)!.id;
    await perps().getAccountState();
    // The fee discount is still being requested when the account is switched.
    let answer = (_: undefined) => {};
    const resolveFee = () => new Promise<undefined>((resolve) => (answer = resolve));
    perps().setControllerDependencies({ rewardsIntegrationService: { resolveFee } });
    const placed = perps().placeOrder(order);
    await vi.waitFor(() => expect(answer.length).toBe(1));
    AccountTreeController.setSelectedAccountGroup(other);
    expect(perps().state.accountState).toBeNull();
    answer(undefined);
    expect(await placed).toEqual({ success: false, error: 'ACCOUNT_CHANGED' });
    AccountTreeController.setSelectedAccountGroup(own);
    perps().setControllerDependencies({ rewardsIntegrationService: { resolveFee: async () => undefined } });
    expect(await perps().getPositions()).toEqual([]);
  });

  it('of the network closes the old connection before opening the new one', async () => {
    await control.setScenario('hyperliquid', 'held');
    const { transactionId } = await perps().depositWithConfirmation({ amount: '15' });
    await wallet.approve(transactionId);
    await vi.waitFor(() => expect(perps().state.depositRequests.at(-1)?.status).toBe('bridging'), 30_000);

    const toggled = perps().toggleTestnet();
    const started = perps().init();
    expect(perps().getActiveProviderOrNull()).toBeNull();
    await expect(perps().placeOrder(order)).rejects.toThrow('CLIENT_REINITIALIZING');
    expect(await perps().toggleTestnet()).toMatchObject({ success: false, error: 'CLIENT_REINITIALIZING' });
    expect(await toggled).toEqual({ success: true, isTestnet: true });
    await started;
    expect(await perps().placeOrder(order)).toMatchObject({ success: true });
    expect(await perps().toggleTestnet()).toEqual({ success: true, isTestnet: false });
    expect(await perps().getPositions()).toEqual([]);

    await control.setScenario('hyperliquid', 'normal');
    await vi.waitFor(() => expect(perps().state.depositInProgress).toBe(false), 30_000);
    expect(perps().state.lastDepositResult).toMatchObject({ success: true, amount: '15' });
  });
});

it('reads any account without a connection, and its own only when connected', async () => {
  await perps().disconnect();
  await expect(perps().getPositions()).rejects.toThrow('CLIENT_NOT_INITIALIZED');
  const { lastUpdateTimestamp } = perps().state;
  const params = { standalone: true, userAddress: from };
  expect(Number((await perps().getAccountState(params)).totalBalance)).toBeGreaterThan(900);
  expect((await perps().getMarkets({ standalone: true })).map(({ name }) => name)).not.toContain('xyz:SP500');
  expect(perps().state.lastUpdateTimestamp).toBe(lastUpdateTimestamp);
  await perps().init();
  expect(await perps().getPositions()).toEqual([]);
});

it('reads positions anew after each trade', async () => {
  const readSizes = async () => (await perps().getUserDataSnapshot())?.positions.map(({ size }) => size);
  expect(await readSizes()).toEqual([]);
  expect(await perps().placeOrder(order)).toMatchObject({ success: true });
  expect(await readSizes()).toEqual(['0.1']);
  expect(await perps().closePositions({ closeAll: true })).toMatchObject({ successCount: 1 });
  expect(await readSizes()).toEqual([]);
});

it('trades through the aggregated provider, and refuses a provider that is not installed', async () => {
  expect(await perps().switchProvider('aggregated')).toEqual({ success: true, providerId: 'aggregated' });
  expect(await perps().placeOrder(order)).toMatchObject({ success: true });
  expect(await perps().getPositions()).toMatchObject([{ symbol: 'ETH', providerId: 'hyperliquid' }]);
  expect(await perps().closePositions({ closeAll: true })).toMatchObject({ successCount: 1, failureCount: 0 });
  expect(await perps().switchProvider('myx')).toMatchObject({ success: false, providerId: 'hyperliquid' });
  expect(await perps().getPositions()).toEqual([]);
});

it('allows trading by region, and shows cached data after a restart', async () => {
  await vi.waitFor(() => expect(perps().state.isEligible).toBe(true));
  await vi.waitFor(() => expect(perps().getCachedUserDataForActiveProvider()).not.toBeNull(), 30_000);
  const markets = perps().getCachedMarketDataForActiveProvider() ?? [];
  expect(markets.map(({ symbol }) => symbol)).toEqual(expect.arrayContaining(['BTC', 'xyz:GOLD']));
  expect(markets.map(({ symbol }) => symbol)).not.toContain('xyz:SP500');

  await wallet.Engine.destroyEngine();
  await control.setScenario('hyperliquid', 'down');
  await control.setScenario('geolocation', 'japan');
  await open({ isNew: false });
  expect(perps().getCachedUserDataForActiveProvider({ skipTTL: true })).toMatchObject({ positions: [] });
  await expect(perps().getAccountState()).rejects.toThrow();
  expect(perps().state.accountState).toBeNull();
  await vi.waitFor(() => expect(wallet.Engine.context.GeolocationController.state.location).toMatch('JP'));
  await vi.waitFor(() => expect(perps().state.isEligible).toBe(false));
  await perps().resetState();
  expect(perps().getCachedUserDataForActiveProvider({ skipTTL: true })).toBeNull();
  expect(perps().state).toMatchObject({
    depositRequests: [],
    withdrawalRequests: [],
    tradeConfigurations: { mainnet: {} },
  });
});
