import { request } from 'node:http';
import type { Hex } from '@nembra/primitives';
import {
  type OrderStatusChange,
  type RampsOrder,
  RampsOrderStatus,
  type TransakBuyQuote,
} from '@nembra/ramps-controller';
import { type connectToChain, type controlWorld, type LocalWorld, testWallets, tokens } from 'local-world';
import { erc20Abi, parseUnits } from 'viem';
import { afterAll, afterEach, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const wallet = testWallets.funded.addresses[0].toLowerCase() as Hex;
const { dollar } = tokens;
const LUSD = `eip155:1/erc20:${dollar.address}`;
const PAYLANE = '/providers/paylane';
const CARD = '/payments/debit-credit-card';
const BANK = '/payments/bank-transfer';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let running: RunningWallet;
let changes: OrderStatusChange[] = [];

const listen = () =>
  running.Engine.controllerMessenger.subscribe('RampsController:orderStatusChanged', (change) => {
    changes.push(change);
  });

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain],
  } = await startAppWorld(1));
  running = await startEngine();
  listen();
  await ramps().init();
});
afterEach(async () => {
  changes = [];
  await control.setScenario('on-ramp', 'normal');
  await control.setScenario('transak', 'normal');
});
afterAll(async () => {
  await running?.Engine.destroyEngine();
  await world.stop();
});

const ramps = () => running.Engine.context.RampsController;
const balance = () =>
  chain.readContract({ address: dollar.address, abi: erc20Abi, functionName: 'balanceOf', args: [wallet] });
const find = (code: string): RampsOrder | undefined =>
  ramps().state.orders.find(({ providerOrderId }) => providerOrderId === code);

/** Requests every unfinished order at once. */
function pollNow(): void {
  ramps().stopOrderPolling();
  ramps().startOrderPolling();
}

async function restart(): Promise<void> {
  await running.Engine.destroyEngine();
  running = await startEngine({ isNew: false });
  listen();
}

/** Repeats until the buyer has the coins, because a block may take a moment. */
const deliver = (code: string) =>
  vi.waitFor(async () => expect(await control.run('on-ramp', 'move', { code })).toMatchObject({ status: 'COMPLETED' }));

/** Opens a checkout up to the provider's page. */
async function openCheckout(): Promise<{ code: string; url: string }> {
  const { success } = await ramps().getQuotes({
    assetId: LUSD,
    amount: 100,
    walletAddress: wallet,
    providers: [PAYLANE],
    paymentMethods: [CARD],
  });
  const widget = await ramps().getBuyWidgetUrl(success[0]?.quote.buyURL ?? '');
  const code = widget.orderId ?? '';
  ramps().addPrecreatedOrder({ orderId: code, providerCode: PAYLANE, walletAddress: wallet, chainId: '1' });
  return { code, url: widget.url };
}

it('buys exactly what the order says for 100 dollars, and reports its end once', async () => {
  const before = await balance();
  const { code } = await openCheckout();
  await control.run('on-ramp', 'pay', { code });
  const callback = `https://content.example/regions/fake-callback?orderId=${code}`;
  ramps().addOrder(await ramps().getOrderFromCallback(PAYLANE, callback, wallet));
  expect(find(code)?.status).toBe(RampsOrderStatus.Pending);

  await deliver(code);
  pollNow();
  await vi.waitFor(() => expect(find(code)?.status).toBe(RampsOrderStatus.Completed));
  pollNow();
  const order = find(code)!;
  expect(await balance()).toBe(before + parseUnits(String(order.cryptoAmount), dollar.decimals));
  expect((await chain.getTransactionReceipt({ hash: order.txHash as Hex })).status).toBe('success');
  expect(ramps().state.orders).toHaveLength(1);
  expect(changes.map(({ previousStatus, order: { status } }) => [previousStatus, status])).toEqual([
    ['PENDING', 'COMPLETED'],
  ]);
});

