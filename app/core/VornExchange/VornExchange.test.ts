/*
 * Runs purchases of VORN for USDT from end to end, with a started wallet against one local world
 * that supplies the chain and the back end. Two routes are covered: a direct exchange, where a
 * quote is followed by an approval and a purchase transaction, and, in the no-exchange scenario, a
 * purchase recorded at the back end and then paid. A signed-in, registered wallet is started
 * before each test; the test calls open with a list of answers, drives the exchange and checks its
 * state and the balances on chain. A timer takes the answers from a shared list, so their order
 * must match the order in which the wallet asks. The chain lives as long as the whole run, so
 * balances are compared with a reading taken inside the same test.
 */
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import {
  compileContract,
  type connectToChain,
  controlWorld,
  type LocalWorld,
  testWallets,
  VORN_CHAIN_ID,
  vornPlaces,
  vornTokens,
} from 'local-world';
import { encodeFunctionData, erc20Abi, parseEther, parseUnits } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { startAppWorld } from '~/test/startAppWorld';
import { doBeforeSending } from '~/test/startVornPhone';
import type { StartedWallet } from '~/test/startWallet';

const wallet = testWallets.funded.addresses[0];
const { vorn, usdt } = vornTokens;
/**
 * The payment token is counted with 6 decimals and the bought token with 18, so dollars('250') is
 * 250000000n while tokens('495') is 495 followed by 18 zeros. Mixing up the two helpers gives
 * amounts that are wrong by a factor of 10 ** 12.
 */
const dollars = (amount: string) => parseUnits(amount, 6);
const tokens = (amount: string) => parseUnits(amount, 18);

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let phone: StartedWallet;
/** A function changes the transaction before it is confirmed. */
let answers: ('yes' | 'no' | 'later' | ((id: string) => void))[];
/**
 * Starts as a function that does nothing, because open and afterEach call it even when no timer
 * has been started yet.
 */
let stopAnswering = () => {};

const play = (scenario: string) => controlWorld(world.url).setScenario('vorn', scenario);
/**
 * Reads both balances from the chain rather than from the exchange's state, so a test can tell
 * what was really paid and received.
 */
const holds = async () => {
  const read = (address: `0x${string}`) =>
    chain.readContract({ address, abi: erc20Abi, functionName: 'balanceOf', args: [wallet] });
  return { usdt: await read(usdt.address), vorn: await read(vorn.address) };
};

/**
 * An exchange whose quote looks normal but whose buyVORN pulls the payment and transfers no tokens
 * back. The factor 2 * 10 ** 12 gives two tokens per dollar and bridges 6 to 18 decimals: 50
 * dollars is 50000000, which becomes 100 * 10 ** 18. The fee is zero, so the net amount equals the
 * gross amount.
 */
const GREEDY_EXCHANGE = `import "Token.sol";
contract Greedy {
  Token public paymentToken;
  Token public vornToken;
  constructor(Token paymentToken_, Token vornToken_) { paymentToken = paymentToken_; vornToken = vornToken_; }
  function tradingPaused() external pure returns (bool) { return false; }
  function grossVornFor(uint256 amount) external pure returns (uint256) { return amount * 2 * 10 ** 12; }
  function feeVornFor(uint256) external pure returns (uint256) { return 0; }
  function buyVORN(uint256 amount, uint256, address, uint256) external {
    paymentToken.transferFrom(msg.sender, address(this), amount);
  }
}`;

const isPurchase = ({ type }: TransactionMeta) => type === TransactionType.contractInteraction;
/**
 * An unapproved transaction is still waiting for its confirmation, whereas one with a hash has
 * been sent. The test that kills the app uses these two checks to pick its moment.
 */
const isAskedPurchase = (one: TransactionMeta) => isPurchase(one) && one.status === TransactionStatus.unapproved;
const isSentPurchase = (one: TransactionMeta) => isPurchase(one) && one.hash !== undefined;
const readAllowance = () => {
  const args = [wallet, vornPlaces.exchange] as const;
  return chain.readContract({ address: usdt.address, abi: erc20Abi, functionName: 'allowance', args });
};

beforeAll(async () => {
  ({
    world,
    chains: [chain],
  } = await startAppWorld(VORN_CHAIN_ID));
  // Minted once for all tests, so the purchases here together must stay below 1000 dollars. The
  // coins set on the next line pay for gas.
  await chain.mint({ token: usdt.address, to: wallet, amount: dollars('1000') });
  await chain.setBalance({ address: wallet, value: parseEther('1') });
});
afterAll(() => world.stop());

