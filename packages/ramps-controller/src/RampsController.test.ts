/*
 * Tests the ramps controller as a whole, with its order polling and native provider, against
 * service answers faked on a root messenger. Before each test `build` makes a fresh messenger and
 * controller, and `init` gives it the region us-ca. A test then replaces single answers, calls the
 * controller, moves the stopped clock, and checks the state and the collected status changes. The
 * messenger, controller, flags and changes are shared variables of the module, so a test that
 * calls `build` again must set its own answers afterwards.
 */
import { BrokenCircuitError, HttpError } from '@nembra/controller-host';
import { stopClock, TEST_TIME, TestRootMessenger } from '@nembra/test-kit';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import {
  type OrderStatusChange,
  RAMPS_CONTROLLER_REQUIRED_SERVICE_ACTIONS,
  RampsController,
  type RampsControllerActions,
  type RampsControllerEvents,
  type RampsControllerState,
  type RampsOrder,
  type RampsProvider,
  type RampsQuote,
  type RampsServiceActions,
  type TransakServiceActions,
} from './index';

type Actions =
  | RampsControllerActions
  | RampsServiceActions
  | TransakServiceActions
  | import('@nembra/remote-feature-flag-controller').RemoteFeatureFlagControllerActions;

/**
 * The polling test counts seconds from TEST_TIME and expects its first request at 0, although an
 * earlier test moves the clock by 900,001 ms. The clock must therefore be back at TEST_TIME when a
 * test starts.
 */
const clock = stopClock();
const WALLET = `0x${'12'.repeat(20)}`;
const ETH = 'eip155:1/slip44:60';
const both = { buy: true, sell: true };
/**
 * The two countries differ in form on purpose of the lookup: the first has an `isoCode` and
 * states, the second just a path as its `id` and no states.
 */
const countries = [
  { isoCode: 'US', currency: 'usd', supported: both, states: [{ stateId: 'CA', supported: both }] },
  { id: '/regions/de', currency: 'eur', supported: both },
];
const provider = (id: string, more: Partial<RampsProvider> = {}): RampsProvider => ({
  id,
  name: id,
  supportedCryptoCurrencies: { [ETH]: true },
  ...more,
});
const quoteOf = (id: string): RampsQuote => ({
  provider: id,
  quote: { paymentMethod: 'card', amountIn: 100, amountOut: 1 },
});
/**
 * The last step of `id` equals `providerOrderId`, so both lead to the same order. The changes are
 * spread last, so a test can also blank a field, as with `id: undefined`.
 */
const order = (changes: Partial<RampsOrder> = {}): RampsOrder => ({
  id: '/providers/paylane/orders/abc',
  providerOrderId: 'abc',
  provider: { id: 'paylane', name: 'Paylane' },
  walletAddress: WALLET,
  status: 'PENDING',
  orderType: 'buy',
  createdAt: TEST_TIME,
  cryptoAmount: 1,
  fiatAmount: 100,
  totalFeesFiat: 1,
  ...changes,
});

let root: TestRootMessenger<Actions, RampsControllerEvents>;
let ramps: RampsController;
let flags: Record<string, unknown>;
let changes: OrderStatusChange[];
const forgetProviderToken = vi.fn(async () => {});

/**
 * Replaces everything that the tests share, but does not start the controller, so that a test can
 * fake the first requests before it calls `init`.
 */
function build(state: Partial<RampsControllerState> = {}): RampsController {
  // The subscription below pushes into the shared `changes` variable, so an old controller that
  // still polled would add its reports to the next test. The first build has nothing to destroy.
  ramps?.destroy();
  root = new TestRootMessenger();
  changes = [];
  flags = { depositConfig: { providerApiKey: 'key' } };
  // The flag handler reads `flags` at each call, so a test may assign new flags after the build.
  root.answer({
    'RemoteFeatureFlagController:getState': () => ({ remoteFeatureFlags: flags as never, cacheTimestamp: 0 }),
    'RampsService:getCountries': async () => countries,
    'RampsService:getGeolocation': async () => 'US-CA',
    'TransakService:setApiKey': () => {},
    'TransakService:clearAccessToken': () => {},
    'TransakService:setAccessToken': () => {},
  });
  const messenger = root.createChild('RampsController', {
    actions: ['RemoteFeatureFlagController:getState', ...RAMPS_CONTROLLER_REQUIRED_SERVICE_ACTIONS],
  });
  ramps = new RampsController({ messenger, state, forgetProviderToken });
  root.subscribe('RampsController:orderStatusChanged', (change) => {
    changes.push(change);
  });
  return ramps;
}

