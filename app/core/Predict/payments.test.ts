import { wait } from '@nembra/controller-host';
import {
  getBuyPaymentInCents,
  PREDICT_ERROR_CODES,
  type PredictTransactionStatusChange,
  Side,
} from '@nembra/predict-controller';
import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { PaymentOverride } from '@nembra/transaction-pay-controller';
import { type connectToChain, type controlWorld, type LocalWorld, polymarketContracts, testWallets } from 'local-world';
import { kusd, MONEY_CHAIN_ID, moneyContracts } from 'local-world/addresses';
import { encodeFunctionData, erc20Abi, parseEther } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type Payer, startPayer } from '~/test/startPayer';

const owner = testWallets.funded.addresses[0].toLowerCase() as Hex;
const { pusd, usdce } = polymarketContracts;
const ETHER_DOLLARS = 2500;
const WITH_FEE = '20101';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let polygon: ReturnType<typeof connectToChain>;
let monad: ReturnType<typeof connectToChain>;
let wallet: Payer;
let told: PredictTransactionStatusChange[] = [];

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain, polygon, monad],
  } = await startAppWorld(1, 137, MONEY_CHAIN_ID));
  await start();
  await polygon.setBalance({ address: owner, value: parseEther('5') });
}, 180_000);
beforeEach(() => {
  told = [];
});
afterEach(() => control.setBlocks({ chainId: 137, blocks: 'instant' }));
afterAll(async () => {
  await wallet?.stop();
  await world.stop();
}, 60_000);

async function start(options?: { isNew: boolean }) {
  wallet = await startPayer(options);
  const { Engine } = await import('~/core/Engine');
  Engine.controllerMessenger.subscribe('PredictController:transactionStatusChanged', (change) => {
    told.push(change);
  });
}

const predict = () => wallet.PredictController;
const moneyOf = (token: Hex, address: Hex) =>
  polygon.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [address] });

async function setAmount(id: string, units: bigint) {
  const { updateEditableParams } = await import('~/util/transaction-controller');
  const { networkClientId, txParams } = wallet.read(id)!;
  const { gas: _, ...params } = txParams;
  const recipient = `0x${txParams.data!.slice(34, 74)}` as Hex;
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [recipient, units] });
  const { gas } = await wallet.TransactionController.estimateGasBuffered({ ...params, data }, 1.5, networkClientId);
  await updateEditableParams(id, { data, gas, updateType: false });
}

/** Approves a payment, and waits until it is under way. If it is refused, the test fails with the reason. */
async function approveUntil(id: string, isUnderWay: () => boolean): Promise<void> {
  await Promise.race([wallet.approve(id), vi.waitFor(() => expect(isUnderWay()).toBe(true), 30_000)]);
  expect(isUnderWay()).toBe(true);
}

/** Only some markets have a fee, which changes with the price. */
async function payForOrder(size: number, marketId: '20003' | typeof WITH_FEE = '20003', price = 0.49) {
  const { outcomes } = await predict().getMarket({ marketId });
  const token = { marketId, outcomeId: outcomes[0]!.id, outcomeTokenId: outcomes[0]!.tokens[0]!.id };
  await control.run('polymarket', 'setPrice', { market: token.outcomeTokenId, price });
  const preview = await predict().previewOrder({ ...token, side: Side.BUY, size });
  const [started, again] = await Promise.all([predict().initPayWithAnyToken(), predict().initPayWithAnyToken()]);
  expect([again, await predict().initPayWithAnyToken()]).toEqual([started, started]);
  if (!started.success) throw new Error(started.error);
  const { transactionId } = started.response;
  await setAmount(transactionId, BigInt(getBuyPaymentInCents(preview)) * 10_000n);
  await wallet.payWith(transactionId, ZERO_ADDRESS);
  return { preview, transactionId, token };
}