beforeEach(async () => {
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  const { startSignedInWallet } = await import('~/test/startWallet');
  phone = await startSignedInWallet(testWallets.funded);
  const { getVornInviterPolicy, registerVornWallet, signVornMessage } = await import('~/util/vorn');
  await registerVornWallet({ wallet, policy: await getVornInviterPolicy(), signMessage: signVornMessage });
});
// The timer is stopped before the wallet, so that no tick reaches for an engine that is shutting
// down. The scenario is set back because the world is shared, and the next test would otherwise
// start in the one chosen here.
afterEach(async () => {
  stopAnswering();
  await play('normal');
  await phone.stop();
});

/** Opens the exchange with the programme's configuration, and answers its confirmations in this order. */
async function open(given: typeof answers) {
  const [{ Engine }, { EngineService }, { getVornPublicConfig }, { connectVornNetwork }, { getVornDirectExchange }] =
    await Promise.all([
      import('~/core/Engine'),
      import('~/core/EngineService'),
      import('~/util/vorn'),
      import('~/core/VornNetwork'),
      import('.'),
    ]);
  const config = await getVornPublicConfig();
  await connectVornNetwork(config, { assertCurrent: () => {}, readConfig: () => config });
  EngineService.flushState();
  // A test may call open more than once. Without this, the earlier timer would go on running and
  // take answers from the same shared list.
  stopAnswering();
  answers = given;
  // An approval can still be listed as pending on the next tick, 20 ms later. Remembering its id
  // keeps it from using up a second answer.
  const answered = new Set<string>();
  const timer = setInterval(() => {
    for (const id of Object.keys(Engine.context.ApprovalController.state.pendingApprovals)) {
      // 'later' is not removed from the list: it holds back this and all following confirmations
      // until the test replaces the first entry or the whole list.
      if (answered.has(id) || answers[0] === 'later') continue;
      answered.add(id);
      // An exhausted list means 'no'. With open([]), a confirmation that should not appear is
      // therefore rejected instead of hanging.
      const answer = answers.shift() ?? 'no';
      // There is no return after the call: a function is not equal to 'no', so the changed
      // transaction goes on to be accepted below.
      if (typeof answer === 'function') answer(id);
      if (answer === 'no') Engine.rejectPendingApproval(id);
      else Engine.acceptPendingApproval(id, undefined, { handleErrors: false });
    }
  }, 20);
  stopAnswering = () => clearInterval(timer);
  const exchange = getVornDirectExchange(config, wallet);
  await exchange.load();
  return exchange;
}

it('buys at the exchange: first it approves exactly the amount, then the exchange takes it', async () => {
  const exchange = await open(['yes', 'yes']);
  const before = await holds();
  // 250 dollars buy 500 tokens gross at two per dollar; the fee of 5 leaves 495 net.
  await exchange.quote(dollars('250'));
  expect(exchange.state.quote).toMatchObject({ netVornRaw: String(tokens('495')), feeVornRaw: String(tokens('5')) });
  // Two calls at once must lead to a single purchase. The balance check below would show 500
  // dollars gone if both had paid, and the list holds just enough answers for one approval and one
  // purchase.
  await Promise.all([exchange.buy(), exchange.buy()]);
  expect(exchange.state).toMatchObject({ bought: { vornRaw: String(tokens('495')) }, error: undefined });
  expect(await holds()).toEqual({ usdt: before.usdt - dollars('250'), vorn: before.vorn + tokens('495') });
  // The allowance is back at zero, which shows that the approval was for exactly 250 dollars and
  // was used up.
  expect(await readAllowance()).toBe(0n);
});

