/*
 * Runs orders, releases, claims and redemptions against a local chain and back end, and checks the
 * state of the workflows against token balances read from the chain. A test opens the programme
 * with begin, lets helpers play the user or a failing network while a payment runs, and often
 * kills and reopens the app with restart. The same wallet, chain and back end serve the whole run,
 * so amounts are compared as differences, and a half-paid order has to be ended before the next
 * test. Helpers that answer confirmations have to start before the payment that asks for them.
 */
import { type Hex, providerErrors } from '@nembra/primitives';
import type { VornOrder } from '@nembra/vorn-protocol';
import {
  type connectToChain,
  controlWorld,
  type LocalWorld,
  testWallets,
  VORN_CHAIN_ID,
  vornTokens,
} from 'local-world';
import { erc20Abi, parseEther, parseUnits } from 'viem';
import { generatePrivateKey, mnemonicToAccount } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { awaitMoment } from '~/test/awaitMoment';
import { startAppWorld } from '~/test/startAppWorld';
import type { StartedWallet } from '~/test/startWallet';
import type { VornPaymentToReview, VornWorkflows } from '.';

const wallet = testWallets.funded.addresses[0];
const { vorn, usdt, wld, zelk } = vornTokens;
/**
 * Turns a decimal amount into raw units: whole('14') is 14 followed by 18 zeros, and whole('9.9',
 * 6) is 9900000.
 */
const whole = (amount: string, decimals = 18) => parseUnits(amount, decimals);
/**
 * The least that the wallet holds when a test begins. It covers an order of 50, which takes 14 WLD
 * and 375 ZELK, but not one of 400000.
 */
const START = { [wld.address]: '1000', [zelk.address]: '100000', [vorn.address]: '100', [usdt.address]: '1000' };

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let phone: StartedWallet | undefined;
let stopApproving: (() => void) | undefined;
/**
 * Kept from before the tests spy on fetch, so that a mock can pass a request on without calling
 * itself.
 */
const send = globalThis.fetch;

const control = () => controlWorld(world.url);
/**
 * Asks the chain directly, so that a check does not rely on what the wallet believes it has paid.
 */
const balanceOf = (token: { address: Hex }, owner: Hex = wallet) =>
  chain.readContract({ address: token.address, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });
/**
 * The first import happens in beforeAll, after startAppWorld. Later calls get the modules that are
 * already loaded.
 */
const wallets = async () => ({ ...(await import('~/core/Engine')), ...(await import('~/test/startWallet')) });

beforeAll(async () => {
  ({
    world,
    chains: [chain],
  } = await startAppWorld(VORN_CHAIN_ID));
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  await wallets();
});
afterEach(async () => {
  // The timer of approve outlives its test unless it is stopped here, and would answer the
  // confirmations of the next one.
  stopApproving?.();
  vi.restoreAllMocks();
  // restoreAllMocks has also undone the silencing of the console, so it is set up again.
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  await control().setScenario('vorn', 'normal');
  await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'instant' });
  await phone?.stop();
  phone = undefined;
});
afterAll(() => world.stop());

/** Opens the programme in a registered wallet with money on the VORN chain. */
async function begin(): Promise<VornWorkflows> {
  const { startSignedInWallet } = await wallets();
  phone = await startSignedInWallet(testWallets.funded);
  const { getVornInviterPolicy, registerVornWallet, signVornMessage } = await import('~/util/vorn');
  await registerVornWallet({ wallet, policy: await getVornInviterPolicy(), signMessage: signVornMessage });
  await chain.setBalance({ address: wallet, value: parseEther('1') });
  for (const token of [wld, zelk, vorn, usdt]) {
    const wanted = whole(START[token.address]!, token.decimals);
    const held = await balanceOf(token);
    // Mints only the shortfall, as balances remain from earlier tests: a wallet with 986 WLD gets
    // 14 more. A higher balance stays as it is.
    if (held < wanted) await chain.mint({ token: token.address, to: wallet, amount: wanted - held });
  }
  return open();
}

/** Opens the programme as its screen does. */
async function open(): Promise<VornWorkflows> {
  const { Engine } = await wallets();
  const { getVornPublicConfig, toVornWalletNetwork } = await import('~/util/vorn');
  const { EngineService } = await import('~/core/EngineService');
  const { getVornWorkflows } = await import('.');
  const config = await getVornPublicConfig();
  const { NetworkController } = Engine.context;
  if (!NetworkController.getNetworkConfigurationByChainId(config.chainHex)) {
    const { addPopularNetwork } = await import('~/core/Networks');
    await addPopularNetwork(toVornWalletNetwork(config), false);
  }
  EngineService.flushState();
  const workflows = getVornWorkflows(config, wallet);
  // The tests read the order, the positions and the payments to review right after this, so the
  // first load has to be finished.
  await workflows.refresh();
  return workflows;
}

/** Confirms this many payments, and rejects the next one. */
async function rejectAfter(times: number): Promise<void> {
  // Resolves once the next confirmation is open, so the loop below finds it pending. A caller that
  // awaited this before starting the payment would wait forever.
  await approve(times);
  const { ApprovalController } = EngineHolder.context;
  for (const id of Object.keys(ApprovalController.state.pendingApprovals)) {
    ApprovalController.rejectRequest(id, providerErrors.userRejectedRequest());
  }
}