it('places an order once, paid with ETH of another chain', async () => {
  const { preview, transactionId } = await payForOrder(20);
  const coins = await chain.getBalance({ address: owner });
  const approval = wallet.approve(transactionId);
  expect(await predict().placeOrder({ preview, transactionId })).toEqual({ status: 'depositing' });
  await approval;
  await vi.waitFor(() => expect(told).toContainEqual(expect.objectContaining({ type: 'order' })), 30_000);
  expect(told.map(({ type, status }) => `${type} ${status}`)).toEqual([
    'depositAndOrder approved',
    'depositAndOrder depositing',
    'depositAndOrder confirmed',
    'order confirmed',
  ]);
  expect(await predict().getPositions()).toMatchObject([{ size: 40 }]);
  expect(predict().state.activeBuyOrders).toEqual({});
  const spent = Number(coins - (await chain.getBalance({ address: owner }))) / 1e18;
  expect(spent * ETHER_DOLLARS).toBeLessThan(25);
}, 90_000);

it.each([
  { size: 20, price: 0.49, least: 19.8, most: 19.99 },
  // The venue takes no smaller stake.
  { size: 1, price: 0.52, least: 1, most: 1 },
])(
  'bets what the money for $size dollars covers when the price has fallen, and the fee has grown',
  async (bet) => {
    const had = await predict().getBalance();
    const { preview, transactionId, token } = await payForOrder(bet.size, WITH_FEE, bet.price);
    const approval = wallet.approve(transactionId);
    await predict().placeOrder({ preview, transactionId });
    await control.run('polymarket', 'setPrice', { market: token.outcomeTokenId, price: bet.price - 0.04 });
    await approval;
    await vi.waitFor(() => expect(told.at(-1)).toMatchObject({ type: 'order', status: 'confirmed' }), 30_000);
    const { amount } = told.at(-1)!;
    expect(amount).toBeGreaterThanOrEqual(bet.least);
    expect(amount).toBeLessThanOrEqual(bet.most);
    expect(await predict().getBalance()).toBeGreaterThanOrEqual(had);
  },
  90_000,
);

/** Pays for an order whose money arrives only after the relay is back to normal. */
async function payForHeldOrder(size: number): Promise<string> {
  await control.setScenario('relay', 'held');
  const { preview, transactionId } = await payForOrder(size);
  void wallet.approve(transactionId).catch(() => {});
  await predict().placeOrder({ preview, transactionId });
  const paid = { paysFor: transactionId, status: 'confirmed' };
  await vi.waitFor(
    () => expect(wallet.TransactionController.state.transactions).toContainEqual(expect.objectContaining(paid)),
    30_000,
  );
  return transactionId;
}

it.each([
  { name: 'before its money came', state: 'depositing' },
  { name: 'while it was being sent', state: 'placing_order' },
])(
  'places a paid order at the next unlock when the wallet was locked $name',
  async ({ state }) => {
    const { Authentication } = await import('~/core/Authentication');
    const readState = () => Object.values(predict().state.activeBuyOrders)[0]?.state;
    const transactionId = await payForHeldOrder(10);
    if (state === 'depositing') await Authentication.lockApp();
    else await control.setScenario('polymarket', 'slow');
    await control.setScenario('relay', 'normal');
    await wallet.settle(transactionId, { status: 'confirmed' });
    await vi.waitFor(() => expect(readState()).toBe(state), 30_000);
    await Authentication.lockApp();
    await control.setScenario('polymarket', 'normal');
    // An order that did not wait would have failed by then.
    await wait(4_000);
    expect(told.filter(({ type }) => type === 'order')).toEqual([]);
    await Authentication.unlockWallet({ password: testWallets.funded.password });
    await vi.waitFor(
      () => expect(told.at(-1)).toMatchObject({ type: 'order', status: 'confirmed', amount: 10 }),
      30_000,
    );
  },
  90_000,
);

