/*
 * Takes card purchases for a perpetuals deposit from the quote to the balance at the exchange,
 * with one trader in a local world shared by the tests. buyDeposit adds the transaction, gets a
 * card quote and has an order paid; approve signs the deposit, and deliver moves the order on so
 * that the coins come. The tests vary what happens between these steps: a restart, a page that
 * hasn't returned, altered order responses or a lower price. State carries over between tests, so
 * amounts are measured against a balance read at the start, and the test that changes the price
 * stands last.
 */
import type { Hex } from '@nembra/primitives';
import type { FiatQuote, TransactionPayQuote } from '@nembra/transaction-pay-controller';
import { stablecoins } from 'local-world';
import { afterAll, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { ReduxService } from '~/core/redux/ReduxService';
import { tokenPayment } from '~/test/startEngine';
import { startTrader, type Trader } from '~/test/startTrader';

const CARD = '/payments/debit-credit-card';
const PERPS_BRIDGE = '0x2df1c51e09aecf9cacb7bc98cb1742757f163df7';
/**
 * USDC has six decimals, so this is 50 dollars, the same sum as the amountFiat of '50' in
 * buyDeposit.
 */
const UNITS = 50_000_000n;

let trader: Trader;
beforeAll(async () => {
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  trader = await startTrader();
  await trader.begin();
  const { ClientController, RampsController, RemoteFeatureFlagController } = trader.Engine.context;
  ClientController.setUiOpen(true);
  // Leaves a provider whose checkout is a page.
  await trader.control.run('flags', 'override', { flag: 'moneyHeadlessAllProviders', value: true });
  await trader.control.run('on-ramp', 'failProvider', { provider: 'transak-native', isFailing: true });
  // The flag and the failing provider are set before these two calls, so that the flag update and
  // the start of the ramps controller already meet them.
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await RampsController.init();
});
afterAll(() => trader?.stop());

/**
 * Looked up at each call instead of being kept, because trader.restart() comes in the middle of
 * some tests.
 */
const pay = () => trader.Engine.context.TransactionPayController;
const recordOf = (id: string) => trader.transactions().find((transaction) => transaction.id === id);
/**
 * For a card payment this resolves while the transaction is still 'signed'. The deposit is only
 * confirmed after the order has been delivered, so tests call deliver afterwards.
 */
const approve = (id: string) =>
  trader.Engine.acceptPendingApproval(id, undefined, { waitForResult: true, handleErrors: false });

/** Returns the account's balance at the exchange, in dollars. */
async function readExchange(): Promise<number> {
  const response = await fetch(`${trader.world.url}/hyperliquid/mainnet/info`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ type: 'clearinghouseState', user: trader.wallet }),
  });
  return Number((await response.json()).withdrawable);
}

