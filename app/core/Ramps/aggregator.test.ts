/*
 * Runs purchases and sales end to end against a local aggregator, a local chain and a running
 * wallet engine. A quote leads to the provider's page, the page's callback to an order, and the
 * order goes into the Redux store, where refreshFiatOrders and sendSaleTransaction work on it. The
 * tests share one world and one wallet, so balances and transactions pile up, and assertions on
 * them compare with a value read earlier or use a sale's own deposit address. The beforeEach hook
 * empties the orders and the recorded analytics calls, but a test that changes the aggregator's
 * scenario has to set it back itself.
 */
import type { Quote } from '@nembra/on-ramp-sdk';
import type { Hex } from '@nembra/primitives';
import { setClockAhead } from '@nembra/test-kit';
import { type connectToChain, type controlWorld, type LocalWorld, testWallets, tokens } from 'local-world';
import { encodeFunctionData, erc20Abi, parseEther, parseUnits, zeroAddress } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import {
  addActivationKey,
  addFiatCustomIdData,
  addFiatOrder,
  removeFiatSellTxHash,
  resetFiatOrders,
} from '~/actions/fiatOrders';
import { ReduxService } from '~/core/redux/ReduxService';
import type { AggregatorFiatOrder, CustomIdData, FiatOrder } from '~/reducers/fiatOrders';
import { pressProviderButton } from '~/test/pressProviderButton';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine, tokenPayment } from '~/test/startEngine';

const NEW_YORK = '/regions/us-ny';
const DOLLARS = '/currencies/fiat/usd';
const LUSD = `/currencies/crypto/1/${tokens.dollar.address.toLowerCase()}`;
const CARD = '/payments/debit-credit-card';
const BANK = '/payments/bank-transfer';
const CALLBACK = 'https://wallet.example/callback';
/**
 * Lower case matters for the first test: it searches for this address in text that it has lowered,
 * and a mixed-case address would never be found there.
 */
const account = testWallets.funded.addresses[0].toLowerCase() as Hex;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;
// These modules read the build settings, so they are loaded after the local back ends have their address.
let ramps: typeof import('.');
let store: typeof import('~/store/createStore') & typeof import('~/store/persistSlices');
let analytics: typeof import('~/util/analytics')['analytics'];

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain],
  } = await startAppWorld(1));
  wallet = await startEngine();
  ramps = await import('.');
  store = { ...(await import('~/store/createStore')), ...(await import('~/store/persistSlices')) };
  ({ analytics } = await import('~/util/analytics'));
});
afterAll(async () => {
  // The engine stops before the back ends that it uses. It is undefined if its start failed in
  // beforeAll, and the world must be stopped even then.
  await wallet?.Engine.destroyEngine();
  await world.stop();
});
beforeEach(() => {
  // Spying again on a method that is already spied on returns the same spy, so the previous test's
  // calls have to be cleared from it.
  vi.spyOn(analytics, 'trackEvent').mockClear();
  ReduxService.store.dispatch(resetFiatOrders());
  ramps.resetOrderToasts();
});
// Undoes the faked Date of the tests that jump ahead in time, also when such a test fails midway.
afterEach(() => vi.useRealTimers());

const state = () => ReduxService.store.getState();
const orders = () => state().fiatOrders.orders;
/**
 * A notice of another type becomes false instead of being dropped, so an unexpected one still
 * breaks a comparison with the expected titles.
 */
const notices = () => state().notification.notifications.map((notice) => notice.type === 'simple' && notice.title);
/**
 * The filter is case-sensitive: it keeps 'On-ramp Purchase Completed' and 'Off-ramp Purchase
 * Completed', and drops events of the rest of the app without "ramp" in their name.
 */
const events = () =>
  vi
    .mocked(analytics.trackEvent)
    .mock.calls.map(([{ name }]) => name)
    .filter((name) => name.includes('ramp'));