/** Confirms up to `times` payments. Resolves when the wallet asks for one more. */
function approve(times = Number.POSITIVE_INFINITY): Promise<void> {
  // A confirmation can stay pending for several rounds after it was accepted. Its id is remembered
  // so that it is neither accepted nor counted twice.
  const answered = new Set<string>();
  // Only one timer may answer at a time. If the stopped one had not resolved its promise yet, that
  // promise stays open for good.
  stopApproving?.();
  return new Promise((resolve) => {
    const timer = setInterval(() => {
      if (!EngineHolder.isRunning) return;
      const { ApprovalController } = EngineHolder.context;
      for (const id of Object.keys(ApprovalController.state.pendingApprovals).filter((one) => !answered.has(one))) {
        // With times = 0, the first confirmation ends the wait and stays open. With times = 1, the
        // first is accepted and the second stays open.
        if (answered.size >= times) {
          clearInterval(timer);
          resolve();
          return;
        }
        answered.add(id);
        // Failures are swallowed here, because the tests look for them in the state of the
        // workflows.
        ApprovalController.acceptRequest(id, undefined, { waitForResult: true }).catch(() => undefined);
      }
    }, 20);
    stopApproving = () => clearInterval(timer);
  });
}

/** Resolves when this request is sent, or has taken effect. Its sender never gets the answer. */
function cutOff(request: RegExp, when: 'before' | 'after', time = 1): Promise<void> {
  let count = 0;
  // Confirms whatever is asked, so that the flow reaches the chosen request.
  approve();
  return new Promise((resolve) => {
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
      // Only matching requests are counted, because the pattern is tested first. With time = 2,
      // the first match passes and the second is cut off.
      if (!request.test(`${init?.method} ${url} ${init?.body}`) || ++count !== time) return send(url, init);
      if (when === 'after') await send(url, init);
      resolve();
      // This promise never settles, as for an app that was killed: the sender sees neither an
      // answer nor an error, so its error handling does not run.
      return new Promise(() => undefined);
    });
  });
}

/** The next matching request takes effect, but its answer is lost. */
function loseAnswer(request: RegExp): void {
  let isLost = false;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    // The request is sent before it is judged, so its effect is in place when the sender sees a
    // failure. Only the first match fails, and a repetition gets its answer.
    const response = await send(url, init);
    if (isLost || !request.test(`${init?.method} ${url} ${init?.body}`)) return response;
    isLost = true;
    throw new TypeError('Failed to fetch');
  });
}

/** Simulates a kill of the app, and opens it again with the stored data. */
async function restart(): Promise<VornWorkflows> {
  const { Engine, startWallet } = await wallets();
  const { takeSnapshot, restoreSnapshot } = await import('~/test/phoneSnapshot');
  const { Authentication } = await import('~/core/Authentication');
  // Taken before the Engine is destroyed, so that it holds what was stored at the moment of the
  // kill.
  const left = await takeSnapshot();
  stopApproving?.();
  // Keeps afterEach from stopping a phone whose Engine is destroyed here, in case a later step
  // fails.
  phone = undefined;
  await Engine.destroyEngine();
  // Ends a mock such as that of cutOff, which would otherwise still act on the reopened app. If
  // fetch is not mocked, there is no mockRestore to call.
  vi.mocked(globalThis.fetch).mockRestore?.();
  await restoreSnapshot(left);
  phone = await startWallet();
  await Authentication.unlockWallet({ password: testWallets.funded.password });
  return open();
}

/** Pays a leg of the order from another phone with the same phrase. The returned function books the payment. */
async function payWithAnotherPhone({ id, paymentLegs }: VornOrder): Promise<() => Promise<unknown>> {
  const { attachVornOrderPayment, getVornPublicConfig, withRestoredVornSession } = await import('~/util/vorn');
  // The first leg without a booked hash is the one that is due. Once the WLD is booked, that is
  // the ZELK leg.
  const { tokenAddress, collectionAddress, amountRaw, assetId } = paymentLegs.find(({ txHash }) => !txHash)!;
  // Signed from the phrase and sent straight to the chain, so this wallet has no transaction
  // record of its own for it.
  const hash = await chain.writeContract({
    account: mnemonicToAccount(testWallets.funded.recoveryPhrase),
    address: tokenAddress as Hex,
    abi: erc20Abi,
    functionName: 'transfer',
    args: [collectionAddress as Hex, BigInt(amountRaw)],
  });
  // Booking names the transfer by its log index, which is known only after the transaction was
  // mined.
  const { logs } = await chain.waitForTransactionReceipt({ hash });
  const config = await getVornPublicConfig();
  // Booking is left to the caller, so that a test can choose its moment or leave it out.
  return () =>
    withRestoredVornSession(wallet, config.chainId, (session) =>
      attachVornOrderPayment(config, session, id, hash, logs[0]!.logIndex, {}, assetId),
    );
}

/**
 * These patterns are tested against method, URL and body, joined by spaces. The space at the end
 * of CREATE and ATTACH marks the end of the URL, so a longer path such as /orders/1/payment-tx is
 * not taken for a creation.
 */
const SEND = /eth_sendRawTransaction/;
const CREATE = /^POST \S+\/orders /;
const ATTACH = /^POST \S+\/payment-tx /;