it('finds an order that was paid when the app was killed, also when it starts without a network', async () => {
  const { code } = await openCheckout();
  const abandoned = await openCheckout();
  await control.run('on-ramp', 'pay', { code });
  const { flushPersistence } = await import('~/store/persistence');
  await flushPersistence('RampsController');
  await control.setScenario('on-ramp', 'down');
  await restart();
  expect(find(code)?.status).toBe(RampsOrderStatus.Precreated);
  await control.run('on-ramp', 'move', { code });
  await control.run('on-ramp', 'expire', { code: abandoned.code });
  await control.setScenario('on-ramp', 'normal');
  await ramps().init();
  ramps().startOrderPolling();
  await vi.waitFor(() => expect(find(code)?.status).toBe(RampsOrderStatus.Completed), 30_000);
  await vi.waitFor(() => expect(find(abandoned.code)?.status).toBe(RampsOrderStatus.IdExpired));
  await control.forgetRequests('on-ramp');
  pollNow();
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(await control.readRequests('on-ramp')).toEqual([]);
});

it('requests no order status while the wallet is locked, and does so at once when it unlocks', async () => {
  await openCheckout();
  const { KeyringController } = running.Engine.context;
  const countAsked = async () => (await control.readRequests('on-ramp')).length;
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  await KeyringController.setLocked();
  await control.forgetRequests('on-ramp');
  vi.advanceTimersByTime(60_000);
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(await countAsked()).toBe(0);
  await KeyringController.submitPassword(testWallets.funded.password);
  await vi.waitFor(async () => expect(await countAsked()).toBeGreaterThan(0));
});

it('ignores slow answers for a region that the user has left', async () => {
  await ramps().setUserRegion('us-ny', { forceRefresh: true });
  await ramps().getTokens();
  ramps().setSelectedToken(ramps().state.tokens.data?.allTokens[0]?.assetId);
  await control.setScenario('on-ramp', 'slow');
  const asked = [ramps().getTokens('us-ny'), ramps().getProviders('us-ny'), ramps().getPaymentMethods('us-ny')];
  await ramps().setUserRegion('de');
  await Promise.all(asked);
  const { tokens, providers, paymentMethods, userRegion } = ramps().state;
  expect(userRegion?.country.currency).toBe('eur');
  expect([tokens.data, providers.data, paymentMethods.data]).toEqual([null, [], []]);
  expect([tokens, providers, paymentMethods].some(({ isLoading }) => isLoading)).toBe(false);
  await ramps().setUserRegion('us-ny');
});

it('shows no quote in the currency of a region that the user has left', async () => {
  const { QueryObserver } = await import('@tanstack/react-query');
  const { reactQueryService } = await import('~/core/ReactQueryService');
  const { rampsQuotesOptions } = await import('~/components/UI/Ramp/queries/rampsQueries');
  const ask = { assetId: LUSD, amount: 100, walletAddress: wallet, providers: [PAYLANE], paymentMethods: [CARD] };
  const observer = new QueryObserver(reactQueryService.queryClient, rampsQuotesOptions(ask));
  const stop = observer.subscribe(() => undefined);
  const bought = () => observer.getCurrentResult().data?.success[0]?.quote.amountOut;
  await vi.waitFor(() => expect(bought()).toBeGreaterThan(0));
  const forDollars = bought();
  await control.setScenario('on-ramp', 'slow');
  void observer.refetch();
  await ramps().setUserRegion('de');
  // The screen does this when it is drawn for the new region.
  observer.setOptions(rampsQuotesOptions(ask));
  expect(bought()).toBeUndefined();
  await vi.waitFor(() => expect(bought()).toBeGreaterThan(0), 30_000);
  expect(bought()).not.toBe(forDollars);
  stop();
  await control.setScenario('on-ramp', 'normal');
  await ramps().setUserRegion('us-ny');
});

it('keeps the valid data when an answer has the wrong shape', async () => {
  await ramps().getProviders();
  const { providers, orders } = ramps().state;
  await control.setScenario('on-ramp', 'wrong');
  await expect(ramps().getProviders(undefined, { forceRefresh: true })).rejects.toThrow('Malformed response');
  await expect(ramps().getOrder(PAYLANE, orders[0]!.providerOrderId, wallet)).rejects.toThrow('Malformed response');
  expect(ramps().state.providers.data).toEqual(providers.data);
  expect(ramps().state.orders).toEqual(orders);
});

const EMAIL = 'ada@example.com';