const balance = (of: Hex = account) =>
  chain.readContract({ address: tokens.dollar.address, abi: erc20Abi, functionName: 'balanceOf', args: [of] });

/**
 * The amount is what the user gives: dollars for getQuotes, but units of the crypto asset for
 * getSellQuotes, so [COIN, 0.05] offers 0.05 coins. The result is undefined if the provider is
 * missing from the answer or has answered with an error.
 */
async function findQuote(
  provider: string,
  method: string,
  direction: 'getQuotes' | 'getSellQuotes' = 'getQuotes',
  [crypto, amount]: readonly [id: string, amount: number] = [LUSD, 100],
) {
  const { quotes } = await (await ramps.SDK.regions())[direction](NEW_YORK, [method], crypto, DOLLARS, amount, account);
  return quotes.find((quote): quote is Quote => !quote.error && quote.provider.id === `/providers/${provider}`);
}

/**
 * An id without a slash is returned whole: lastIndexOf gives -1, and the slice then starts at 0.
 */
const codeOf = ({ id }: Pick<FiatOrder, 'id'>) => id.slice(id.lastIndexOf('/') + 1);
const move = (order: Pick<FiatOrder, 'id'>) => control.run('aggregator', 'move', { code: codeOf(order) });
/**
 * Refreshes until the store holds exactly one order and it has the given state, for up to 30
 * seconds. Because the whole list is compared, a duplicate order fails too. If the order already
 * has that state, one refresh is enough, so this alone does not prove that anything has changed.
 */
const follow = (state_: string) =>
  vi.waitFor(async () => {
    await ramps.refreshFiatOrders();
    expect(orders().map(({ state }) => state)).toEqual([state_]);
  }, 30_000);

it('buys exactly what the order says for 100 dollars, and reports the end once', async () => {
  const before = await balance();
  const quote = await findQuote('paylane', CARD);
  const widget = await (await quote!.buy!()).createWidget(CALLBACK);
  const callback = await pressProviderButton('pay', widget!.url);
  const sdkOrders = await ramps.SDK.orders();
  const read = () => sdkOrders.getOrderFromCallback(quote!.provider.id, callback, account);
  // The same callback is read and stored twice. The next follow expects a single state, so the
  // second addFiatOrder must not create a second order.
  for (const order of [await read(), await read()]) {
    ReduxService.store.dispatch(addFiatOrder({ ...ramps.aggregatorOrderToFiatOrder(order!), account }));
  }
  await follow('PENDING');
  expect(events()).toEqual([]);

  await move(orders()[0]!);
  await follow('COMPLETED');
  // Two refreshes at once, after the end is already stored, must neither track the event nor show
  // the toast again.
  await Promise.all([ramps.refreshFiatOrders(), ramps.refreshFiatOrders()]);
  const [order] = orders();
  // The order's decimal amount is compared in the token's smallest unit: 99.5 with 6 decimals
  // would be 99500000n.
  expect(await balance()).toBe(before + parseUnits(String(order!.cryptoAmount), 6));
  expect(order!.cryptoAmount).toBe(String(quote!.amountOut));
  expect(events()).toEqual(['On-ramp Purchase Completed']);
  // The toast is shown when the app is idle, which can be after the refresh has resolved, so it is
  // waited for.
  await vi.waitFor(() => expect(notices()).toEqual(['Order completed']));
  const { log, error } = globalThis.console;
  // vi.mocked changes only the type. The console methods must already be spies at this point, or
  // reading their calls would throw.
  const heard = [analytics.trackEvent, log, error].map((spy) => vi.mocked(spy).mock.calls);
  const told = JSON.stringify(heard).toLowerCase();
  // The address is searched for without its 0x, so that it is also found where it was written
  // without the prefix.
  expect(told).not.toContain(account.slice(2));
  expect(told).not.toContain('callback');
});