it('keeps the money in the balance when the price has moved too far meanwhile', async () => {
  const had = await predict().getBalance();
  const { preview, transactionId, token } = await payForOrder(10);
  const approval = wallet.approve(transactionId);
  await predict().placeOrder({ preview, transactionId });
  // The user has left the sheet, so no further request may appear.
  predict().clearActiveOrder();
  await control.run('polymarket', 'setPrice', { market: token.outcomeTokenId, price: 0.8 });
  await approval;
  await vi.waitFor(() => expect(told.at(-1)).toMatchObject({ type: 'order', status: 'failed' }), 30_000);
  expect(told.at(-1)).toMatchObject({
    isPostDepositOrderFailure: true,
    errorMessage: PREDICT_ERROR_CODES.BUY_ORDER_NOT_FULLY_FILLED,
  });
  expect((await predict().getBalance()) - had).toBeGreaterThanOrEqual(10);
  expect(predict().state.activeBuyOrders).toEqual({});
  const { transactions } = wallet.TransactionController.state;
  expect(transactions.filter(({ status }) => status === 'unapproved')).toEqual([]);
}, 90_000);

it('withdraws from a deposit wallet as a coin of another chain', async () => {
  const { address } = await predict().getAccountState();
  await polygon.mint({ token: pusd, to: address, amount: 50_000_000n });
  const coins = await chain.getBalance({ address: owner });
  const { transactionId } = await predict().prepareWithdraw();
  await setAmount(transactionId, 50_000_000n);
  wallet.pay.updateTransactionConfig({ transactionId, isPostQuote: true });
  await wallet.payWith(transactionId, ZERO_ADDRESS);
  await wallet.approve(transactionId);
  await wallet.settle(transactionId, { status: 'confirmed' });
  const arrived = Number((await chain.getBalance({ address: owner })) - coins) / 1e18;
  expect(arrived * ETHER_DOLLARS).toBeGreaterThan(49);
}, 90_000);

it('withdraws into the vault of the money account, where nobody has coins for the fee', async () => {
  const { selectPrimaryMoneyAccount } = await import('~/selectors/moneyAccountController');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const account = selectPrimaryMoneyAccount(ReduxService.store.getState())!.address;
  const balanceOf = (address: Hex) =>
    monad.readContract({ address, abi: erc20Abi, functionName: 'balanceOf', args: [account] });
  await monad.setBalance({ address: owner, value: 0n });
  const { address } = await predict().getAccountState();
  await polygon.mint({ token: pusd, to: address, amount: 50_000_000n });
  const { transactionId } = await predict().prepareWithdraw();
  await setAmount(transactionId, 50_000_000n);
  wallet.pay.updateTransactionConfig({ transactionId, isPostQuote: true });
  const money = { tokenAddress: kusd.address, chainId: '0x8f', paymentOverride: PaymentOverride.MoneyAccount } as const;
  wallet.pay.updatePaymentToken({ transactionId, ...money });
  const quoted = { isLoading: false, quotes: [{ strategy: 'relay' }] };
  await vi.waitFor(() => expect(wallet.pay.state.transactionData[transactionId]).toMatchObject(quoted), 30_000);
  await wallet.approve(transactionId);
  await wallet.settle(transactionId, { status: 'confirmed' });
  expect(await balanceOf(kusd.address)).toBe(0n);
  expect(await balanceOf(moneyContracts.vault)).toBeGreaterThan(40_000_000n);
}, 90_000);

it('returns the money to the balance when the payment on the other chain is refunded', async () => {
  const { address } = await predict().getAccountState();
  await polygon.mint({ token: pusd, to: address, amount: 20_000_000n });
  const had = await predict().getBalance();
  const { transactionId } = await predict().prepareWithdraw();
  await setAmount(transactionId, 20_000_000n);
  wallet.pay.updateTransactionConfig({ transactionId, isPostQuote: true });
  await wallet.payWith(transactionId, ZERO_ADDRESS);
  await control.setScenario('relay', 'refunded');
  await wallet.approve(transactionId).catch(() => undefined);
  await wallet.settle(transactionId, { status: 'failed' });
  await control.setScenario('relay', 'normal');
  await vi.waitFor(async () => expect(await predict().getBalance()).toBe(had), 30_000);
}, 90_000);