// The mock outlives each build, because it is created once for the module. Its calls are cleared
// so that a test counts just its own.
beforeEach(async () => {
  await build().init();
  forgetProviderToken.mockClear();
});
afterEach(() => ramps.destroy());

// The code is trimmed and put in lower case. A state that the country does not list, such as zz,
// keeps the full region code but leaves `state` undefined; so does a country without states.
it.each([
  { code: ' US-CA ', regionCode: 'us-ca', currency: 'usd', state: 'CA' },
  { code: 'us-zz', regionCode: 'us-zz', currency: 'usd', state: undefined },
  { code: 'DE-BE', regionCode: 'de-be', currency: 'eur', state: undefined },
])('finds the region $code', async ({ code, regionCode, currency, state }) => {
  const region = await ramps.setUserRegion(code);
  expect(region).toMatchObject({ regionCode, country: { currency } });
  expect(region.state?.stateId).toBe(state);
});

it("starts once, and never replaces the user's chosen region with the phone's location", async () => {
  build();
  const getCountries = vi.fn(async () => countries);
  // Does nothing until the location is requested, then holds the resolver of that request.
  let locate = (_code: string) => {};
  root.answer({
    'RampsService:getCountries': getCountries,
    'RampsService:getGeolocation': () => new Promise((resolve) => (locate = resolve)),
  });
  const starts = [ramps.init(), ramps.init()];
  // Lets the waiting promises run, so that the start can get as far as the location before the
  // user chooses. The location then arrives last and must lose.
  await clock.advance(0);
  await ramps.setUserRegion('de');
  locate('US');
  await Promise.all(starts);
  expect(getCountries).toHaveBeenCalledOnce();
  expect(ramps.state.userRegion?.regionCode).toBe('de');
});

it('keeps the region when a change fails, and retries a failed start', async () => {
  await expect(ramps.setUserRegion('xx')).rejects.toThrow('Region "xx" not found in countries data.');
  expect(ramps.state.userRegion?.regionCode).toBe('us-ca');
  // The controller from `beforeEach` has already started, so a failing start needs a new one.
  build();
  root.answer({ 'RampsService:getCountries': async () => Promise.reject(new BrokenCircuitError()) });
  await expect(ramps.init()).rejects.toThrow();
  expect(ramps.state.countries.errorKey).toBe('CIRCUIT_BREAKER_OPEN');
  root.answer({ 'RampsService:getCountries': async () => countries });
  // A failed start must not be remembered as done: this call has to ask again and clear the
  // earlier error.
  await ramps.init();
  expect(ramps.state.countries).toMatchObject({ error: null, isLoading: false });
});

it('shares a request between equal calls, reuses a fresh answer and caches 250 at most', async () => {
  const getTokens = vi.fn(async () => ({ topTokens: [], allTokens: [] }));
  root.answer({ 'RampsService:getTokens': getTokens });
  // Without an argument the user's region us-ca applies, and the code in capitals is normalised to
  // the same, so both calls share one request.
  await Promise.all([ramps.getTokens(), ramps.getTokens('US-CA')]);
  // At exactly 900,000 ms the answer still counts as fresh; one millisecond later it is fetched
  // again.
  await clock.advance(900_000);
  await ramps.getTokens();
  expect(getTokens).toHaveBeenCalledTimes(1);
  await clock.advance(1);
  await ramps.getTokens();
  expect(getTokens).toHaveBeenCalledTimes(2);
  // These 260 keys all differ, so older entries have to go, while the newest one, 259, must stay.
  for (let index = 0; index < 260; index++) await ramps.executeRequest(`${index}`, async () => index);
  expect(Object.keys(ramps.state.requests)).toHaveLength(250);
  expect(ramps.state.requests['259']?.data).toBe(259);
});

const native = provider('transak', { type: 'native' });
/**
 * The second provider takes card payments from 500 to 900 usd, which excludes the amount of 100
 * used below.
 */
const [one, two] = [
  provider('one'),
  provider('two', { limits: { fiat: { usd: { card: { minAmount: 500, maxAmount: 900 } } } } }),
];
const all = { enabled: true, featureVersion: '1' };