/** Agrees to a sale on the provider's page. */
async function sell(asset: readonly [id: string, amount: number]) {
  const quote = await findQuote('cashout', BANK, 'getSellQuotes', asset);
  const widget = await (await quote!.sell!()).createWidget(CALLBACK);
  const callback = await pressProviderButton('pay', widget!.url);
  const order = await (await ramps.SDK.orders()).getSellOrderFromCallback(quote!.provider.id, callback, account);
  const stored = ramps.aggregatorOrderToFiatOrder(order!);
  ReduxService.store.dispatch(addFiatOrder(stored));
  // The amount and deposit address are taken from the order as it was agreed, so tests can compare
  // with them after the stored order has been replaced. The address is added because
  // aggregatorOrderToFiatOrder keeps it only inside data.
  return { ...stored, cryptoAmount: String(order!.cryptoAmount), depositWallet: order!.depositWallet as Hex };
}

type Sale = Awaited<ReturnType<typeof sell>>;

/**
 * The chain's own coin has no contract, so the zero address stands where a token's id has its
 * address.
 */
const COIN = `/currencies/crypto/1/${zeroAddress}`;
const sentFor = () =>
  wallet.Engine.context.TransactionController.state.transactions.filter(({ origin }) => origin === 'RAMPS_SEND');
/**
 * The transaction appears some time after sendSaleTransaction is called, so the newest one is
 * polled until it waits for approval. Its id also identifies the approval request, which is why it
 * serves for both answers.
 */
const answer = async (isYes: boolean) => {
  await vi.waitFor(() => expect(sentFor().at(-1)?.status).toBe('unapproved'), 30_000);
  const { id } = sentFor().at(-1)!;
  if (isYes) await wallet.approve(id);
  else wallet.Engine.rejectPendingApproval(id);
};
/** What the screen shows meanwhile does not matter here. */
const confirm = (add: () => Promise<void>) => add();

it.each([
  { name: 'a coin', asset: [COIN, 0.05] as const, decimals: 18 },
  { name: 'a token', asset: [LUSD, 12.345678] as const, decimals: 6 },
])('$name is sent to its buyer exactly, and only once', async ({ asset, decimals }) => {
  const { id, cryptoAmount, depositWallet: to } = await sell(asset);
  const before = sentFor().length;
  // Not awaited yet, because the promise settles only after the answer that the test gives on the
  // next line.
  const refused = ramps.sendSaleTransaction(id, confirm);
  await answer(false);
  await expect(refused).rejects.toThrow();

  // A refusal must leave the sale open, so that the user can try again.
  const sending = ramps.sendSaleTransaction(id, confirm);
  // While the first call waits for its answer, a second one for the same sale resolves to
  // undefined and opens no confirmation.
  expect(await ramps.sendSaleTransaction(id, confirm)).toBeUndefined();
  await answer(true);
  const hash = await sending;
  await chain.waitForTransactionReceipt({ hash: hash as Hex });
  const arrived = decimals === 18 ? await chain.getBalance({ address: to }) : await balance(to);
  // The whole balance can be compared because nothing else has been paid to this deposit address.
  // An amount of 12.345678 with 6 decimals is 12345678n, so a rounding error in the last digit
  // would show.
  expect(arrived).toBe(parseUnits(cryptoAmount, decimals));

  // Simulates an app that was killed before it stored the hash.
  ReduxService.store.dispatch(removeFiatSellTxHash(id));
  await expect(ramps.sendSaleTransaction(id, confirm)).rejects.toMatchObject({ obstacle: 'already_sent' });
  await follow('COMPLETED');
  // The removed hash is back, so the payment was recognised without the app's own record of it.
  expect(orders()[0]?.sellTxHash).toBe(hash);
  // Of the four calls, one entry remains: the refused transaction is no longer listed, and neither
  // the parallel call nor the one after the lost hash has added another.
  expect(sentFor()).toHaveLength(before + 1);
});