it('withdraws from a wallet of the older kind as a coin of another chain', async () => {
  const { AccountTreeController, KeyringController, MultichainAccountService } = wallet;
  await MultichainAccountService.init();
  const own = AccountTreeController.state.selectedAccountGroup || expect.fail();
  await MultichainAccountService.createNextMultichainAccountGroup({
    entropySource: KeyringController.state.keyrings[0]!.metadata.id,
  });
  const groups = () =>
    Object.values(AccountTreeController.state.accountTree.wallets).flatMap((one) => Object.values(one.groups));
  await vi.waitFor(() => expect(groups().length).toBeGreaterThan(1), 30_000);
  AccountTreeController.setSelectedAccountGroup(groups().find(({ id }) => id !== own)!.id);
  const accounts = AccountTreeController.getAccountsFromSelectedAccountGroup();
  const address = accounts.find(({ type }) => type === 'eip155:eoa')!.address as Hex;
  await polygon.setBalance({ address, value: parseEther('5') });
  const safe = await control.run('polymarket', 'makeSafeUser', { owner: address, dollars: '50' });
  const coins = await chain.getBalance({ address });
  const { transactionId } = await predict().prepareWithdraw();
  await setAmount(transactionId, 50_000_000n);
  wallet.pay.updateTransactionConfig({ transactionId, isPostQuote: true });
  await wallet.payWith(transactionId, ZERO_ADDRESS);
  await wallet.approve(transactionId);
  await wallet.settle(transactionId, { status: 'confirmed' });
  expect(await moneyOf(usdce, safe)).toBe(0n);
  const arrived = Number((await chain.getBalance({ address })) - coins) / 1e18;
  expect(arrived * ETHER_DOLLARS).toBeGreaterThan(49);
  AccountTreeController.setSelectedAccountGroup(own);
}, 90_000);

it('ends a deposit once that was pending when the app was killed', async () => {
  const had = await predict().getBalance();
  await polygon.mint({ token: pusd, to: owner, amount: 20_000_000n });
  const money = await moneyOf(pusd, owner);
  const { transactionId } = await predict().depositWithConfirmation();
  await setAmount(transactionId, 20_000_000n);
  await control.setBlocks({ chainId: 137, blocks: 'manual' });
  await approveUntil(transactionId, () => wallet.read(transactionId)?.status === 'submitted');
  await wallet.stop();
  expect(await moneyOf(pusd, owner)).toBe(money);
  await control.setBlocks({ chainId: 137, blocks: 'instant' });
  await start({ isNew: false });
  await wallet.settle(transactionId, { status: 'confirmed' });
  expect(await moneyOf(pusd, owner)).toBe(money - 20_000_000n);
  expect(await predict().getBalance()).toBeCloseTo(had + 20, 5);
  // A screen that subscribes later still gets the change.
  expect(predict().takeUntoldChanges()).toMatchObject([{ type: 'deposit', status: 'confirmed', transactionId }]);
}, 120_000);

it('ends a withdrawal once that was pending when the app was killed', async () => {
  await polygon.mint({ token: pusd, to: owner, amount: 30_000_000n });
  const deposit = await predict().depositWithConfirmation();
  await setAmount(deposit.transactionId, 30_000_000n);
  await wallet.approve(deposit.transactionId);
  await wallet.settle(deposit.transactionId, { status: 'confirmed' });
  const had = await moneyOf(usdce, owner);
  const { transactionId } = await predict().prepareWithdraw();
  await setAmount(transactionId, 30_000_000n);
  await control.setBlocks({ chainId: 137, blocks: 'manual' });
  await approveUntil(transactionId, () => wallet.read(transactionId)?.relay?.batch !== undefined);
  await wallet.stop();
  expect(await moneyOf(usdce, owner)).toBe(had);
  await control.setBlocks({ chainId: 137, blocks: 'instant' });
  await start({ isNew: false });
  await wallet.settle(transactionId, { status: 'confirmed' });
  expect((await moneyOf(usdce, owner)) - had).toBe(30_000_000n);
  // The withdrawal may have ended before anything subscribed.
  expect(predict().takeUntoldChanges()).toMatchObject([{ type: 'withdraw', status: 'confirmed', amount: 30 }]);
}, 120_000);