// `asked` holds the providers sent with the request, and undefined means that no request is made.
// `got` holds the providers of the quotes returned. With the flag on, all three are asked and the
// reliability order decides: "two" comes first but its limits exclude 100, so "/providers/One"
// wins, matched to "one" despite path and capital. With a list, only the listed provider's quote
// is left. The provider of the last purchase keeps its quote although 100 is below its minimum.
it.each([
  { name: 'the native provider', asked: ['transak'], got: ['transak'] },
  { name: 'the chosen provider', selected: one, asked: ['one'], got: ['one'] },
  { name: 'the provider of the last purchase', bought: 'two', asked: ['two'], got: ['two'] },
  { name: 'nobody without the native provider’s key', apiKey: '', asked: undefined, got: [] },
  { name: 'everybody where the flag says so', flag: all, asked: ['one', 'two', 'transak'], got: ['one'] },
  {
    name: 'those on the list',
    flag: { ...all, providerIds: [' /providers/Transak '] },
    asked: ['one', 'two', 'transak'],
    got: ['transak'],
  },
])('asks for one quote: $name', async ({ selected, bought, flag, apiKey = 'key', asked, got }) => {
  flags = { depositConfig: { providerApiKey: apiKey }, moneyHeadlessAllProviders: flag };
  const getQuotes = vi.fn(async ({ providers = [] }: { providers?: string[] }) => ({
    success: providers.map(quoteOf),
    // The most reliable provider's limits exclude this amount.
    sorted: [{ sortBy: 'reliability', ids: ['two', '/providers/One', 'transak'] }],
    error: [],
    customActions: [],
  }));
  root.answer({
    'RampsService:getProviders': async () => ({ providers: [one, two, native] }),
    'RampsService:getQuotes': getQuotes,
  });
  await ramps.getProviders();
  if (selected) ramps.setSelectedProvider(selected);
  if (bought) ramps.addOrder(order({ status: 'COMPLETED', provider: { id: bought, name: bought } }));
  const { success } = await ramps.getQuotes({ assetId: ETH, amount: 100, walletAddress: WALLET });
  // Without a request `calls[0]` is undefined, and so is the expected value, because `asked &&`
  // stops there.
  expect(getQuotes.mock.calls[0]?.[0]).toEqual(
    asked && expect.objectContaining({ providers: asked, region: 'us-ca', fiat: 'usd' }),
  );
  expect(success.map(({ provider: id }) => id)).toEqual(got);
});

// The blank code must add no order. The completed order has an empty `providerOrderId` and is
// matched by the last step of its `id`; its amount of 7 then has to survive a pending copy with
// amount 1 and a new checkout under the same code.
it('finds an order by any form of its code, and never reopens one that has ended', async () => {
  ramps.addPrecreatedOrder({
    orderId: '/providers/paylane/orders/abc',
    providerCode: 'paylane',
    walletAddress: WALLET,
  });
  ramps.addPrecreatedOrder({ orderId: ' ', providerCode: 'paylane', walletAddress: WALLET });
  // The empty wallet address in this answer has to be filled in from the one that was asked for.
  root.answer({
    'RampsService:getOrder': async (_provider, code) => ({
      id: `/providers/paylane/orders/${code}`,
      status: 'COMPLETED',
      walletAddress: '',
    }),
  });
  const read = await ramps.getOrder('paylane', '/providers/paylane/orders/abc', WALLET);
  expect(read).toMatchObject({ providerOrderId: 'abc', walletAddress: WALLET });
  ramps.addOrder(order({ providerOrderId: '', cryptoAmount: 7, status: 'COMPLETED' }));
  ramps.addOrder(order());
  ramps.addPrecreatedOrder({ orderId: 'abc', providerCode: 'paylane', walletAddress: WALLET });
  expect(ramps.state.orders).toEqual([
    expect.objectContaining({ providerOrderId: 'abc', status: 'COMPLETED', cryptoAmount: 7 }),
  ]);
});

// The failing order waits 10, 20, 40, 80 and 160 seconds; the sixth wait would be 320 and is cut
// to 300. Its error is no 404, so it is never expired.
it('polls an order at its own interval until it ends, and reports each change once', async () => {
  ramps.addOrder(order({ pollingSecondsMinimum: 60 }));
  ramps.addOrder(order({ id: undefined, providerOrderId: 'lost' }));
  const asked: Record<string, number[]> = { abc: [], lost: [] };
  let status: RampsOrder['status'] = 'PENDING';
  root.answer({
    'RampsService:getOrder': async (_provider, code) => {
      asked[code]?.push((Date.now() - TEST_TIME) / 1000);
      if (code === 'lost') throw new Error('offline');
      return { status };
    },
  });
  ramps.startOrderPolling();
  // A second start must not add a second timer, or run another pass.
  ramps.startOrderPolling();
  await clock.advance(130_000);
  status = 'COMPLETED';
  await clock.advance(1_200_000);
  // The status changes at 130 seconds, but the order is not due again before 180. That request
  // sees the end, so it is the last one.
  expect(asked.abc).toEqual([0, 60, 120, 180]);
  // The interval doubles each time, up to five minutes.
  expect(asked.lost).toEqual([0, 10, 30, 70, 150, 310, 610, 910, 1210]);
  expect(changes.map(({ previousStatus, order: { status: now } }) => [previousStatus, now])).toEqual([
    ['PENDING', 'COMPLETED'],
  ]);
});

