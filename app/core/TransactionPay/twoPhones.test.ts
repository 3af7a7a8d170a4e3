/*
 * Checks that two phones with the same account pay once when both make the same request, and pay
 * again when a new request follows. Both phones run in this process against one local world, each
 * with its own copy of the app's modules, so they learn of each other only through the chains and
 * services. The tests let both phones prepare before either submits, then compare balances and
 * look at how the second attempt ends: refused before it is sent, or failed as 'repeated'
 * afterwards. Accounts and chains are shared by all tests, so amounts are differences from an
 * earlier reading, and pauses keep one test's requests apart from the next one's.
 */
import { FeatureId, type QuoteResponse } from '@nembra/bridge-controller';
import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import {
  type connectToChain,
  controlWorld,
  type LocalWorld,
  polymarketContracts,
  stablecoins,
  testWallets,
  tokens,
} from 'local-world';
import { encodeFunctionData, erc20Abi, parseEther } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { startPayer } from '~/test/startPayer';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const recipient: Hex = '0x00000000000000000000000000000000000face2';
const { arbitrumUsdc, usdc, usdt } = stablecoins;
const { pusd, usdce } = polymarketContracts;
const FIFTY = 50_000_000n;
/**
 * The refusal of a phone that finds, before sending, that the money may already have been spent by
 * the other one.
 */
const DOUBTFUL = { name: 'NoLongerDueError', code: 'doubtful' };

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let arbitrum: ReturnType<typeof connectToChain>;
let polygon: ReturnType<typeof connectToChain>;
/** Both phones have the same phrase. */
let phones: [Phone, Phone];

type Phone = Awaited<ReturnType<typeof start>>;

async function start() {
  const payer = await startPayer();
  // Imported here and not at the top, so that the second call, after vi.resetModules(), gets fresh
  // modules. updateEditableParams is returned with the phone because it acts on that phone's copy.
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
  const { updateEditableParams } = await import('~/util/transaction-controller');
  return { ...payer, updateEditableParams };
}

beforeAll(async () => {
  ({
    world,
    chains: [chain, arbitrum, polygon],
  } = await startAppWorld(1, 42161, 137));
  const first = await start();
  // Without this the second phone would receive the first one's cached modules, and with them its
  // state.
  vi.resetModules();
  phones = [first, await start()];
}, 240_000);
afterAll(async () => {
  for (const phone of phones ?? []) await phone.stop();
  await world.stop();
}, 60_000);

const balanceOf = (of: typeof chain, token: Hex, owner: Hex) =>
  of.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });
/** The chain's time has whole seconds only. */
const waitForNextQuestion = () => new Promise((resolve) => setTimeout(resolve, 2_500));

/**
 * Prepares a deposit of 50 USDC on Arbitrum and selects what pays for it. Nothing is spent until
 * the phone approves the returned id.
 */
async function ask(phone: Phone, token: Hex) {
  const id = await phone.addDeposit({ to: recipient, token: arbitrumUsdc.address, units: FIFTY });
  await phone.payWith(id, token);
  return id;
}

it.each([
  { money: 'the coin', token: ZERO_ADDRESS, isAtOnce: false },
  { money: 'the coin', token: ZERO_ADDRESS, isAtOnce: true },
  { money: 'a token', token: tokens.coin.address, isAtOnce: false },
  { money: 'a token', token: tokens.coin.address, isAtOnce: true },
])(
  'pays once with $money of another chain when two phones ask the same, at once: $isAtOnce',
  async ({ isAtOnce, token }) => {
    const readDollars = () => balanceOf(arbitrum, arbitrumUsdc.address, recipient);
    const had = await readDollars();
    // Both requests are ready before the first approval, so the second one is prepared without
    // knowing of the other payment.
    const [first, second] = [await ask(phones[0], token), await ask(phones[1], token)];
    await phones[0].approve(first);
    // Waiting here puts the first payment on the chain before the second phone approves, which is
    // then refused. Without the wait the second transaction is accepted and fails later.
    if (!isAtOnce) await phones[0].settle(first, { status: 'confirmed' });
    const refusal = await phones[1].approve(second).catch((error) => error);
    if (isAtOnce) {
      // The chain didn't show the other payment yet when this one was prepared.
      await phones[1].settle(second, { status: 'failed', error: { code: 'repeated' } });
    } else {
      expect(refusal).toMatchObject(DOUBTFUL);
      expect(phones[1].read(second)).toBeUndefined();
    }
    await phones[0].settle(first, { status: 'confirmed' });
    const arrived = (await readDollars()) - had;
    // Slightly more than 50 may arrive, so one payment is recognised by being less than two, not
    // by an exact sum.
    expect(arrived).toBeLessThan(2n * FIFTY);

    // A new request is meant as another payment.
    await waitForNextQuestion();
    // The pause of 2.5 seconds crosses at least two whole seconds, which sets this request apart
    // from the earlier ones.
    const again = await ask(phones[1], token);
    await phones[1].approve(again);
    await phones[1].settle(again, { status: 'confirmed' });
    // The new payment has to bring exactly as much as the first: if 50.1 arrived before, the total
    // is now 100.2.
    expect((await readDollars()) - had).toBe(2n * arrived);
    await waitForNextQuestion();
  },
  120_000,
);