it.each([
  { name: 'names other terms', change: { cryptoAmount: '11' }, obstacle: 'changed' },
  { name: 'pays less than was shown', change: { fiatAmount: 3000 }, obstacle: 'changed' },
  { name: 'has been cancelled', isCancelled: true, obstacle: 'not_waiting' },
  { name: 'cannot be read', scenario: 'down', obstacle: 'unreachable' },
])('sends nothing for an order that $name', async ({ change, isCancelled, scenario, obstacle }) => {
  const order = await sell([LUSD, 12]);
  const stored = orders()[0] as AggregatorFiatOrder;
  // Only the stored copy is changed, so the aggregator's answer now differs from what the user was
  // shown, for example 12 units against a stored 11.
  ReduxService.store.dispatch(addFiatOrder({ ...stored, data: { ...stored.data, ...change } }));
  if (isCancelled) await control.run('aggregator', 'cancel', { code: codeOf(order) });
  if (scenario) await control.setScenario('aggregator', scenario);
  // Nobody answers a confirmation in this test, so the call has to reject before it waits for one.
  await expect(ramps.sendSaleTransaction(order.id, confirm)).rejects.toMatchObject({ obstacle });
  await control.setScenario('aggregator', 'normal');
  expect(orders()[0]?.sellActionId).toBeUndefined();
});

/** Pays the buyer more than the sale's 12, so that its provider does not take it for the payment. */
async function payBuyer(from: Hex, { depositWallet: to }: Sale, isCoin: boolean): Promise<void> {
  // Impersonation makes the local node accept a transaction from this address without a signature.
  // The wallet under test does not learn of the payment from its own transaction list, just as if
  // another device had sent it.
  await chain.impersonateAccount({ address: from });
  if (!isCoin) await chain.mint({ token: tokens.dollar.address, to: from, amount: units(13) });
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [to, units(13)] });
  // A coin payment carries its value directly, and 0.06 exceeds the sale's 0.05. A token payment
  // calls the token's contract, and the buyer's address is in the call data.
  const payment = isCoin ? { to, value: parseEther('0.06') } : { to: tokens.dollar.address, data };
  const hash = await chain.sendUnsignedTransaction({ from, ...payment });
  await chain.waitForTransactionReceipt({ hash });
}

/**
 * payBuyer can use this although it is declared later, since it runs only inside tests, when the
 * whole module has been evaluated.
 */
const units = (amount: number) => parseUnits(String(amount), tokens.dollar.decimals);
const [stranger] = testWallets.manyAccounts.addresses;

it.each([
  {
    name: 'another phone has paid with a token',
    obstacle: 'already_sent',
    act: (order: Sale) => payBuyer(account, order, false),
  },
  {
    name: 'another phone has paid with a coin, of which more have arrived,',
    asset: [COIN, 0.05] as const,
    obstacle: 'already_sent',
    act: async (order: Sale) => {
      await payBuyer(account, order, true);
      // The seller ends up with more coins than before, so a check that only looks for a lower
      // balance would miss the payment.
      await chain.setBalance({ address: account, value: parseEther('1000000') });
    },
  },
  {
    name: 'another phone has paid with a coin through a relay',
    asset: [COIN, 0.05] as const,
    obstacle: 'already_sent',
    act: async ({ depositWallet }: Sale) => {
      const value = parseEther('0.06');
      // Setting both balances moves 0.06 coins without a transaction from the seller. The
      // account's transaction count stays the same, so a check of that count alone would miss this
      // payment.
      await chain.setBalance({ address: account, value: (await chain.getBalance({ address: account })) - value });
      await chain.setBalance({ address: depositWallet, value });
      await chain.mine({ blocks: 1 });
    },
  },
  {
    name: 'its buyer has called off',
    obstacle: 'not_waiting',
    act: (order: Sale) => control.run('aggregator', 'cancel', { code: codeOf(order) }),
  },
])(
  'a sale that $name while its confirmation is open is not sent after the approval',
  async ({ act, asset = [LUSD, 12] as const, obstacle }) => {
    const order = await sell(asset);
    const sending = ramps.sendSaleTransaction(order.id, confirm);
    // The expectation is attached before the sale can fail. Otherwise the promise could reject
    // during the steps below with no handler, which counts as an unhandled rejection.
    const told = expect(sending).rejects.toMatchObject({ obstacle });
    await vi.waitFor(() => expect(sentFor().at(-1)?.status).toBe('unapproved'), 30_000);
    await act(order);
    // Counted after act, because act may itself send a transaction from this account.
    const sentBefore = await chain.getTransactionCount({ address: account });
    // The approval may throw when the transaction is stopped after it. That error is dropped, as
    // the obstacle and the transaction count decide the test.
    await answer(true).catch(() => undefined);
    await told;
    expect(await chain.getTransactionCount({ address: account })).toBe(sentBefore);
  },
);