it('expires a checkout that its provider does not know after a day', async () => {
  ramps.addPrecreatedOrder({ orderId: 'left', providerCode: 'paylane', walletAddress: WALLET });
  const getOrder = vi.fn(async () => Promise.reject(new HttpError(404, 'Not found')));
  root.answer({ 'RampsService:getOrder': getOrder });
  ramps.startOrderPolling();
  // This is still below the limit of 86,400,000 ms, so the checkout stays, however many 404
  // answers have come. The next step goes past it, with more than the three earlier errors that
  // the poller asks for.
  await clock.advance(86_000_000);
  expect(ramps.state.orders[0]?.status).toBe('PRECREATED');
  await clock.advance(1_000_000);
  expect(ramps.state.orders[0]).toMatchObject({ status: 'ID_EXPIRED', excludeFromPurchases: true });
  getOrder.mockClear();
  // With a wait of at most 300 seconds, an order that was still polled would be asked for again
  // within this time.
  await clock.advance(1_000_000);
  expect(getOrder).not.toHaveBeenCalled();
});

// The poller keys its records by provider and code, here paylane/abc and other/abc. With the code
// alone, the end of one order would be taken for that of the other.
it('keeps two orders apart if their providers use the same code', async () => {
  ramps.addOrder(order());
  root.answer({
    'RampsService:getOrder': async (id) => ({
      status: id === 'other' ? 'COMPLETED' : 'PENDING',
      provider: { id, name: id },
    }),
  });
  ramps.addPrecreatedOrder({ orderId: 'abc', providerCode: 'other', walletAddress: WALLET });
  ramps.startOrderPolling();
  await clock.advance(0);
  expect(ramps.state.orders.map(({ provider: by, status }) => [by?.id, status])).toEqual([
    ['paylane', 'PENDING'],
    ['other', 'COMPLETED'],
  ]);
  expect(changes).toHaveLength(1);
});

// The checkout starts as "custom" and the provider answers with "real". When the poller sees the
// new code, it drops its record of the old one and reports nothing. The order has no record under
// "real" yet, so it is due at the next pass.
it.each(['the callback', 'the polling'])(
  'keeps a single order if the provider renames it and %s finds out first',
  async (first) => {
    ramps.addPrecreatedOrder({ orderId: 'custom', providerCode: 'paylane', walletAddress: WALLET });
    let status: RampsOrder['status'] = 'PENDING';
    const read = async () => ({ id: '/providers/paylane/orders/real', status });
    root.answer({ 'RampsService:getOrder': read, 'RampsService:getOrderFromCallback': read });
    const takeCallback = async () =>
      ramps.addOrder(await ramps.getOrderFromCallback('paylane', 'https://x.example', WALLET));
    if (first === 'the callback') await takeCallback();
    ramps.startOrderPolling();
    await clock.advance(0);
    if (first === 'the polling') await takeCallback();
    status = 'COMPLETED';
    await clock.advance(20_000);
    expect(ramps.state.orders.map((one) => one.status)).toEqual(['COMPLETED']);
    // Just the end is counted, whatever other changes are reported on the way.
    expect(changes.filter((change) => change.order.status === 'COMPLETED')).toHaveLength(1);
  },
);

it('reports the end of an order once, even if another caller read it first', async () => {
  ramps.addOrder(order());
  let status: RampsOrder['status'] = 'PENDING';
  root.answer({ 'RampsService:getOrder': async () => ({ status }) });
  ramps.startOrderPolling();
  await clock.advance(0);
  // An answer that falls back to PRECREATED must not move a pending order back, or a further
  // change would be reported.
  status = 'PRECREATED';
  await clock.advance(10_000);
  status = 'COMPLETED';
  // The poller still remembers PENDING from its last pass. The next pass finds the order ended and
  // reports that status as the previous one, then forgets it, so later passes stay silent.
  await ramps.getOrder('paylane', 'abc', WALLET);
  await clock.advance(30_000);
  expect(changes).toMatchObject([{ previousStatus: 'PENDING', order: { status: 'COMPLETED' } }]);
});