it('never lets the exchange take more than the payment, and buys nothing below the minimum', async () => {
  // Returns an answer that rewrites the pending approval's call data to a smaller amount, as if
  // the user had lowered the limit in the confirmation. The spender stays the same.
  const limitTo = (amount: string) => (id: string) => {
    const { TransactionController } = EngineHolder.context;
    const [transaction] = TransactionController.getTransactions({ searchCriteria: { id } });
    const args = [vornPlaces.exchange, dollars(amount)] as const;
    const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args });
    TransactionController.updateTransaction({ ...transaction!, txParams: { ...transaction!.txParams, data } }, 'Limit');
  };
  // The answers fall into three purchases: 'yes', 'no' approves 100 dollars and rejects the
  // purchase; 'yes', 'yes' completes the one for 30; the last pair cuts an approval of 100 down to
  // 10 and leaves a 'yes' for a purchase that must not be asked for.
  const exchange = await open(['yes', 'no', 'yes', 'yes', limitTo('10'), 'yes']);
  await exchange.quote(dollars('100'));
  await exchange.buy();
  expect(exchange.state.error).toMatchObject({ code: 'USER_REJECTED' });
  // The rejected purchase leaves its approval of 100 dollars standing. The next purchase, for 30,
  // must replace it rather than build on it, or 70 would be left over at the end instead of zero.
  expect(await readAllowance()).toBe(dollars('100'));

  const before = await holds();
  await exchange.quote(dollars('30'));
  await exchange.buy();
  expect(before.usdt - (await holds()).usdt).toBe(dollars('30'));
  expect(await readAllowance()).toBe(0n);

  await exchange.quote(dollars('100'));
  await exchange.buy();
  expect(exchange.state.error).toMatchObject({ code: 'INSUFFICIENT_ALLOWANCE' });
  // The unused 'yes' proves that the wallet stopped after the lowered approval and did not ask to
  // confirm a purchase the allowance could not cover.
  expect(answers).toEqual(['yes']);
});

it('tells an amount that the exchange refuses from a node that does not answer', async () => {
  const exchange = await open([]);
  // 2 ** 255 still fits into a uint256, so it can be encoded as a call argument. The expected code
  // differs from RPC_UNAVAILABLE, which a later test expects when the chain is down.
  await exchange.quote(2n ** 255n);
  expect(exchange.state.quoteError).toMatchObject({ code: 'INVALID_REQUEST' });
});

describe('an exchange that takes the money and gives nothing', () => {
  const offer = async () => {
    const greedy = await chain.deploy(await compileContract(GREEDY_EXCHANGE), [usdt.address, vorn.address]);
    // The contract holds 1000 tokens, well above the 100 it quotes for 50 dollars, so a lack of
    // stock does not explain why nothing is delivered.
    await chain.mint({ token: vorn.address, to: greedy, amount: tokens('1000') });
    return greedy;
  };
  /** Makes the configuration name this exchange, and the simulation service give this answer. */
  const name = (greedy: string, trial?: Response) => {
    // The current fetch is kept before it is replaced; calling globalThis.fetch inside the
    // replacement would call the replacement itself without end.
    const send = globalThis.fetch;
    return vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
      // A response body can be read once only, so a copy is handed out and the original stays
      // usable for further requests.
      if (trial && String(url).includes('/simulation/')) return trial.clone();
      const response = await send(url, init);
      if (!String(url).endsWith('/public/config')) return response;
      const body = await response.text();
      // Passing the old response as the second argument keeps its status and headers, while the
      // body now names the greedy contract wherever the real exchange's address stood.
      return new Response(body.replaceAll(vornPlaces.exchange, greedy), response);
    });
  };

  it('is detected before the user is asked', async () => {
    // The replacement must be in place before open, because open reads the configuration and
    // builds the exchange from it.
    const named = name(await offer());
    const exchange = await open([]);
    await exchange.quote(dollars('50'));
    expect(exchange.state.quote).toMatchObject({ netVornRaw: String(tokens('100')) });
    await exchange.buy();
    // Restored before the expectation, so that a failing check does not leave the replaced fetch
    // behind for the next test.
    named.mockRestore();
    // With no answers given, a confirmation would have been rejected and ended in USER_REJECTED.
    // UNFAIR_TRIAL shows that the purchase stopped earlier.
    expect(exchange.state).toMatchObject({ error: { code: 'UNFAIR_TRIAL' }, bought: undefined });
  });

  // In both cases the simulation gives no verdict and the purchase goes ahead, so the loss can
  // only be noticed by comparing what was paid with what arrived: 50 dollars against 0 tokens.
  it.each([
    ['is not offered on the chain', { status: 404 }],
    ['is down', { status: 503 }],
  ])('is reported afterwards if the simulation service %s', async (_, answer) => {
    const named = name(await offer(), new Response('{}', answer));
    const exchange = await open(['yes', 'yes']);
    await exchange.quote(dollars('50'));
    await exchange.buy();
    named.mockRestore();
    const [paid, received] = [{ raw: dollars('50') }, { raw: 0n }];
    expect(exchange.state).toMatchObject({ error: { name: 'VornShortfallError', paid, received }, bought: undefined });
    exchange.forgetOutcome();
    expect(exchange.state.error).toBeUndefined();
  });
});