describe('an order', () => {
  // Each case stops the first run at a later step than the one before. The two confirmation cases
  // leave a request open, since approve resolves without answering it.
  it.each<[string, () => Promise<void>]>([
    ['before its creation', () => cutOff(CREATE, 'before')],
    ['after its creation', () => cutOff(CREATE, 'after')],
    ['on the first confirmation', () => approve(0)],
    ['right after the first payment was sent', () => cutOff(SEND, 'after')],
    ['before the first payment is booked', () => cutOff(ATTACH, 'before')],
    ['after the first payment was booked', () => cutOff(ATTACH, 'after')],
    ['on the second confirmation', () => approve(1)],
    ['right after the second payment was sent', () => cutOff(SEND, 'after', 2)],
    ['before the second payment is booked', () => cutOff(ATTACH, 'before', 2)],
  ])('is paid once and booked once when the app is killed %s', async (_, waitForTheEnd) => {
    let workflows = await begin();
    const before = await Promise.all([balanceOf(wld), balanceOf(zelk)]);
    const positions = workflows.state.positions!.length;
    await workflows.quoteOrder('50', 'WLD_ZELK');
    const end = waitForTheEnd();
    // payOrder cannot simply be awaited, because it may hang when a request is cut off or a
    // confirmation stays open.
    await awaitMoment(end, workflows.payOrder(), () => workflows.state.error);

    workflows = await restart();
    approve();
    // If the app was killed before the order existed, there may be nothing to resume, and a new
    // quote is needed.
    if (!workflows.state.order) await workflows.quoteOrder('50', 'WLD_ZELK');
    // The restart may already have booked the last payment and completed the order, and then
    // nothing is left to pay.
    if (workflows.state.order?.status !== 'COMPLETED') await workflows.payOrder();
    expect(workflows.state).toMatchObject({ error: undefined, order: { status: 'COMPLETED' }, paymentsToReview: [] });
    expect(workflows.state.positions).toHaveLength(positions + 1);
    const after = await Promise.all([balanceOf(wld), balanceOf(zelk)]);
    // This is one payment of each leg. A repeated WLD payment would make it 28, a repeated ZELK
    // payment 750.
    expect(after.map((amount, index) => before[index]! - amount)).toEqual([whole('14'), whole('375')]);
  });

  it.each([
    { name: 'WLD and VORN', mode: 'WLD_VORN', scenario: 'normal', paid: [wld, vorn], amounts: ['14', '30'] },
    { name: 'USDT alone', mode: undefined, scenario: 'usdt-only', paid: [usdt], amounts: ['50'] },
  ])('is paid in $name', async ({ mode, scenario, paid, amounts }) => {
    await begin();
    await control().setScenario('vorn', scenario);
    // The wallet was registered under the normal scenario. Opening again reads the configuration
    // under the chosen one.
    const workflows = await open();
    const before = await Promise.all(paid.map((token) => balanceOf(token)));
    approve();
    await workflows.quoteOrder('50', mode);
    await workflows.payOrder();
    expect(workflows.state).toMatchObject({ error: undefined, order: { status: 'COMPLETED' } });
    const after = await Promise.all(paid.map((token) => balanceOf(token)));
    // Each amount is scaled by its own token's decimals: 50 USDT with 6 decimals is 50000000,
    // while 14 WLD has 18 zeros.
    expect(after.map((amount, index) => before[index]! - amount)).toEqual(
      amounts.map((amount, index) => whole(amount, paid[index]!.decimals)),
    );
  });

  it('is not created before the wallet knows what is in progress', async () => {
    let workflows = await begin();
    await workflows.quoteOrder('50', 'WLD_ZELK');
    // Pays the WLD and refuses the ZELK, which leaves a half-paid order. It is not awaited,
    // because it resolves only when payOrder asks for the second confirmation.
    rejectAfter(1);
    await workflows.payOrder();
    // Only the requests for orders fail, so the wallet opens without learning that one is half
    // paid.
    await control().setScenario('vorn', 'failing', { only: '/orders' });
    workflows = await restart();
    expect(workflows.state).toMatchObject({ isLoaded: false, errorSource: 'load' });
    await workflows.quoteOrder('60');
    // A quote at this point could lead to a second order beside the half-paid one.
    expect(workflows.state.orderQuote).toBeUndefined();

    // An order that was set aside for another one can still be paid completely.
    await control().setScenario('vorn', 'normal');
    await workflows.quoteOrder('60');
    await workflows.refresh();
    const [payment] = workflows.state.paymentsToReview;
    expect(payment).toMatchObject({ status: 'WAITING_PAYMENT', terms: { assetId: 'WLD' } });
    approve();
    await workflows.resumeOrder(payment!.orderId);
    expect(workflows.state).toMatchObject({
      order: { id: payment!.orderId, status: 'COMPLETED' },
      paymentsToReview: [],
    });
  });

  it('that was begun on another phone is completed on this one', async () => {
    let workflows = await begin();
    const before = await balanceOf(wld);
    await workflows.quoteOrder('50', 'WLD_ZELK');
    rejectAfter(1);
    await workflows.payOrder();
    const { id } = workflows.state.order!;
    const { fastStorage } = await import('~/platform/fast-storage');
    // Removes this phone's record before restart takes its snapshot. The order then has to be
    // recovered without it, as on a phone that did not begin it.
    for (const key of fastStorage.keys().filter((one) => one.startsWith('VORN_WORKFLOWS'))) fastStorage.remove(key);
    workflows = await restart();
    expect(workflows.state.order).toMatchObject({ id, paymentStatus: 'PARTIAL' });
    approve();
    await workflows.payOrder();
    expect(workflows.state).toMatchObject({ error: undefined, order: { id, status: 'COMPLETED' } });
    // The WLD was paid before the record was removed. A difference of 28 would mean that it was
    // paid again.
    expect(before - (await balanceOf(wld))).toBe(whole('14'));
  });

  it('continues with the second payment after a refusal, and is not created twice by two presses', async () => {
    const workflows = await begin();
    const before = await balanceOf(wld);
    await workflows.quoteOrder('50', 'WLD_ZELK');
    rejectAfter(1);
    // The second press comes before the first has finished anything, so it could create and pay an
    // order of its own if nothing held it back.
    await Promise.all([workflows.payOrder(), workflows.payOrder()]);
    expect(workflows.state).toMatchObject({
      error: { code: 'USER_REJECTED' },
      order: { status: 'WAITING_PAYMENT', paymentStatus: 'PARTIAL' },
    });
    // With the WLD paid, cancelling has to be refused, or the order would be dropped together with
    // that money.
    await workflows.cancelOrder();
    expect(workflows.state.error?.message).toBe('The current order has been paid');
    approve();
    await Promise.all([workflows.payOrder(), workflows.payOrder()]);
    expect(workflows.state.order?.status).toBe('COMPLETED');
    expect(before - (await balanceOf(wld))).toBe(whole('14'));
  });

  it('that cannot be paid completely is not created, and an unpaid one can be cancelled', async () => {
    const workflows = await begin();
    // At 14 WLD for 50, this would take 112000 WLD. The balance is checked before the order is
    // created, so no order is left behind.
    await workflows.quoteOrder('400000', 'WLD_ZELK');
    await workflows.payOrder();
    expect(workflows.state).toMatchObject({ error: { code: 'INSUFFICIENT_TOKEN_BALANCE' }, order: undefined });
    await workflows.quoteOrder('50', 'WLD_ZELK');
    // Refuses the very first confirmation. The order then exists with nothing paid, and unlike a
    // half-paid one it can be cancelled.
    rejectAfter(0);
    await workflows.payOrder();
    expect(workflows.state.order?.status).toBe('WAITING_PAYMENT');
    await workflows.quoteOrder('60');
    expect(workflows.state.error?.message).toBe('An active settlement must finish before a new order');
    await workflows.cancelOrder();
    expect(workflows.state).toMatchObject({ error: undefined, order: undefined });
    await workflows.quoteOrder('60');
    expect(workflows.state.orderQuote).toMatchObject({ amountUsdt: '60000000' });
  });

  it.each(['speedUpTransaction', 'stopTransaction'] as const)('follows a payment after %s', async (replace) => {
    const workflows = await begin();
    const before = await balanceOf(wld);
    // Without new blocks the payment stays pending, which it must be to be replaced.
    await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'manual' });
    await workflows.quoteOrder('50', 'WLD_ZELK');
    approve();
    const payment = workflows.payOrder();
    await vi.waitFor(() => expect(workflows.state.hasPendingOrderTransaction).toBe(true), 30_000);
    const { TransactionController } = EngineHolder.context;
    // The last record is the payment that was just sent.
    const { id } = TransactionController.state.transactions.at(-1)!;
    await TransactionController[replace](id);
    await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'instant' });
    await payment;
    // A sped-up payment makes the same transfer under a new hash, so payOrder runs on to the end.
    // A stopped one moves no tokens, and the order waits until payOrder is called again.
    const isPaid = replace === 'speedUpTransaction';
    expect(workflows.state.order?.status).toBe(isPaid ? 'COMPLETED' : 'WAITING_PAYMENT');
    if (!isPaid) await workflows.payOrder();
    expect(workflows.state.order?.status).toBe('COMPLETED');
    expect(before - (await balanceOf(wld))).toBe(whole('14'));
  });

  it.each(['speedUpTransaction', 'stopTransaction'] as const)('knows after a restart what %s did', async (replace) => {
    let workflows = await begin();
    await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'manual' });
    await workflows.quoteOrder('50', 'WLD_ZELK');
    approve();
    // Not awaited, because no block is mined and the app is killed before the payment can end.
    workflows.payOrder();
    await vi.waitFor(() => expect(workflows.state.orderPayments).toHaveProperty('WLD'), 30_000);
    const { txHash } = workflows.state.orderPayments.WLD!;
    workflows = await restart();
    expect(workflows.state).toMatchObject({ hasPendingOrderTransaction: true, orderPayments: { WLD: { txHash } } });

    const { TransactionController } = EngineHolder.context;
    // The restart has made a new TransactionController, so the record is found by the hash that
    // was noted before the kill.
    const { id } = TransactionController.state.transactions.find(({ hash }) => hash === txHash)!;
    await TransactionController[replace](id);
    await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'instant' });
    // Waits until the replacement is mined, so that the refresh below meets an outcome and not a
    // pending transaction.
    const isConfirmed = () => TransactionController.state.transactions.some(({ status }) => status === 'confirmed');
    await vi.waitFor(() => expect(isConfirmed()).toBe(true), 30_000);
    await workflows.refresh();
    const [leg] = workflows.state.order!.paymentLegs;
    // A stopped payment must leave nothing behind in the order, so that the leg can be paid again.
    // A sped-up one is booked under the hash of its replacement, which differs from the noted one.
    if (replace === 'stopTransaction') {
      expect(workflows.state).toMatchObject({ orderPayments: {}, hasPendingOrderTransaction: false });
      expect(leg!.txHash).toBeUndefined();
    } else {
      expect(leg).toMatchObject({ status: 'PAID' });
      expect(leg!.txHash).not.toBe(txHash);
    }
    // If it stayed half paid, the next test's wallet would resume it.
    await control().run('vorn', 'expire', { id: workflows.state.order!.id });
  });

  it('that ends half paid keeps the payment visible until it is refunded', async () => {
    let workflows = await begin();
    await workflows.quoteOrder('50', 'WLD_ZELK');
    rejectAfter(1);
    await workflows.payOrder();
    const { id, paymentLegs } = workflows.state.order!;
    await control().run('vorn', 'expire', { id });
    await workflows.refresh();
    expect(workflows.state.expiredOrderPaymentTxHash).toBe(paymentLegs[0]!.txHash);
    // Even an expired order blocks a new one while it is the current order and holds a payment.
    await workflows.quoteOrder('60');
    expect(workflows.state.error?.message).toContain('must finish');
    // Clearing makes room for a new order and moves the payment to the review list. There it
    // survives a restart, and leaves only with the refund.
    await workflows.clearSettlement();
    const review = [{ orderId: id, status: 'EXPIRED', txHash: paymentLegs[0]!.txHash }];
    expect(workflows.state).toMatchObject({ order: undefined, paymentsToReview: review });
    workflows = await restart();
    expect(workflows.state.paymentsToReview).toMatchObject(review);
    await control().run('vorn', 'refund', { id });
    await workflows.refresh();
    expect(workflows.state.paymentsToReview).toEqual([]);
  });

  it('is booked once the wallet has signed in again, and an unreadable old one does not block it', async () => {
    let isRefused = false;
    // Set up before begin, so that the first load already meets the unreadable order.
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
      // Turns true with the first booking and stays so. It is set before the answer is chosen, so
      // it already counts for that booking.
      isRefused ||= ATTACH.test(`${init?.method} ${url} ${init?.body}`);
      // The entry has an id and nothing else. This comes before the refusal below, so the list is
      // answered even after the session has ended.
      if (/\/orders\?/.test(String(url))) return Response.json({ data: [{ id: 'old' }], hasMore: false });
      // The refresh of the session is refused too, so the wallet cannot renew it and has to sign
      // in again.
      return isRefused && /\/(orders|auth\/refresh)/.test(String(url))
        ? new Response('{}', { status: 401 })
        : send(url, init);
    });
    const workflows = await begin();
    await workflows.quoteOrder('50', 'WLD_ZELK');
    rejectAfter(1);
    await workflows.payOrder();
    expect(workflows.state).toMatchObject({ errorSource: 'load', hasPendingOrderTransaction: true });
    vi.mocked(globalThis.fetch).mockRestore();
    const { getVornInviterPolicy, signInVornWalletAgain, signVornMessage } = await import('~/util/vorn');
    await signInVornWalletAgain({ wallet, policy: await getVornInviterPolicy(), signMessage: signVornMessage });
    // Books the payment that was sent before the session ended. PARTIAL shows that the back end
    // now counts it.
    await workflows.lookAgain();
    expect(workflows.state).toMatchObject({ error: undefined, order: { paymentStatus: 'PARTIAL' } });
    // If it stayed half paid, the next test's wallet would resume it.
    await control().run('vorn', 'expire', { id: workflows.state.order!.id });
  });

  it('that ends while its payment is pending gets a refund, also when it was set aside', async () => {
    let workflows = await begin();
    const before = await balanceOf(wld);
    await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'manual' });
    await workflows.quoteOrder('50', 'WLD_ZELK');
    approve(1);
    workflows.payOrder();
    // From here on the payment is sent and noted, but not mined.
    await vi.waitFor(() => expect(workflows.state.orderPayments).toHaveProperty('WLD'), 30_000);
    workflows = await restart();
    const { id } = workflows.state.order!;
    await workflows.clearSettlement();
    // The order expires first and the payment is mined afterwards, so the WLD arrives for an order
    // that has already ended.
    await control().run('vorn', 'expire', { id });
    await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'instant' });
    await vi.waitFor(async () => expect(before - (await balanceOf(wld))).toBe(whole('14')), 30_000);
    await workflows.refresh();
    expect(workflows.state.paymentsToReview).toMatchObject([{ orderId: id, status: 'EXPIRED' }]);
    await control().run('vorn', 'refund', { id });
    await workflows.refresh();
    expect(workflows.state.paymentsToReview).toEqual([]);
    // The balance was read before the payment, so equality means that the full 14 WLD came back.
    expect(await balanceOf(wld)).toBe(before);
  });

  it('that ends during the first payment is not paid any further', async () => {
    const workflows = await begin();
    const before = await balanceOf(zelk);
    await workflows.quoteOrder('50', 'WLD_ZELK');
    approve();
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
      // The booking that names WLD belongs to the first leg. The order expires just before that
      // booking reaches the back end, so the wallet must notice it before it asks for the ZELK.
      const isFirst = ATTACH.test(`${init?.method} ${url} ${init?.body}`) && String(init?.body).includes('WLD');
      if (isFirst) await control().run('vorn', 'expire', { id: workflows.state.order!.id });
      return send(url, init);
    });
    await workflows.payOrder();
    expect(workflows.state).toMatchObject({ order: { status: 'EXPIRED' }, errorScope: 'order' });
    expect(workflows.state.expiredOrderPaymentTxHash).toBeDefined();
    expect(await balanceOf(zelk)).toBe(before);
  });

  it.each<[string, (order: VornOrder) => Promise<unknown>]>([
    ['runs out', ({ id }) => control().run('vorn', 'expire', { id })],
    ['is paid with another phone', async (order) => (await payWithAnotherPhone(order))()],
  ])('that %s while its confirmation is open is not paid', async (_, happen) => {
    const workflows = await begin();
    await workflows.quoteOrder('50', 'WLD_ZELK');
    // Resolves when the confirmation is open and leaves it open, so that the order can change
    // behind it.
    const isAsked = approve(0);
    const payment = workflows.payOrder();
    await isAsked;
    await happen(workflows.state.order!);
    // Read after the event, because the other phone pays from the same account, and its 14 WLD
    // must not count as a payment by this wallet.
    const before = await balanceOf(wld);
    // Accepts the confirmation that is still open. Only a check made after the user's consent can
    // notice what has changed since.
    approve();
    await payment;
    expect(workflows.state.error).toMatchObject({ name: 'NoLongerDueError' });
    expect(await balanceOf(wld)).toBe(before);
    await control().run('vorn', 'expire', { id: workflows.state.order!.id });
  });

  it('is paid once if another phone has just paid, and books this during the last check', async () => {
    const workflows = await begin();
    const before = await balanceOf(wld);
    await workflows.quoteOrder('50', 'WLD_ZELK');
    const isAsked = approve(0);
    // Resolves when the wallet has the answer to its first search of the chain's logs, which is
    // still without the other payment.
    const hasLooked = new Promise<void>((resolve) => {
      vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
        const answer = await send(url, init);
        if (String(init?.body).includes('eth_getLogs')) resolve();
        return answer;
      });
    });
    const payment = workflows.payOrder();
    // The first check runs while the confirmation opens, and must not be the one that notices the payment.
    await Promise.all([isAsked, hasLooked]);
    const order = workflows.state.order!;
    let others: ReturnType<typeof payWithAnotherPhone> | undefined;
    let booking: Promise<unknown> | undefined;
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
      // The wallet needs the transaction count to send its payment. Holding back the answer until
      // the other phone's transfer is mined places that transfer after the first check. The
      // pattern must not match requests of payWithAnotherPhone itself, which would then wait for
      // their own end.
      if (/\/v3\/.*eth_getTransactionCount/.test(`${url} ${init?.body}`)) {
        others ??= payWithAnotherPhone(order);
        await others;
      }
      // The answer is fetched before the other payment is booked and handed over afterwards. The
      // wallet therefore reads the leg as unpaid, although the back end knows better by then.
      const answer = await send(url, init);
      if (others && String(url).endsWith(`/orders/${order.id}`)) {
        booking ??= others.then((book) => book());
        await booking;
      }
      return answer;
    });
    approve();
    await payment;
    // These 14 WLD are the other phone's payment. One more by this wallet would make it 28.
    expect(before - (await balanceOf(wld))).toBe(whole('14'));
    expect(workflows.state.error).toMatchObject({ name: 'NoLongerDueError' });
    await control().run('vorn', 'expire', { id: order.id });
  });

  it('whose last payment another phone has made but not booked is booked here and not paid again', async () => {
    const workflows = await begin();
    const before = await balanceOf(zelk);
    await workflows.quoteOrder('50', 'WLD_ZELK');
    rejectAfter(1);
    await workflows.payOrder();
    // The returned booking function is not called, so the transfer is on the chain but unknown to
    // the back end.
    await payWithAnotherPhone(workflows.state.order!);
    approve();
    await workflows.payOrder();
    expect(workflows.state).toMatchObject({ error: undefined, order: { status: 'COMPLETED' } });
    // The other phone has paid these 375. A difference of 750 would mean that payOrder paid again
    // instead of finding that transfer.
    expect(before - (await balanceOf(zelk))).toBe(whole('375'));
  });

  it('explains that a payment was refused, until it is accepted', async () => {
    const workflows = await begin();
    await workflows.quoteOrder('50', 'WLD_ZELK');
    rejectAfter(1);
    // Only the booking is refused. The transfer itself goes through, so the WLD is gone while the
    // order does not count it.
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) =>
      ATTACH.test(`${init?.method} ${url} ${init?.body}`) ? new Response('{}', { status: 422 }) : send(url, init),
    );
    await workflows.payOrder();
    expect(workflows.state.orderPayments).toMatchObject({ WLD: { isRefused: true } });
    await workflows.clearSettlement();
    expect(workflows.state.paymentsToReview).toMatchObject([{ isRefused: true }]);
    vi.mocked(globalThis.fetch).mockRestore();
    // Without the mock the booking is accepted, which clears the mark even though the order was
    // set aside.
    await workflows.refresh();
    const [{ orderId, isRefused }] = workflows.state.paymentsToReview as [VornPaymentToReview];
    expect(isRefused).toBe(false);
    // If it stayed half paid, the next test's wallet would resume it.
    await control().run('vorn', 'expire', { id: orderId });
  });

  it('is not paid on other terms than the user agreed to', async () => {
    let workflows = await begin();
    await workflows.quoteOrder('50', 'WLD_ZELK');
    // Changed after the quote, so the order that is created differs from what the user saw.
    await control().setScenario('vorn', 'changed-terms');
    approve();
    await workflows.payOrder();
    expect(workflows.state.error?.message).toBe('VORN order does not match quote');
    // No record exists at all, so the payment was stopped before a transaction was made and not
    // merely before its confirmation.
    expect(EngineHolder.context.TransactionController.state.transactions).toEqual([]);
    await control().setScenario('vorn', 'wrong-code');
    workflows = await open();
    await workflows.payOrder();
    expect(workflows.state.error?.message).toContain('does not match backend');
  });
});