async function signIn(): Promise<string> {
  const { stateToken } = await ramps().transakSendUserOtp(EMAIL);
  const otp = (await control.run('transak', 'readCode', { email: EMAIL })) ?? '';
  for (let attempt = 0; attempt < 15; attempt++) {
    await expect(ramps().transakVerifyUserOtp(EMAIL, '000000', stateToken)).rejects.toMatchObject({ httpStatus: 400 });
  }
  const { accessToken } = await ramps().transakVerifyUserOtp(EMAIL, otp, stateToken);
  await expect(ramps().transakVerifyUserOtp(EMAIL, otp, stateToken)).rejects.toMatchObject({ httpStatus: 400 });
  return accessToken;
}

const quote = (method = BANK): Promise<TransakBuyQuote> =>
  ramps().transakGetBuyQuote('USD', LUSD, 'eip155:1', method, '100');

it('buys from the native provider, and has only one active order when an answer is lost', async () => {
  const before = await balance();
  const { AnalyticsController } = running.Engine.context;
  AnalyticsController.optIn();
  const { watchForSecrets } = await import('~/test/watchForSecrets');
  const leaks = watchForSecrets();
  const accessToken = await signIn();
  await control.run('transak', 'decideIdentity', { email: EMAIL, isApproved: true });
  const { quoteId, cryptoAmount } = await quote();
  expect((await ramps().transakGetKycRequirement(quoteId)).isAllowedToPlaceOrder).toBe(true);

  await control.setScenario('transak', 'answer-lost', { only: '"quoteId"' });
  const placing = ramps().transakCreateOrder(quoteId, wallet, BANK);
  await vi.waitFor(async () => {
    const requests = await control.readRequests('transak');
    expect(requests.some(({ method, path }) => method === 'POST' && path === '/api/v2/orders')).toBe(true);
  });
  await control.setScenario('transak', 'normal');
  const placed = await placing;
  expect(placed.paymentDetails?.[0]?.fields?.length).toBeGreaterThan(0);
  const orders = await control.run('on-ramp', 'listOrders', {});
  const mine = orders.filter(({ provider }) => provider === 'transak-native');
  expect(mine.filter(({ status }) => status === 'CREATED')).toHaveLength(1);

  const code = placed.providerOrderId;
  await ramps().transakConfirmPayment(placed.id!, BANK);
  await control.run('on-ramp', 'receiveTransfer', { code });
  await control.run('on-ramp', 'move', { code });
  pollNow();
  await vi.waitFor(() => expect(find(code)?.status).toBe(RampsOrderStatus.Completed));
  expect(await balance()).toBe(before + parseUnits(String(cryptoAmount), dollar.decimals));
  expect(changes.map(({ order }) => [order.providerOrderId, order.status])).toEqual([[code, 'COMPLETED']]);

  const { flushPersistence } = await import('~/store/persistence');
  const { storeProviderToken } = await import('~/core/ProviderTokenVault');
  const { AppLogger } = await import('~/util/logger');
  // The provider's refusal repeats the submitted data.
  const phone = '+15550100';
  const personalDetails = { firstName: 'Adeline', lastName: 'Lovelock', mobileNumber: phone, dob: '10-12-1990' };
  AppLogger.error(
    await ramps()
      .transakPatchUser({ personalDetails })
      .catch((error: unknown) => error),
  );
  await ramps().transakGetUserDetails();
  await storeProviderToken({ accessToken, ttl: 60, created: Date.now() });
  await flushPersistence('RampsController');
  const found = await leaks.find({ accessToken, apiKey: 'local-transak-key', phone, email: EMAIL, name: 'Adeline' });
  expect(found.filter((place) => place.startsWith('accessToken') || /the log|analytics/.test(place))).toEqual([]);
});

/** Presses the button of a provider's page, and returns the address that it leads to. */
function pressPay(address: string): Promise<string> {
  const { host, port, pathname, search } = new URL(address);
  const ask = { host: '127.0.0.1', port, method: 'POST', path: `${pathname}${search}`, headers: { host } };
  return new Promise((resolve, reject) => {
    const sent = request(ask, ({ headers, statusCode }) => {
      if (headers.location) resolve(headers.location);
      else reject(new Error(`The page answered with status ${statusCode}`));
    });
    sent.on('error', reject).end();
  });
}