it('pays once when a service sends for the account on both phones at the same moment', async () => {
  const coins = await chain.getBalance({ address: from });
  // Without coins the account can't pay for gas itself, so the quotes are of the kind that a
  // service sends. The check of isExecute below makes sure of that.
  await chain.setBalance({ address: from, value: 0n });
  const readDollars = () => balanceOf(arbitrum, arbitrumUsdc.address, recipient);
  const had = await readDollars();
  const ids = [await ask(phones[0], tokens.coin.address), await ask(phones[1], tokens.coin.address)];
  for (const [index, { pay }] of phones.entries()) {
    const original = { nembra: { isExecute: true } };
    expect(pay.state.transactionData[ids[index]!]).toMatchObject({ quotes: [{ original }] });
  }
  // One of the two approvals may reject, which mustn't end the test; the outcome is read from the
  // transactions.
  await Promise.allSettled(phones.map((phone, index) => phone.approve(ids[index]!)));
  const readEnd = (phone: Phone, index: number) => {
    const { error, status } = phone.read(ids[index]!) ?? {};
    return error?.code ?? status;
  };
  // Either phone may win, so the ends are sorted before they are compared. readEnd prefers the
  // error code to the status, which gives 'repeated' instead of 'failed'.
  await vi.waitFor(() => expect(phones.map(readEnd).sort()).toEqual(['confirmed', 'repeated']), 30_000);
  expect(await readDollars()).toBe(had + FIFTY);

  await waitForNextQuestion();
  const again = await ask(phones[1], tokens.coin.address);
  await phones[1].approve(again);
  await phones[1].settle(again, { status: 'confirmed' });
  expect(await readDollars()).toBe(had + 2n * FIFTY);
  // The later tests use the same account and need its coins for gas.
  await chain.setBalance({ address: from, value: coins });
  await waitForNextQuestion();
}, 120_000);

/** Requests a quote as the swap screen of a phone does, for selling dollars. */
async function quoteOn({ BridgeController }: Phone, amount: bigint, target: object): Promise<QuoteResponse> {
  // target comes last, so it adds the token to buy and can also restrict the quote to certain
  // aggregators.
  const pair = { srcChainId: '0x1', destChainId: '0x1', srcTokenAddress: usdc.address, ...target };
  const request = { ...pair, srcTokenAmount: String(amount), walletAddress: from, slippage: 1 };
  await BridgeController.updateBridgeQuoteRequestParams(request, { feature_id: FeatureId.UNIFIED_SWAP_BRIDGE });
  await vi.waitFor(() => expect(BridgeController.state.quotesLoadingStatus).toBe('fetched'), 30_000);
  return BridgeController.state.quotes[0]!;
}