it('buys nothing when the app was killed between the payment and its order: the money is in the balance', async () => {
  const readSizes = async () => (await predict().getPositions()).map(({ size }) => size);
  const [had, sizes] = [await predict().getBalance(), await readSizes()];
  const transactionId = await payForHeldOrder(10);
  await wallet.stop();
  await start({ isNew: false });
  await control.setScenario('relay', 'normal');
  await wallet.settle(transactionId, { status: 'confirmed' });
  expect((await predict().getBalance()) - had).toBeGreaterThanOrEqual(10);
  expect(await readSizes()).toEqual(sizes);
  const lost = { type: 'order', status: 'failed', isPostDepositOrderFailure: true, amount: expect.closeTo(10, 0) };
  await vi.waitFor(() => expect(told.at(-1)).toMatchObject(lost), 30_000);
}, 120_000);

it.each([
  { name: 'waited for the unlock', state: 'depositing' },
  { name: 'was being sent', state: 'placing_order' },
])(
  'says that nothing was bought when the app was killed while a paid order $name',
  async ({ state }) => {
    const { Authentication } = await import('~/core/Authentication');
    const transactionId = await payForHeldOrder(10);
    if (state === 'depositing') await Authentication.lockApp();
    else await control.setScenario('polymarket', 'silent');
    await control.setScenario('relay', 'normal');
    await wallet.settle(transactionId, { status: 'confirmed' });
    await vi.waitFor(() => expect(Object.values(predict().state.activeBuyOrders)).toMatchObject([{ state }]), 30_000);
    await wallet.stop();
    await control.setScenario('polymarket', 'normal');
    await start({ isNew: false });
    predict().takeUntoldChanges();
    const lost = { type: 'order', status: 'failed', isPostDepositOrderFailure: true, amount: expect.closeTo(10, 0) };
    await vi.waitFor(() => expect(told.at(-1)).toMatchObject(lost), 30_000);
    expect(told.filter(({ type }) => type === 'order')).toHaveLength(1);
  },
  120_000,
);

it('reports after a restart the outcome of an order whose answer was lost', async () => {
  const { outcomes } = await predict().getMarket({ marketId: '20005' });
  const token = { marketId: '20005', outcomeId: outcomes[0]!.id, outcomeTokenId: outcomes[0]!.tokens[0]!.id };
  const preview = await predict().previewOrder({ ...token, side: Side.BUY, size: 5 });
  const had = await predict().getBalance();
  await control.setScenario('polymarket', 'answer-lost', { only: '/order' });
  void predict().placeOrder({ preview });
  await vi.waitFor(async () => expect(await predict().getBalance()).toBeLessThan(had), 30_000);
  await wallet.stop();
  await start({ isNew: false });
  const { Engine } = await import('~/core/Engine');
  const heard = vi.fn();
  Engine.controllerMessenger.subscribe('PredictController:transactionStatusChanged', heard);
  await control.setScenario('polymarket', 'normal');
  await vi.waitFor(() => expect(heard).toHaveBeenCalled(), 30_000);
  expect(heard.mock.calls).toMatchObject([[{ type: 'order', status: 'confirmed', marketId: '20005', amount: 5 }]]);
  expect(predict().state.unsettledOrders).toEqual({});
}, 120_000);

it('ends a claim once that was pending when the app was killed', async () => {
  const { outcomes } = await predict().getMarket({ marketId: '20003' });
  await control.run('polymarket', 'resolve', { market: outcomes[0]!.id, winner: 0 });
  const [won] = await vi.waitFor(async () => {
    const positions = await predict().getPositions({ claimable: true });
    expect(positions).toHaveLength(1);
    return positions;
  }, 30_000);
  const had = await predict().getBalance();
  const { transactionId } = await predict().claimWithConfirmation();
  await control.setBlocks({ chainId: 137, blocks: 'manual' });
  await approveUntil(transactionId, () => wallet.read(transactionId)?.relay?.batch !== undefined);
  await wallet.stop();
  await control.setBlocks({ chainId: 137, blocks: 'instant' });
  await start({ isNew: false });
  await wallet.settle(transactionId, { status: 'confirmed' });
  await vi.waitFor(async () => expect(await predict().getBalance()).toBeCloseTo(had + won!.size, 5), 30_000);
  expect(await predict().getPositions({ claimable: true })).toEqual([]);
}, 120_000);