it('explains why it does not buy, and asks for no confirmation', async () => {
  const exchange = await open([]);
  await exchange.quote(dollars('900000'));
  expect(exchange.state.quoteError).toMatchObject({ code: 'INSUFFICIENT_RESERVE' });
  await play('wrong-code');
  // A second exchange is opened while the scenario is 'wrong-code'. Opening once more after the
  // return to 'normal' connects the network with the normal configuration again; its result is not
  // needed, as the first exchange is used from there on.
  const forged = await open([]);
  await forged.quote(dollars('5'));
  await forged.buy();
  expect(forged.state.error?.message).toContain('deployment does not match');
  await play('normal');
  await open([]);
  // More than the 1000 dollars ever minted to the wallet. The quote does not stop this amount; buy
  // does.
  await exchange.quote(dollars('5000'));
  await exchange.buy();
  expect(exchange.state.error).toMatchObject({ code: 'INSUFFICIENT_TOKEN_BALANCE' });
  // The coins are enough for the first of the two transactions only.
  await chain.setBalance({ address: wallet, value: 70_000n * (await chain.getGasPrice()) });
  await chain.mine({ blocks: 1 });
  await exchange.quote(dollars('5'));
  await exchange.buy();
  // The coins are given back before the expectation, because later tests use the same wallet on
  // the same chain and need gas even if this check fails.
  await chain.setBalance({ address: wallet, value: parseEther('1') });
  expect(exchange.state.error).toMatchObject({ code: 'INSUFFICIENT_GAS_BALANCE' });

  await controlWorld(world.url).run('vorn', 'pauseTrading', { isPaused: true });
  await exchange.quote(dollars('5'));
  expect(exchange.state.quoteError).toMatchObject({ code: 'TRADING_PAUSED' });
  await controlWorld(world.url).run('vorn', 'pauseTrading', { isPaused: false });

  // The chain is down just for this one quote and is brought back before the result is checked, so
  // a failure here does not spread to the tests that follow.
  await controlWorld(world.url).setChainScenario({ network: String(VORN_CHAIN_ID), scenario: 'down' });
  await exchange.quote(dollars('5'));
  await controlWorld(world.url).setChainScenario({ network: String(VORN_CHAIN_ID), scenario: 'normal' });
  expect(exchange.state.quoteError).toMatchObject({ code: 'RPC_UNAVAILABLE' });
});

it.each([
  { name: 'on the second confirmation', given: ['yes', 'later'] as const, isPaid: false },
  { name: 'while the purchase is on its way', given: ['yes', 'yes'] as const, isPaid: true },
])('buys once at the exchange when the app is killed $name', async ({ given, isPaid }) => {
  // The answers are copied because the timer removes entries from the list it is given, and the
  // table's lists are declared as constant.
  let exchange = await open([...given]);
  const before = await holds();
  await exchange.quote(dollars('50'));
  // Not awaited on purpose: the app is killed while this call is still running.
  exchange.buy();
  const { TransactionController } = EngineHolder.context;
  const isThere = () => TransactionController.state.transactions.some(isPaid ? isSentPurchase : isAskedPurchase);
  // Checked every 5 ms to catch the moment of the kill: the purchase is either waiting for its
  // confirmation or already has a hash.
  await vi.waitFor(() => expect(isThere()).toBe(true), { timeout: 20_000, interval: 5 });

  const { takeSnapshot, restoreSnapshot } = await import('~/test/phoneSnapshot');
  // The stored state is captured before the engine is destroyed and put back afterwards, so
  // whatever the shutdown itself writes does not count. The restarted wallet sees what a sudden
  // kill would have left.
  const left = await takeSnapshot();
  stopAnswering();
  await (await import('~/core/Engine')).Engine.destroyEngine();
  await restoreSnapshot(left);
  phone = await (await import('~/test/startWallet')).startWallet();
  await (await import('~/core/Authentication')).Authentication.unlockWallet({ password: testWallets.funded.password });
  exchange = await open(['yes', 'yes']);
  // After the restart, load is repeated until the exchange no longer regards anything as pending;
  // buying earlier could overlap with the transaction left from before.
  await vi.waitFor(
    async () => {
      await exchange.load();
      expect(exchange.state.isPending).toBe(false);
    },
    { timeout: 20_000, interval: 200 },
  );
  // The unpaid case has to buy again, while the paid one must not. Either way the total since the
  // first reading is 50 dollars, so a double payment would show as 100.
  if (!isPaid) {
    await exchange.quote(dollars('50'));
    await exchange.buy();
  }
  expect(before.usdt - (await holds()).usdt).toBe(dollars('50'));
});