it.each([
  { name: 'a token', asset: [LUSD, 12] as const },
  { name: 'a coin', asset: [COIN, 0.05] as const },
])('a sale is sent although a stranger has paid $name into its buyer’s address', async ({ asset }) => {
  const order = await sell(asset);
  const sending = ramps.sendSaleTransaction(order.id, confirm);
  await vi.waitFor(() => expect(sentFor().at(-1)?.status).toBe('unapproved'), 30_000);
  // The stranger pays more than the sale's amount to the same address. Money at that address is
  // therefore not enough to call the sale paid; it has to come from the seller.
  await payBuyer(stranger, order, asset[0] === COIN);
  await answer(true);
  expect(await sending).toMatch(/^0x/);
});

// The field paid holds what is missing: for 100 tokens with 6 decimals, 0n pays 100000000 units
// and 1n pays 99999999.
it.each([
  { paid: 0n, ends: 'COMPLETED' },
  { paid: 1n, ends: 'CREATED' },
])('a sale that is paid $paid units short is $ends', async ({ paid: missing, ends }) => {
  const { cryptoAmount, depositWallet: to } = await sell([LUSD, 100]);
  await follow('CREATED');
  const units = parseUnits(String(cryptoAmount), 6) - missing;
  // The payment goes to the wallet directly and not through sendSaleTransaction, so that the test
  // can choose a wrong amount.
  const { transactionMeta } = await wallet.add(
    tokenPayment({ from: account, token: tokens.dollar.address, to, units }),
  );
  await wallet.approve(transactionMeta.id);
  // The money must have arrived before the state is checked. The sale is CREATED already, so
  // follow('CREATED') would otherwise pass before the payment could have any effect.
  await vi.waitFor(async () => expect(await balance(to)).toBe(units), 30_000);
  await follow(ends);
  expect(events()).toEqual(ends === 'COMPLETED' ? ['Off-ramp Purchase Completed'] : []);
});

/** Opens the checkout with the wallet's own order id, and stores the id before anything is paid. */
async function openCheckout(): Promise<{ url: string; record: CustomIdData }> {
  const quote = await findQuote('hourglass', CARD);
  const widget = await (await quote!.buy!()).createWidget(CALLBACK);
  const record = { id: widget!.orderId!, account, orderType: 'BUY', createdAt: Date.now(), expired: false } as const;
  ReduxService.store.dispatch(addFiatCustomIdData(record));
  // The widget's address redirects to this page.
  const { headers } = await fetch(widget!.url, { redirect: 'manual' });
  // With redirect set to manual, fetch returns the redirect itself, and its location header can be
  // read.
  return { url: headers.get('location')!, record };
}

it('finds an order that was paid when the app was killed, also if it starts offline', async () => {
  const persistence = await store.persistSlices(ReduxService.store);
  const { url, record } = await openCheckout();
  // Writes the checkout's id to storage before the payment. It is all that the next store will
  // know of this purchase.
  await store.flushSlices();
  await pressProviderButton('pay', url);
  await move(record);
  persistence.stop();

  // A new store with the persisted slices takes the place of a restarted app.
  ReduxService.store = store.createStore();
  (await store.persistSlices(ReduxService.store)).stop();
  expect(orders()).toEqual([]);
  await control.setScenario('aggregator', 'down');
  // The refresh during the outage must keep the id, or the paid order could not be found
  // afterwards.
  await ramps.refreshFiatOrders();
  await control.setScenario('aggregator', 'normal');
  // Only Date is faked. Timers go on running, which the requests and the polling in follow need.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
  await follow('COMPLETED');
  await ramps.refreshFiatOrders();
  expect(state().fiatOrders.customOrderIds).toEqual([]);
  expect(events()).toEqual(['On-ramp Purchase Completed']);
});