describe('for another account, or while the wallet is locked', () => {
  // Each entry leaves the wallet and returns the function that undoes this.
  const away = {
    'the account is switched': async () => {
      const { AccountTreeController, KeyringController } = EngineHolder.context;
      const own = AccountTreeController.getSelectedAccountGroup() as `${string}/${string}`;
      await KeyringController.importAccountWithStrategy('privateKey', [generatePrivateKey()]);
      const other = Object.values(AccountTreeController.state.accountTree.wallets)
        .flatMap(({ groups }) => Object.keys(groups))
        .find((id) => id !== own);
      AccountTreeController.setSelectedAccountGroup(other as typeof own);
      return async () => AccountTreeController.setSelectedAccountGroup(own);
    },
    'the wallet is locked': async () => {
      const { Authentication } = await import('~/core/Authentication');
      await EngineHolder.context.KeyringController.setLocked();
      return () => Authentication.unlockWallet({ password: testWallets.funded.password });
    },
  };

  it.each(Object.entries(away))('nothing is paid when %s between two payments', async (_, leave) => {
    const { EngineService } = await import('~/core/EngineService');
    const workflows = await begin();
    const before = await balanceOf(zelk);
    await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'manual' });
    await workflows.quoteOrder('50', 'WLD_ZELK');
    // Accepts the WLD payment alone. A request for the ZELK would stay in pendingApprovals, where
    // the check below would find it.
    approve(1);
    const payment = workflows.payOrder();
    await vi.waitFor(() => expect(workflows.state.hasPendingOrderTransaction).toBe(true), 30_000);
    const comeBack = await leave();
    // The selected account is read from the Redux store and not from the Engine, so the change has
    // to get there before the payment goes on.
    EngineService.flushState();
    await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'instant' });
    // The first payment is mined while the wallet is away. The call has to end without an error,
    // because leaving is not a failure of the order.
    await payment;
    expect(EngineHolder.context.ApprovalController.state.pendingApprovals).toEqual({});
    expect(workflows.state).toMatchObject({ error: undefined, action: undefined });

    await comeBack();
    EngineService.flushState();
    await workflows.refresh();
    expect(workflows.state.order?.paymentStatus).toBe('PARTIAL');
    approve();
    await workflows.payOrder();
    expect(workflows.state.order?.status).toBe('COMPLETED');
    expect(before - (await balanceOf(zelk))).toBe(whole('375'));
  });
});