it('asks for nothing more once the wallet is locked, and continues when it is unlocked', async () => {
  const exchange = await open(['yes', 'yes']);
  const { Authentication } = await import('~/core/Authentication');
  const before = await holds();
  await exchange.quote(dollars('50'));
  // With blocks made by hand, the approval is sent but not mined, which holds buy between its two
  // transactions while the wallet is locked.
  await controlWorld(world.url).setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'manual' });
  const purchase = exchange.buy();
  const { TransactionController } = EngineHolder.context;
  // The first transaction with a hash is the approval, as the purchase has to wait for it.
  const isSent = () => TransactionController.state.transactions.some(({ hash }) => hash);
  await vi.waitFor(() => expect(isSent()).toBe(true), 30_000);
  await Authentication.lockApp();
  await controlWorld(world.url).setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'instant' });
  await purchase;
  // The approval is mined while the wallet is locked, yet no second confirmation opens, and the
  // call ends with neither an error nor a purchase. The second 'yes' is still unused at this
  // point.
  expect(EngineHolder.context.ApprovalController.state.pendingApprovals).toEqual({});
  expect(exchange.state).toMatchObject({ error: undefined, bought: undefined });

  await Authentication.unlockWallet({ password: testWallets.funded.password });
  // The approval is on chain a moment before the wallet's own record says so, and nothing is bought until then.
  await vi.waitFor(async () => {
    await exchange.load();
    expect(exchange.state.isPending).toBe(false);
  });
  // Uses the quote from before the lock. The approval on chain is enough, so the remaining 'yes'
  // goes to the purchase itself.
  await exchange.buy();
  expect(exchange.state).toMatchObject({ isPending: false, error: undefined });
  expect(before.usdt - (await holds()).usdt).toBe(dollars('50'));
});

it('a purchase that the back end refuses does not block the next one', async () => {
  await play('no-exchange');
  const exchange = await open(['yes']);
  const send = globalThis.fetch;
  const refusal = vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    const isCreation = init?.method === 'POST' && String(url).endsWith('/wallet-purchases');
    const body = JSON.stringify({ error: { code: 'AMOUNT_TOO_SMALL' } });
    // The quotes are part of the match: one dollar is "1000000", and without them the ten dollars
    // of the next purchase, "10000000", would match as well and be refused too.
    return isCreation && String(init.body).includes('"1000000"')
      ? new Response(body, { status: 422 })
      : send(url, init);
  });
  await exchange.purchase(dollars('1'), tokens('2'));
  expect(exchange.state.error).toMatchObject({ status: 422 });
  await exchange.purchase(dollars('10'), tokens('20'));
  refusal.mockRestore();
  expect(exchange.state).toMatchObject({
    error: undefined,
    purchase: { status: 'COMPLETE', paymentAmount: '10000000' },
  });
});

it('without the exchange, pays a purchase once, which can be cancelled as long as it is unpaid', async () => {
  await play('no-exchange');
  const exchange = await open(['no', 'yes']);
  const before = await holds();
  const buy = () => exchange.purchase(dollars('10'), tokens('20'));
  await buy();
  // Rejecting the payment does not end the purchase: it stays open at WAITING_PAYMENT and can be
  // paid or cancelled later.
  expect(exchange.state).toMatchObject({ error: { code: 'USER_REJECTED' }, purchase: { status: 'WAITING_PAYMENT' } });
  // Simulates a kill during the confirmation: the payment was stored, and its record is gone.
  const { KeyValueStorage } = await import('~/util/storage');
  const { getVornApiBaseUrl } = await import('~/util/vorn');
  // Must be built exactly as the stored key is, with the wallet in lower case; otherwise the test
  // would change a different entry.
  const key = `VORN_PURCHASE_V1:${getVornApiBaseUrl()} ${VORN_CHAIN_ID} ${wallet.toLowerCase()}`;
  const stored = JSON.parse((await KeyValueStorage.getItem(key)) ?? '');
  await KeyValueStorage.setItem(key, JSON.stringify({ ...stored, transactionId: 'gone' }));
  // The stored payment id might belong to a payment that went out, so this first cancel changes
  // nothing. After load has run, the same call succeeds.
  await exchange.cancelPurchase();
  expect(exchange.state.purchase).toMatchObject({ status: 'WAITING_PAYMENT' });
  await exchange.load();
  await exchange.cancelPurchase();
  expect(exchange.state).toMatchObject({ purchase: undefined, error: undefined });
  // One 'yes' is left for two calls at once. The balances confirm a single payment of 10 dollars
  // for 20 tokens.
  await Promise.all([buy(), buy()]);
  expect(exchange.state.purchase).toMatchObject({ status: 'COMPLETE' });
  expect(await holds()).toEqual({ usdt: before.usdt - dollars('10'), vorn: before.vorn + tokens('20') });
});