it('forgets an unpaid checkout once its id has expired', async () => {
  await openCheckout();
  await ramps.refreshFiatOrders();
  expect(state().fiatOrders.customOrderIds).toHaveLength(1);
  // 31 minutes are far less than the 24 hours that getExpiry assumes for an id without an expiry,
  // so the checkout must end by the id's own time or by the status ID_EXPIRED.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 31 * 60_000 });
  await setClockAhead(0);
  await ramps.refreshFiatOrders();
  expect(state().fiatOrders).toMatchObject({ customOrderIds: [], orders: [] });
  // With the request log emptied, the last refresh shows that a forgotten id is not asked for
  // again.
  await control.forgetRequests('aggregator');
  await ramps.refreshFiatOrders();
  expect(await control.readRequests('aggregator')).toEqual([]);
});

it('shows providers only to builds with their key, and names the one that fails', async () => {
  expect(await findQuote('backroom', CARD)).toBeUndefined();
  // The SDK client was given a function that reads the keys from the store, so a new key takes
  // effect without creating the client again.
  ReduxService.store.dispatch(addActivationKey('open-sesame'));
  expect(await findQuote('backroom', CARD)).toMatchObject({ amountIn: 100, amountOutInFiat: 99 });
  await control.run('aggregator', 'failProvider', { provider: 'paylane', isFailing: true });
  const { quotes } = await (await ramps.SDK.regions()).getQuotes(NEW_YORK, null, LUSD, DOLLARS, 100, account);
  expect(quotes.filter(({ error }) => error)).toMatchObject([
    { provider: { name: 'Paylane' }, message: 'An unexpected error occured' },
    { provider: { name: 'Paylane' } },
  ]);
  // The aggregator is shared, and later tests buy from this provider.
  await control.run('aggregator', 'failProvider', { provider: 'paylane', isFailing: false });
});

/**
 * Returns the very record that was dispatched, so that a test can compare the stored order with it
 * in full.
 */
async function buy(): Promise<FiatOrder> {
  const quote = await findQuote('paylane', CARD);
  const widget = await (await quote!.buy!()).createWidget(CALLBACK);
  const callback = await pressProviderButton('pay', widget!.url);
  const order = await (await ramps.SDK.orders()).getOrderFromCallback(quote!.provider.id, callback, account);
  const stored = ramps.aggregatorOrderToFiatOrder(order!);
  ReduxService.store.dispatch(addFiatOrder(stored));
  return stored;
}

it('an answer that comes after the wallet was erased is not reported', async () => {
  await move(await buy());
  await control.setScenario('aggregator', 'slow');
  const refreshing = ramps.refreshFiatOrders();
  // Runs while the slow answer is still on its way. The order has moved on at the aggregator, so
  // the answer would otherwise bring a new state to report.
  ramps.forgetRampRecords();
  await refreshing;
  await control.setScenario('aggregator', 'normal');
  expect([orders(), events(), notices()]).toEqual([[], [], []]);
});

it.each(['wrong', 'failing'])('an answer that is %s replaces no order', async (scenario) => {
  const stored = await buy();
  await control.setScenario('aggregator', scenario);
  // The refresh has to resolve although the answer is of no use. When processOrder throws,
  // processFiatOrder dispatches nothing, and the stored order stays as it was.
  await ramps.refreshFiatOrders();
  await control.setScenario('aggregator', 'normal');
  expect(orders()).toEqual([stored]);
});