it('releases and claims once, also when the answers are lost', async () => {
  const workflows = await begin();
  approve();
  // The back end creates the order, but the wallet sees a failed request. Trying again must lead
  // to one order and not to two.
  loseAnswer(CREATE);
  await workflows.quoteOrder('50', 'WLD_ZELK');
  await workflows.payOrder();
  expect(workflows.state.order?.status).toBe('COMPLETED');
  const position = workflows.state.positions!.find(({ orderId }) => orderId === workflows.state.order!.id)!;
  const before = await balanceOf(vorn);
  loseAnswer(/\/release /);
  await workflows.releasePosition(position.id, '10');
  expect(workflows.state).toMatchObject({ error: undefined, release: { status: 'RELEASED' } });
  expect((await balanceOf(vorn)) - before).toBe(whole('10'));
  // The same amount once more is a new release and not a repetition of the one whose answer was
  // lost, so the total becomes 20.
  await workflows.releasePosition(position.id, '10');
  expect((await balanceOf(vorn)) - before).toBe(whole('20'));
  await workflows.releasePosition(position.id, '90');
  expect(workflows.state.error?.message).toBe('Release amount exceeds available VORN rights');

  await control().run('vorn', 'creditPoints', { wallet, points: '40' });
  await workflows.refresh();
  await workflows.quoteClaim('30');
  loseAnswer(/\/claims /);
  await workflows.confirmClaim();
  expect(workflows.state).toMatchObject({ error: undefined, points: { available: String(whole('10')) } });
  // The releases gave 20 VORN and the 30 points gave 3. Of the 40 points, 10 remain.
  expect((await balanceOf(vorn)) - before).toBe(whole('23'));
  await control().setScenario('vorn', 'permit');
  await workflows.quoteClaim('5');
  expect(workflows.state.claimQuote).toBeUndefined();
});