/** Adds a deposit at the perpetuals exchange, with a card order that is placed and paid. */
async function buyDeposit({ isReturned = true } = {}): Promise<{ id: string; code: string; shownDollars: number }> {
  const { addTransaction } = await import('~/util/transaction-controller');
  const { NetworkController, RampsController } = trader.Engine.context;
  const from = trader.wallet.toLowerCase() as Hex;
  const token = stablecoins.arbitrumUsdc.address;
  const { result, transactionMeta } = await addTransaction(
    tokenPayment({ from, token, to: PERPS_BRIDGE, units: UNITS }),
    {
      networkClientId: NetworkController.findNetworkClientIdByChainId('0xa4b1'),
      origin: 'nembra',
      type: 'perpsDeposit',
    },
  );
  // Some deposits here end as failed or are left without approval. A rejection that nobody handles
  // would make Vitest fail the run, so it is swallowed and tests read the status instead.
  result.catch(() => undefined);
  const { id } = transactionMeta;
  pay().updateFiatPayment({
    transactionId: id,
    callback: (payment) => Object.assign(payment, { amountFiat: '50', selectedPaymentMethodId: CARD }),
  });
  // toMatchObject compares array lengths too, so this waits for exactly one quote, paid by card.
  // The steps below need its provider and its buyURL.
  await vi.waitFor(
    () => expect(pay().state.transactionData[id]).toMatchObject({ isLoading: false, quotes: [{ strategy: 'fiat' }] }),
    30_000,
  );
  const { quotes, totals } = pay().state.transactionData[id]!;
  const { rampsQuote } = (quotes![0] as TransactionPayQuote<FiatQuote>).original;
  const { orderId } = await RampsController.getBuyWidgetUrl(rampsQuote.quote.buyURL ?? '');
  const code = orderId ?? '';
  // The order is registered under its code before it is paid, so that the controller already knows
  // which provider and wallet it belongs to.
  RampsController.addPrecreatedOrder({ orderId: code, providerCode: rampsQuote.provider, walletAddress: from });
  const { setHeadlessOrderContext } = await import('~/core/Ramps');
  setHeadlessOrderContext(code, { rampSurface: 'perps', region: 'us-ny' });
  await trader.control.run('on-ramp', 'pay', { code });
  // Stands for the return from the provider's page, which ties the order to the deposit. With
  // isReturned false the order is paid too, but the fiat payment has no orderId yet.
  if (isReturned) {
    pay().updateFiatPayment({
      transactionId: id,
      callback: (payment) => Object.assign(payment, { orderId: code, rampsQuote }),
    });
  }
  expect(Number(totals!.total.usd)).toBeGreaterThanOrEqual(rampsQuote.quote.amountIn);
  return { id, code, shownDollars: Number(totals!.total.usd) };
}

async function deliver(code: string): Promise<void> {
  // One move isn't enough: the order passes through a step in between before it is complete.
  await trader.control.run('on-ramp', 'move', { code });
  await trader.control.run('on-ramp', 'move', { code });
}

const notices = () => ReduxService.store.getState().notification.notifications;

it("closed before the provider's page returned: the user is told that they can pay with the coins", async () => {
  const { code } = await buyDeposit({ isReturned: false });
  const { flushPersistence } = await import('~/store/persistence');
  const { flushSlices } = await import('~/store/persistSlices');
  // Writes the state out before the restart, since the restarted app can only know of the open
  // order from what was stored.
  await Promise.all([flushPersistence(), flushSlices()]);
  await trader.restart();
  await deliver(code);
  const { RampsController } = trader.Engine.context;
  // Polling is begun afresh after the delivery, so the test doesn't depend on the timing of a poll
  // that started earlier.
  RampsController.stopOrderPolling();
  RampsController.startOrderPolling();
  await vi.waitFor(
    () => expect(notices()).toMatchObject([{ description: expect.stringMatching(/interrupted. 0\.0\d* ETH is in/) }]),
    30_000,
  );
});

it('a card payment ends as the deposit, also when the app was closed while the order was open', async () => {
  const before = await readExchange();
  const { code, id } = await buyDeposit();
  await approve(id);
  // The order code is now part of the signed transaction, which lets the deposit find its payment
  // again after the restart.
  expect(recordOf(id)).toMatchObject({ status: 'signed', nembraPay: { fiat: { orderId: code } } });
  await trader.restart();
  expect(recordOf(id)?.status).toBe('signed');
  await deliver(code);
  await vi.waitFor(() => expect(recordOf(id)?.status).toBe('confirmed'), 40_000);
  const arrived = (await readExchange()) - before;
  // At least the 50 dollars asked for must arrive. The bought coin may bring slightly more, such
  // as 50.8, but 2 dollars extra would be too much.
  expect(arrived).toBeGreaterThanOrEqual(50);
  expect(arrived).toBeLessThan(52);
  expect(JSON.stringify(notices())).not.toContain('interrupted');
});