it('keeps the quote that was requested last, whichever arrives last', async () => {
  const waiting: (() => void)[] = [];
  root.answer({
    'TransakService:getBuyQuote': (...ask) =>
      new Promise((resolve) => waiting.push(() => resolve({ quoteId: ask[4] } as never))),
  });
  const asked = ['100', '1000'].map((amount) => ramps.transakGetBuyQuote('USD', ETH, 'eip155:1', 'card', amount));
  // The answer for 1000 arrives first and the one for 100 last. The older call no longer holds the
  // latest symbol, so its answer goes to its caller but not into the state.
  for (const answer of waiting.reverse()) answer();
  await Promise.all(asked);
  expect(ramps.state.nativeProviders.transak.buyQuote).toMatchObject({ data: { quoteId: '1000' }, isLoading: false });
});

// The first order counts as paid because its payment was confirmed, the second because it is
// pending. For the second, the last step of `id` gives "real", which goes before the code
// "custom". The two equal requests share one running promise, so the service is called once.
it("places an order once for two equal requests, and sends the provider's own ids of the paid ones", async () => {
  ramps.addOrder(order({ status: 'CREATED' }));
  ramps.addOrder(order({ id: '/providers/transak-native/orders/real', providerOrderId: 'custom' }));
  const answer = { id: '/providers/transak-native/orders/new', status: 'CREATED' as const };
  const createOrder = vi.fn(async () => answer);
  root.answer({ 'TransakService:createOrder': createOrder, 'TransakService:confirmPayment': async () => ({}) });
  await ramps.transakConfirmPayment('/providers/paylane/orders/abc', 'bank');
  await Promise.all([ramps.transakCreateOrder('q', WALLET, 'bank'), ramps.transakCreateOrder('q', WALLET, 'bank')]);
  expect(createOrder.mock.calls).toEqual([['q', WALLET, 'bank', ['abc', 'real']]]);
});

// The order is marked as paid before the request goes out, so the failure has to take the mark
// back.
it('lets the user confirm a payment again after a failure', async () => {
  ramps.addOrder(order({ status: 'CREATED' }));
  root.answer({ 'TransakService:confirmPayment': async () => Promise.reject(new Error('offline')) });
  await expect(ramps.transakConfirmPayment('abc', 'bank')).rejects.toThrow('offline');
  expect(ramps.state.orders).toMatchObject([{ providerOrderId: 'abc', isPaymentSent: false }]);
});

// The first 401 arrives while no token is in use, so the stored one is kept. The second one signs
// out and resets the provider's state before the failed fetch writes its error, which is why the
// error is still there beside `isAuthenticated: false`.
it('signs the user out when the provider does, but only after a stored token was tried', async () => {
  root.answer({ 'TransakService:getUserDetails': async () => Promise.reject(new HttpError(401, 'Unauthorized')) });
  await expect(ramps.transakGetUserDetails()).rejects.toThrow();
  expect(forgetProviderToken).not.toHaveBeenCalled();
  ramps.transakSetAccessToken({ accessToken: 'token', ttl: 60, created: TEST_TIME });
  await expect(ramps.transakGetUserDetails()).rejects.toMatchObject({ httpStatus: 401 });
  expect(forgetProviderToken).toHaveBeenCalledOnce();
  expect(ramps.state.nativeProviders.transak).toMatchObject({
    isAuthenticated: false,
    userDetails: { error: 'Unauthorized' },
  });
});

it('ignores answers for the old wallet after a reset', async () => {
  let answer = () => {};
  // Each new request wraps the earlier `answer`, so one call releases all of them in the order
  // they were made. A request made after that call would never be answered.
  const later = <Value>(value: Value) =>
    new Promise<Value>((resolve) => {
      const before = answer;
      answer = () => {
        before();
        resolve(value);
      };
    });
  root.answer({
    'RampsService:getOrder': () => later({ status: 'COMPLETED' as const }),
    'TransakService:getUserDetails': () => later({ id: '1', email: 'ada@example.com' }),
    'TransakService:verifyUserOtp': () => later({ accessToken: 'token', ttl: 60, created: TEST_TIME }),
  });
  ramps.addOrder(order());
  // The first two calls still resolve for their callers. The sign-in has to reject instead,
  // because its caller would store the token.
  const asked = [
    ramps.getOrder('paylane', 'abc', WALLET),
    ramps.transakGetUserDetails(),
    expect(ramps.transakVerifyUserOtp('a', 'b', 'c')).rejects.toThrow('reset'),
  ];
  ramps.resetState();
  // Taken after the reset and before the answers, so the last check fails if a late answer writes
  // to either part. The region is not part of the reset and stays.
  const { orders, nativeProviders } = ramps.state;
  answer();
  await Promise.all(asked);
  expect(ramps.state).toMatchObject({ orders: [], userRegion: { regionCode: 'us-ca' } });
  expect(ramps.state).toMatchObject({ orders, nativeProviders });
});