it('pays the native provider by card on its page, with an address from the API or the app', async () => {
  const card = await quote(CARD);
  const byApi = await ramps().transakCreateWidgetUrl(card, wallet);
  const byApp = ramps().transakGeneratePaymentWidgetUrl(await ramps().transakRequestOtt(), card, wallet);
  for (const address of [byApi, byApp]) {
    const callback = await pressPay(address);
    const code = new URL(callback).searchParams.get('orderId') ?? '';
    // The user may never return from the provider's page.
    await ramps().transakFindOrders(testWallets.new.addresses[0]);
    expect(find(code)).toBeUndefined();
    await ramps().transakFindOrders(wallet);
    expect(find(code)?.status).toBe(RampsOrderStatus.Pending);
    await expect(pressPay(address)).rejects.toThrow('403');
    const order = await ramps().getOrderFromCallback('transak-native', callback, wallet);
    expect(order).toMatchObject({ status: RampsOrderStatus.Pending, fiatAmount: 100 });
    ramps().addOrder(order);
    await deliver(order.providerOrderId);
  }
});

const purchaseBy = (paymentMethodId: string) => ({
  amount: '100',
  currency: 'usd',
  assetId: LUSD,
  chainId: 'eip155:1',
  paymentMethodId,
  walletAddress: wallet,
});

/** Opens the page for paying the native provider by card, and returns the wallet's id of the order. */
async function openCardPage(): Promise<{ url: string; orderId: string }> {
  const { placeNativeOrder } = await import('~/components/UI/Ramp/native/placeNativeOrder');
  const advance = vi.fn();
  await placeNativeOrder(purchaseBy(CARD), await quote(CARD), 'SIMPLE', { advance } as never);
  return advance.mock.lastCall![1];
}

it('a card payment keeps its order id when the user does not return from the page', async () => {
  const { findPaidOrders } = await import('~/components/UI/Ramp/native/findPaidOrders');
  const { setHasAgreedTransakNativePolicy } = await import('~/actions/fiatOrders');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  ReduxService.store.dispatch(setHasAgreedTransakNativePolicy(true));
  const { url, orderId } = await openCardPage();
  const code = new URL(await pressPay(url)).searchParams.get('orderId') ?? '';
  await findPaidOrders(wallet);
  expect(find(orderId)).toMatchObject({ id: expect.stringContaining(code), status: RampsOrderStatus.Pending });
  expect(find(code)).toBeUndefined();
  await deliver(code);
});

it('finds a card payment with the native provider that was delivered while the app was closed', async () => {
  const { url, orderId } = await openCardPage();
  const { flushPersistence } = await import('~/store/persistence');
  await flushPersistence('RampsController');
  const code = new URL(await pressPay(url)).searchParams.get('orderId') ?? '';
  await deliver(code);
  // Only the polling can find the order: its owner may be signed out, or use another wallet by now.
  await restart();
  await ramps().init();
  ramps().startOrderPolling();
  await vi.waitFor(() => expect(find(orderId)?.status).toBe(RampsOrderStatus.Completed), 30_000);
  expect(find(orderId)?.id).toContain(code);
  expect(find(code)).toBeUndefined();
});

it('asks before a new order cancels a transfer that this wallet has not seen', async () => {
  const { placeNativeOrder } = await import('~/components/UI/Ramp/native/placeNativeOrder');
  const { alerts } = await import('~/util/alert');
  const accessToken = await signIn();
  await control.run('transak', 'decideIdentity', { email: EMAIL, isApproved: true });
  const { providerOrderId } = await ramps().transakCreateOrder((await quote()).quoteId, wallet, BANK);
  // An order for another account cannot be opened, so one button is missing.
  for (const [walletAddress, answers] of [
    [wallet, 3],
    [testWallets.new.addresses[0], 2],
  ] as const) {
    // Simulates another phone.
    ramps().resetState();
    ramps().transakSetAccessToken({ accessToken, ttl: 3600, created: Date.now() });
    const purchase = { ...purchaseBy(BANK), walletAddress };
    const placing = placeNativeOrder(purchase, await quote(), 'SIMPLE', { advance: vi.fn() } as never);
    await vi.waitFor(() => expect(alerts.getShown()?.buttons).toHaveLength(answers), 10_000);
    alerts.clear();
    await placing;
  }
  const orders = await control.run('on-ramp', 'listOrders', {});
  expect(orders.find(({ code }) => code === providerOrderId)?.status).toBe('CREATED');
});