it("a card payment also ends as the deposit if the coin comes while the provider's page is still open", async () => {
  const { code, id } = await buyDeposit({ isReturned: false });
  const { rampsQuote } = (pay().state.transactionData[id]!.quotes![0] as TransactionPayQuote<FiatQuote>).original;
  const checkout = { providerCode: rampsQuote.provider, walletAddress: trader.wallet, caipAssetId: '', rampsQuote };
  const change = (fields: object) =>
    pay().updateFiatPayment({ transactionId: id, callback: (payment) => Object.assign(payment, fields) });
  // Lists the checkout as open without setting orderId, so the payment knows of the order before
  // the page has returned.
  change({ checkouts: [{ ...checkout, orderId: code }] });
  await deliver(code);
  const { quotesLastUpdated } = pay().state.transactionData[id]!;
  // Bound before the spy replaces Date.now; otherwise the mock would call itself without end.
  const readClock = Date.now.bind(Date);
  // Puts the clock 31 seconds ahead, so that the quotes count as old and are requested again after
  // the coins have arrived.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => readClock() + 31_000);
  onTestFinished(() => clock.mockRestore());
  await vi.waitFor(() => expect(pay().state.transactionData[id]?.isLoading).toBe(true), 30_000);
  clock.mockRestore();
  // A later quotesLastUpdated shows that the refresh is complete, not merely begun.
  await vi.waitFor(
    () => expect(pay().state.transactionData[id]?.quotesLastUpdated).toBeGreaterThan(quotesLastUpdated!),
    30_000,
  );
  // The page returns only now, with the quote read before the refresh, because the order was
  // bought under that one.
  change({ orderId: code, rampsQuote });
  await approve(id);
  await vi.waitFor(() => expect(recordOf(id)?.status).toBe('confirmed'), 40_000);
});

it("takes none of the owner's other coins when the seller reports more than it has sold", async () => {
  const before = await readExchange();
  const { code, id } = await buyDeposit();
  await approve(id);
  const realFetch = globalThis.fetch;
  const exaggerate = vi.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    const response = await realFetch(input, init);
    // A Request turned into a string doesn't contain its URL, hence the separate case. Responses
    // to other requests pass through with their bodies unread.
    if (!String(input instanceof Request ? input.url : input).includes(`/orders/${code}`)) return response;
    const order = await response.json();
    // An order of 0.02 ETH is reported as 0.4 ETH.
    return Response.json({ ...order, cryptoAmount: Number(order.cryptoAmount) * 20, txHash: '' });
  });
  onTestFinished(() => exaggerate.mockRestore());
  await deliver(code);
  await vi.waitFor(() => expect(recordOf(id)?.status).toBe('confirmed'), 40_000);
  const arrived = (await readExchange()) - before;
  expect(arrived).toBeGreaterThanOrEqual(50);
  // Twenty times the order would be about 1,000 dollars, so staying below 70 shows that the
  // deposit took only what was bought.
  expect(arrived).toBeLessThan(70);
});

it("pays nothing out of the owner's coins for an order that is reported as completed and was never sent", async () => {
  const before = await readExchange();
  const { code, id } = await buyDeposit();
  await approve(id);
  const realFetch = globalThis.fetch;
  const pretend = vi.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    const response = await realFetch(input, init);
    if (!String(input instanceof Request ? input.url : input).includes(`/orders/${code}`)) return response;
    const order = await response.json();
    // deliver isn't called in this test, so no coins arrive although the response says that 0.02
    // ETH did.
    return Response.json({ ...order, status: 'COMPLETED', cryptoAmount: 0.02, txHash: '' });
  });
  onTestFinished(() => pretend.mockRestore());
  await vi.waitFor(() => expect(pretend.mock.calls.join()).toContain(`/orders/${code}`), 30_000);
  // That nothing happens can't be awaited, so the app gets six seconds after its first request for
  // the order in which a wrong payment would show.
  await new Promise((resolve) => setTimeout(resolve, 6_000));
  expect(recordOf(id)?.status).toBe('signed');
  expect(await readExchange()).toBe(before);
});

it('names the coin that was bought when its price has fallen too far', async () => {
  const { code, id } = await buyDeposit();
  await approve(id);
  // Falls after the deposit is signed and before the coins come: 0.02 ETH is then worth 40
  // dollars, less than the deposit of 50.
  await trader.control.run('prices', 'setPrice', { symbol: 'ETH', dollars: 2000 });
  await deliver(code);
  await vi.waitFor(() => expect(recordOf(id)?.status).toBe('failed'), 40_000);
  expect(recordOf(id)?.error?.message).toMatch(/The 0\.02\d* ETH are in your account/);
});