it('sells once when two phones submit the same swap, and again when the user insists', async () => {
  // Enough for the three sales of this test, so that a refusal can't come from a lack of dollars.
  await chain.mint({ token: usdc.address, to: from, amount: 3n * FIFTY });
  const had = await balanceOf(chain, usdc.address, from);
  const ask = (phone: Phone) => quoteOn(phone, FIFTY, { destTokenAddress: ZERO_ADDRESS });
  const press = ({ BridgeStatusController }: Phone, quote: QuoteResponse) =>
    BridgeStatusController.submitTx(from, quote, false);
  // Counts sales from the balance at the start: after two of them, 100 dollars are gone.
  const expectSold = (times: bigint) =>
    vi.waitFor(async () => expect(had - (await balanceOf(chain, usdc.address, from))).toBe(times * FIFTY), 30_000);
  const [first, second] = [await ask(phones[0]), await ask(phones[1])];
  await press(phones[0], first);
  // The first sale must show in the balance before the second phone submits, since that is how it
  // can notice it.
  await expectSold(1n);
  await expect(press(phones[1], second)).rejects.toMatchObject(DOUBTFUL);
  await expectSold(1n);
  await waitForNextQuestion();
  await press(phones[1], await ask(phones[1]));
  await expectSold(2n);

  // The first phone knew of that sale from the balance when it requested this one.
  await waitForNextQuestion();
  await press(phones[0], await ask(phones[0]));
  await expectSold(3n);
}, 120_000);

it('lets only one of the orders be filled that two phones have signed for one sale', async () => {
  // One unit more than in the swaps before, so this sale isn't equal to one of them.
  const amount = FIFTY + 1n;
  const order = { aggIds: ['lockkeeper'], destTokenAddress: usdt.address };
  const quotes: QuoteResponse[] = [];
  for (const phone of phones) {
    // Each block gives the orders a slightly later expiry.
    await chain.mint({ token: usdc.address, to: from, amount });
    // With one mint for each phone the account could pay for both orders. A second fill would
    // therefore succeed if nothing but the balance stood in its way.
    quotes.push(await quoteOn(phone, amount, order));
    await waitForNextQuestion();
  }
  const had = await balanceOf(chain, usdc.address, from);
  const readSold = async () => had - (await balanceOf(chain, usdc.address, from));
  const control = controlWorld(world.url);
  // Keeps the orders from being filled until both phones have signed; otherwise the first could be
  // done before the second exists.
  await control.setScenario('bridge', 'held');
  const ids = new Set();
  for (const [index, { BridgeStatusController }] of phones.entries()) {
    const { id } = await BridgeStatusController.submitIntent({ accountAddress: from, quoteResponse: quotes[index]! });
    ids.add(BridgeStatusController.state.txHistory[id]?.intentOrder?.id);
  }
  // Two different ids prove that there really are two orders, not one that was submitted twice.
  expect(ids.size).toBe(2);
  await control.setScenario('bridge', 'normal');
  await vi.waitFor(async () => expect(await readSold()).toBe(amount), 30_000);
  // Both phones request the state of their orders, which makes the service try the other one again.
  await new Promise((resolve) => setTimeout(resolve, 12_000));
  expect(await readSold()).toBe(amount);
}, 120_000);

it('withdraws dollars from predictions once', async () => {
  const { address } = await phones[0].PredictController.getAccountState();
  await polygon.setBalance({ address: from, value: parseEther('5') });
  await polygon.mint({ token: pusd, to: address, amount: 3n * FIFTY });
  // The withdrawal is paid out in another token than the one minted above, so the balance is read
  // in that one.
  const had = await balanceOf(polygon, usdce, from);
  const askFor = async (phone: Phone) => {
    const { transactionId } = await phone.PredictController.prepareWithdraw();
    const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [from, FIFTY] });
    // Replaces the prepared call with a transfer of 50 dollars to the owner. Both phones thus ask
    // for the same withdrawal.
    await phone.updateEditableParams(transactionId, { data, updateType: false });
    return transactionId;
  };
  const [first, second] = [await askFor(phones[0]), await askFor(phones[1])];
  await phones[0].approve(first);
  await phones[0].settle(first, { status: 'confirmed' });
  await expect(phones[1].approve(second)).rejects.toMatchObject(DOUBTFUL);
  expect((await balanceOf(polygon, usdce, from)) - had).toBe(FIFTY);

  // Two requests of one phone are two withdrawals, even if the relayer has not yet reported the first one's
  // transaction.
  const ids = [];
  // The phones only give the number of turns, two; both requests come from the first phone. They
  // are settled after the loop, so the second is approved without waiting for the first.
  for (const _turn of phones) {
    ids.push(await askFor(phones[0]));
    await phones[0].approve(ids.at(-1)!);
  }
  for (const id of ids) await phones[0].settle(id, { status: 'confirmed' });
  // One withdrawal from before and two from the loop make 150 dollars.
  expect((await balanceOf(polygon, usdce, from)) - had).toBe(3n * FIFTY);
}, 120_000);