it('can be cancelled after a payment that ended before it was signed, because it could not be checked', async () => {
  await play('no-exchange');
  const exchange = await open(['later']);
  const before = await holds();
  const purchase = exchange.purchase(dollars('10'), tokens('20'));
  const isAsked = () => Object.keys(EngineHolder.context.ApprovalController.state.pendingApprovals).length > 0;
  await vi.waitFor(() => expect(isAsked()).toBe(true), 20_000);
  // The back end's purchase calls go down while the confirmation is already open, so the failure
  // comes after the user was asked but before the payment is sent.
  await controlWorld(world.url).setScenario('vorn', 'down', { only: 'wallet-purchases' });
  // The timer looks at the first entry on each tick, so overwriting 'later' in place releases the
  // waiting confirmation.
  answers[0] = 'yes';
  await purchase;
  await play('no-exchange');
  expect(exchange.state).toMatchObject({ error: expect.any(Error), purchase: { status: 'WAITING_PAYMENT' } });
  await exchange.cancelPurchase();
  expect(exchange.state).toMatchObject({ purchase: undefined, error: undefined });
  expect(await holds()).toEqual(before);
});

it('reports a payment as pending as long as it cannot be booked, and books it later', async () => {
  await play('no-exchange');
  const exchange = await open(['yes']);
  const send = globalThis.fetch;
  const booking = vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    // Only the report of the payment is refused; the payment itself goes through. The purchase is
    // therefore paid but not booked, and must be shown as pending rather than as failed.
    return String(url).endsWith('/payment-tx') ? new Response('{}', { status: 401 }) : send(url, init);
  });
  await exchange.purchase(dollars('10'), tokens('20'));
  booking.mockRestore();
  expect(exchange.state).toMatchObject({ isPending: true, error: undefined, purchase: { status: 'WAITING_PAYMENT' } });
  // With the replacement gone, loading again is enough to book the payment. No new confirmation is
  // needed, and the single 'yes' has already been used.
  await exchange.load();
  expect(exchange.state).toMatchObject({ isPending: false, purchase: { status: 'COMPLETE' } });
});

it('pays nothing for an expired purchase, also on its confirmation, and drops one that was paid too late', async () => {
  await play('no-exchange');
  const exchange = await open(['no']);
  const before = await holds();
  const buy = () => exchange.purchase(dollars('10'), tokens('20'));
  // The purchase id is read when this is called, so the same helper expires whichever purchase is
  // open at that time.
  const expire = () => controlWorld(world.url).run('vorn', 'expire', { id: exchange.state.purchase!.id });
  await buy();
  await expire();
  // The expired purchase is found before any confirmation: the list is empty by now, so asking
  // would have ended in a rejection, but the error stays undefined.
  await buy();
  expect(exchange.state).toMatchObject({ error: undefined, purchase: { status: 'EXPIRED' } });
  await exchange.cancelPurchase();
  // The running timer reads the shared variable on each tick, so a new list takes effect without
  // opening the exchange again.
  answers = ['later'];
  const purchase = buy();
  const isAsked = () => Object.keys(EngineHolder.context.ApprovalController.state.pendingApprovals).length > 0;
  await vi.waitFor(() => expect(isAsked()).toBe(true), 20_000);
  // Expires while the confirmation is open. Accepting it afterwards must still pay nothing, which
  // the unchanged balances prove.
  await expire();
  answers[0] = 'yes';
  await purchase;
  expect(exchange.state).toMatchObject({ error: { code: 'ended' }, purchase: { status: 'EXPIRED' } });
  expect(await holds()).toEqual(before);

  await exchange.cancelPurchase();
  answers = ['yes'];
  // This time the expiry comes too late to stop the payment: the purchase carries a payment hash
  // and ends as REFUNDED, not EXPIRED. Cancelling then clears it from the state without an error.
  doBeforeSending(expire);
  await buy();
  expect(exchange.state.purchase).toMatchObject({ status: 'REFUNDED', paymentTxHash: expect.any(String) });
  await exchange.cancelPurchase();
  expect(exchange.state).toMatchObject({ purchase: undefined, error: undefined });
});