const DEPOSIT = /^POST \S+\/deposit-tx /;
const REDEEM = /^POST \S+\/redemptions /;

describe('a redemption', () => {
  // The kill points follow those of an order, but there is only one payment to make.
  it.each<[string, () => Promise<void>]>([
    ['before its creation', () => cutOff(REDEEM, 'before')],
    ['after its creation', () => cutOff(REDEEM, 'after')],
    ['on the confirmation', () => approve(0)],
    ['right after the VORN was sent', () => cutOff(SEND, 'after')],
    ['before the VORN is booked', () => cutOff(DEPOSIT, 'before')],
    ['after the VORN was booked', () => cutOff(DEPOSIT, 'after')],
  ])('is paid in once and paid out once when the app is killed %s', async (_, waitForTheEnd) => {
    let workflows = await begin();
    const before = await Promise.all([balanceOf(vorn), balanceOf(usdt)]);
    await workflows.quoteRedemption('20');
    const end = waitForTheEnd();
    await awaitMoment(end, workflows.payRedemption(), () => workflows.state.error);

    workflows = await restart();
    approve();
    if (workflows.state.redemption?.status !== 'U_CONFIRMED') await workflows.payRedemption();
    expect(workflows.state).toMatchObject({ error: undefined, redemption: { status: 'U_CONFIRMED' } });
    const after = await Promise.all([balanceOf(vorn), balanceOf(usdt)]);
    // A repeated deposit would take 40 VORN, and a repeated payout would give 19.8 USDT.
    expect([before[0]! - after[0]!, after[1]! - before[1]!]).toEqual([whole('20'), whole('9.9', 6)]);
    const { id, payoutTxHash } = workflows.state.redemption!;
    // The caller names the settlement that it has shown. If the payout hash differs, nothing is
    // cleared, so a result that the user has not seen is not lost.
    expect(await workflows.clearSettlement('redemption', { id, payoutTxHash: `0x${'1'.repeat(64)}` })).toBe(false);
    expect(await workflows.clearSettlement('redemption', { id, payoutTxHash: payoutTxHash! })).toBe(true);
    expect(workflows.state).toMatchObject({ redemption: undefined, redemptionLockedAmount: undefined });
  });

  it('that is unpaid can be cancelled', async () => {
    const workflows = await begin();
    await workflows.quoteRedemption('20');
    rejectAfter(0);
    await workflows.payRedemption();
    expect(workflows.state).toMatchObject({
      error: { code: 'USER_REJECTED' },
      redemption: { status: 'WAITING_VORN' },
      redemptionLockedAmount: String(whole('20')),
    });
    // No VORN was sent, so clearing is enough to unlock the 20 and allow a new quote.
    expect(await workflows.clearSettlement('redemption')).toBe(true);
    await workflows.quoteRedemption('30');
    expect(workflows.state).toMatchObject({ error: undefined, redemptionQuote: { vornAmount: String(whole('30')) } });
  });

  it('can be cleared at the moment when its payment ends paid out', async () => {
    const workflows = await begin();
    const cleared = new Promise<boolean>((resolve) => {
      // Clears within the first notification that shows the payout with no action running, which
      // can come before payRedemption has returned.
      const stop = workflows.subscribe(() => {
        const { action, redemption } = workflows.state;
        if (action || redemption?.status !== 'U_CONFIRMED') return;
        // Unsubscribes first, because clearing changes the state and would call this listener
        // again.
        stop();
        resolve(workflows.clearSettlement('redemption'));
      });
    });
    approve();
    await workflows.payRedemption('20');
    expect(await cleared).toBe(true);
    expect(workflows.state.redemption).toBeUndefined();
  });

  it('that expires while its confirmation is open takes no VORN, and can be cancelled', async () => {
    const workflows = await begin();
    const before = await balanceOf(vorn);
    await workflows.quoteRedemption('20');
    const isAsked = approve(0);
    const payment = workflows.payRedemption();
    await isAsked;
    // The redemption expires behind the open confirmation, so accepting it afterwards must not
    // send the VORN.
    await control().run('vorn', 'expire', { id: workflows.state.redemption!.id });
    approve();
    await payment;
    expect(workflows.state).toMatchObject({ error: { code: 'ended' }, redemption: { status: 'EXPIRED' } });
    expect(await balanceOf(vorn)).toBe(before);
    expect(await workflows.clearSettlement('redemption')).toBe(true);
  });

  it('that ends while its VORN is pending is kept until the VORN is refunded', async () => {
    let workflows = await begin();
    const before = await balanceOf(vorn);
    await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'manual' });
    await workflows.quoteRedemption('20');
    approve();
    workflows.payRedemption();
    await vi.waitFor(() => expect(workflows.state.hasPendingRedemptionTransaction).toBe(true), 30_000);
    workflows = await restart();
    await control().run('vorn', 'expire', { id: workflows.state.redemption!.id });
    await workflows.refresh();
    expect(workflows.state.redemption?.status).toBe('EXPIRED');
    // If the redemption could be cleared now, the wallet would lose track of VORN that is still on
    // its way.
    await expect(workflows.clearSettlement('redemption')).rejects.toThrow('must be recovered before clearing');
    await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'instant' });
    // Refreshes on every try, so that the wallet can pick up the mined deposit and then the
    // refund.
    await vi.waitFor(async () => {
      await workflows.refresh();
      expect(workflows.state.redemption?.status).toBe('REFUNDED');
    }, 30_000);
    expect(await balanceOf(vorn)).toBe(before);
    expect(await workflows.clearSettlement('redemption')).toBe(true);
  });

  it('is not paid on other terms than were signed, and its amount is locked only until it is cleared', async () => {
    const workflows = await begin();
    const before = await balanceOf(vorn);
    approve();
    await workflows.quoteRedemption('20');
    await control().setScenario('vorn', 'changed-terms');
    await workflows.payRedemption();
    expect(workflows.state).toMatchObject({ redemptionLockedAmount: String(whole('20')), errorScope: 'redemption' });
    // A second press must not pay either, because the terms are still not those that were signed.
    await workflows.payRedemption();
    expect(await balanceOf(vorn)).toBe(before);
    await workflows.clearSettlement('redemption');
    await control().setScenario('vorn', 'normal');
    // The call names 15 USDT, but the quote nets 14.85. It therefore ends with that quote for the
    // user to see, and the next call makes the payment.
    await workflows.payRedemption('30', whole('15', 6));
    expect(workflows.state).toMatchObject({ redemptionQuote: { netUsdt: String(whole('14.85', 6)) } });
    await workflows.payRedemption();
    expect(workflows.state.redemption?.status).toBe('U_CONFIRMED');
    // Only the redemption of 30 has taken VORN. If the one of 20 had been paid as well, the
    // difference would be 50.
    expect(before - (await balanceOf(vorn))).toBe(whole('30'));
  });
});
