/*
 * Trades, claims and withdraws with a real wallet engine on a local chain, and checks the money
 * down to the smallest unit. Helpers find a token, place a previewed order and confirm a transfer
 * with a chosen amount, while the status changes that the controller publishes are collected in
 * one list. All tests share the world, the engine and the selected account, so their order
 * matters: several add a new owner, which becomes the selected account for what follows. Prices
 * are set one cent below what a buyer pays, so 0.49 means buying at 0.50.
 */
import { type OrderPreview, type PredictTransactionStatusChange, Side } from '@nembra/predict-controller';
import type { Hex } from '@nembra/primitives';
import {
  type connectToChain,
  type controlWorld,
  type LocalWorld,
  polymarketContracts,
  predictFees,
  testWallets,
} from 'local-world';
import { encodeFunctionData, erc20Abi, parseEther } from 'viem';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const owner = testWallets.funded.addresses[0].toLowerCase() as Hex;
const { pusd, usdce } = polymarketContracts;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;
/**
 * Grows over all tests, so the checks look only at its end.
 */
const told: PredictTransactionStatusChange[] = [];

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain],
  } = await startAppWorld(137));
  await start();
}, 180_000);
// Runs after a failed test too, so that a disturbed venue does not spoil the next one.
afterEach(() => control.setScenario('polymarket', 'normal'));
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

async function start() {
  wallet = await startEngine();
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
  wallet.Engine.controllerMessenger.subscribe('PredictController:transactionStatusChanged', (change) => {
    told.push(change);
  });
}

const predict = () => wallet.Engine.context.PredictController;
/**
 * Adds up both tokens in their smallest units, so a sum stays right whichever of the two the money
 * is held in.
 */
const moneyOf = async (address: Hex, tokens: readonly Hex[] = [pusd, usdce]) => {
  const read = (token: Hex) =>
    chain.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [address] });
  return (await Promise.all(tokens.map(read))).reduce((sum, amount) => sum + amount, 0n);
};
/**
 * The error message is part of the comparison, so a failed transaction shows its reason when the
 * wait runs out. An undefined error is ignored by toEqual.
 */
const settled = (id: string, status = 'confirmed') =>
  vi.waitFor(
    () => {
      const { status: now, error } = wallet.read(id) ?? {};
      expect({ status: now, error: error?.message }).toEqual({ status });
    },
    { timeout: 30_000, interval: 100 },
  );

/** Sets the amount as the confirmation screen does, and approves. */
async function confirmAmount(id: string, units: bigint) {
  const { updateEditableParams } = await import('~/util/transaction-controller');
  const { networkClientId, txParams } = wallet.read(id)!;
  // The old gas limit is left out, because the new one is estimated for the changed data.
  const { gas: _, ...params } = txParams;
  // The text holds "0x", 8 digits of selector and 24 zeros of padding, which makes 34 characters.
  // The 40 digits of the recipient follow, up to 74. Only the amount may change, so the recipient
  // is taken over from the prepared call.
  const recipient = `0x${txParams.data!.slice(34, 74)}` as Hex;
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [recipient, units] });
  const { TransactionController } = wallet.Engine.context;
  const { gas } = await TransactionController.estimateGasBuffered({ ...params, data }, 1.5, networkClientId);
  await updateEditableParams(id, { data, gas, updateType: false });
  await wallet.approve(id);
  await settled(id);
}

async function findToken(marketId: string) {
  const { outcomes } = await predict().getMarket({ marketId });
  // Takes the first token of the first outcome. Resolving a market with winner 0 makes this token
  // the winning one.
  return { marketId, outcomeId: outcomes[0]!.id, outcomeTokenId: outcomes[0]!.tokens[0]!.id };
}

async function trade(preview: OrderPreview) {
  const result = await predict().placeOrder({ preview });
  // A refused order resolves with an error status and does not reject, so it is turned into an
  // exception here. The whole result goes into the message.
  if (result.status !== 'success') throw new Error(JSON.stringify(result));
  return result;
}

it('withdraws every dollar from a deposit wallet, at no cost for what the relayer sends', async () => {
  // The owner may hold money already, so the end of the test compares with this amount.
  const before = await moneyOf(owner);
  await chain.mint({ token: pusd, to: owner, amount: 100_000_000n });
  await chain.setBalance({ address: owner, value: parseEther('5') });

  const deposit = await predict().depositWithConfirmation();
  await confirmAmount(deposit.transactionId, 100_000_000n);
  expect((await predict().getAccountState()).walletType).toBe('deposit-wallet');
  expect(await predict().getBalance()).toBe(100);
  // From here on the owner has no coins, so a transaction whose gas it had to pay itself could not
  // go through.
  await chain.setBalance({ address: owner, value: 0n });

  const [plain, oneOfMany] = [await findToken('20005'), await findToken('20006')];
  await control.run('polymarket', 'setPrice', { market: plain.outcomeTokenId, price: 0.24 });
  const won = await trade(await predict().previewOrder({ ...plain, side: Side.BUY, size: 10 }));
  // The price of 0.24 makes the ask 0.25, and 10 dollars buy 40 shares.
  expect(won).toMatchObject({ spentAmount: 10, receivedAmount: 40 });
  const bought = await trade(await predict().previewOrder({ ...oneOfMany, side: Side.BUY, size: 20 }));
  // Rounds down to hundredths of a share, since rounding up could offer more than is held: 33.337
  // shares are sold as 33.33.
  const shares = Math.floor(bought.receivedAmount * 100) / 100;
  const sold = await trade(await predict().previewOrder({ ...oneOfMany, side: Side.SELL, size: shares }));
  // Starts from the deposit of 100, takes off both purchases and adds what the sale brought, so 70
  // plus the proceeds.
  const expected = 100 - 10 - 20 + sold.receivedAmount;
  expect(await predict().getBalance()).toBeCloseTo(expected, 6);

  // The result of this market is not on chain yet, so it can only be claimed later.
  const unreported = await findToken('20202');
  await control.run('polymarket', 'setPrice', { market: unreported.outcomeTokenId, price: 0.49 });
  const { spentAmount } = await trade(await predict().previewOrder({ ...unreported, side: Side.BUY, size: 5 }));
  await control.run('polymarket', 'resolve', { market: unreported.outcomeTokenId, winner: 0, isReported: false });
  await control.run('polymarket', 'resolve', { market: plain.outcomeTokenId, winner: 0 });
  // Both won positions are listed as claimable, also the one whose result is not on chain.
  await vi.waitFor(async () => expect(await predict().getPositions({ claimable: true })).toHaveLength(2), 30_000);
  // Taken after the trades, so that the comparisons below cover just the claim and the withdrawal.
  const { nonce, coins } = await readCosts();
  const claim = await predict().claimWithConfirmation();
  await wallet.approve(claim.transactionId);
  await settled(claim.transactionId);
  // The owner has sent no transaction of its own and paid no gas, although the claim is confirmed.
  expect(await readCosts()).toEqual({ nonce, coins });
  // The amount of 40 comes from the reported market alone: 40 winning shares at one dollar each.
  expect(told.slice(-2)).toMatchObject([
    { type: 'claim', status: 'approved' },
    { type: 'claim', status: 'confirmed', amount: 40 },
  ]);
  // The unreported position must stay in the list, or its money would be out of the user's sight.
  expect(await predict().getPositions({ claimable: true })).toMatchObject([{ outcomeId: unreported.outcomeId }]);

  const all = await predict().getBalance();
  // The claim adds 40, and the stake in the unreported market is still tied up.
  expect(all).toBeCloseTo(expected + 40 - spentAmount, 6);
  const withdrawal = await predict().prepareWithdraw();
  // The tokens have six decimals. Rounding removes the small error of the floating-point product
  // before BigInt, which throws on a fraction.
  await confirmAmount(withdrawal.transactionId, BigInt(Math.round(all * 1e6)));
  expect(await readCosts()).toEqual({ nonce, coins });
  expect((await moneyOf(owner)) - before).toBe(BigInt(Math.round(all * 1e6)));
  // Nothing may be left behind in the deposit wallet, in either token.
  expect(await moneyOf((await predict().getAccountState()).address)).toBe(0n);

  await chain.setBalance({ address: owner, value: parseEther('5') });
  // An ordinary payment must still find the right nonce after the relayed ones. If those had been
  // counted as the owner's, this one would leave a gap and stay pending.
  const next = await wallet.add({ from: owner, to: owner, value: '0x1' }, { networkClientId: 'polygon-mainnet' });
  await wallet.approve(next.transactionMeta.id);
  await settled(next.transactionMeta.id);
});

const readCosts = async () => ({
  nonce: await chain.getTransactionCount({ address: owner }),
  coins: await chain.getBalance({ address: owner }),
});

/** Adds a new owner, whose account is then selected. */
async function addOwner(): Promise<Hex> {
  const { AccountTreeController, KeyringController, MultichainAccountService } = wallet.Engine.context;
  await MultichainAccountService.init();
  const entropySource = KeyringController.state.keyrings[0]!.metadata.id;
  // The ids from before are kept, because the new group is recognised as the one that is not among
  // them.
  const before = new Set(listGroups());
  await MultichainAccountService.createNextMultichainAccountGroup({ entropySource });
  await vi.waitFor(() => expect(listGroups().length).toBeGreaterThan(before.size), 30_000);
  AccountTreeController.setSelectedAccountGroup(listGroups().find((id) => !before.has(id))!);
  const accounts = AccountTreeController.getAccountsFromSelectedAccountGroup();
  const address = accounts.find(({ type }) => type === 'eip155:eoa')!.address as Hex;
  // Pays only for gas. The new owner holds no dollars until a test provides them.
  await chain.setBalance({ address, value: parseEther('5') });
  return address;
}
const listGroups = () =>
  Object.values(wallet.Engine.context.AccountTreeController.state.accountTree.wallets).flatMap(
    ({ groups }) => Object.keys(groups) as `${string}/${string}`[],
  );

it('withdraws every dollar from a wallet of the older kind, minus the fees that were shown', async () => {
  const address = await addOwner();
  const safe = await control.run('polymarket', 'makeSafeUser', { owner: address, dollars: '50' });
  expect(await predict().getBalance()).toBe(50);
  const collected = await moneyOf(predictFees.collector);

  const token = await findToken('20001');
  await control.run('polymarket', 'setPrice', { market: token.outcomeTokenId, price: 0.49 });
  const dearest = await predict().previewMaxBuyOrder({ ...token, availableBalance: 50 });
  // The fee is 4 percent, so 48.07 costs 49.9928 with it. One cent more would cost 50.0032, above
  // the 50 available.
  expect(dearest).toMatchObject({ maxAmountSpent: 48.07, fees: { totalFee: 1.9228 } });
  await trade(dearest!);
  // The collector receives exactly the fee that was shown: 1.9228 dollars in units of six
  // decimals.
  expect((await moneyOf(predictFees.collector)) - collected).toBe(1_922_800n);
  // The history can lag behind the trade. The failure inside the callback makes waitFor try again.
  const bet = await vi.waitFor(
    async () => (await predict().getActivity()).find(({ entry }) => entry.amount === 48.07) ?? expect.fail(),
  );
  // The total includes the fee: 48.07 + 1.9228.
  expect(await predict().getTradeTotal({ address, activity: bet })).toBe(49.9928);

  const shares = (await predict().getPositions())[0]!.size;
  // About 20 shares are kept back, so that something is left to claim when the market resolves.
  const sold = await trade(await predict().previewOrder({ ...token, side: Side.SELL, size: shares - 20 }));
  await control.run('polymarket', 'resolve', { market: token.outcomeTokenId, winner: 0 });
  await vi.waitFor(async () => expect(await predict().getPositions({ claimable: true })).toHaveLength(1), 30_000);
  // Prepared now but approved only after another withdrawal has gone through.
  const claim = await predict().claimWithConfirmation();
  // This withdrawal uses the wallet's nonce for which the claim was signed.
  const first = await predict().prepareWithdraw();
  await confirmAmount(first.transactionId, 1_000_000n);
  // The claim must still be confirmed, although the nonce it was signed for is used up by now.
  await wallet.approve(claim.transactionId);
  await settled(claim.transactionId);

  const all = await predict().getBalance();
  const left = shares - sold.spentAmount;
  // The 1 is the dollar withdrawn above. Each share that was left pays one dollar, and for a sale
  // spentAmount counts shares.
  expect(all + 1).toBeCloseTo(50 - 48.07 - 1.9228 + sold.receivedAmount + left, 5);
  const rest = BigInt(Math.round(all * 1e6));
  // Both are prepared before either is sent and are then confirmed together, so they must not end
  // up with the same nonce. Their amounts add up to the whole rest.
  const [one, other] = [await predict().prepareWithdraw(), await predict().prepareWithdraw()];
  await Promise.all([
    confirmAmount(one.transactionId, 2_000_000n),
    confirmAmount(other.transactionId, rest - 2_000_000n),
  ]);
  // This owner began without dollars, so its balance is the sum of the three withdrawals.
  expect(await moneyOf(address)).toBe(rest + 1_000_000n);
  expect(await moneyOf(safe)).toBe(0n);
});

describe('an order', () => {
  let token: Awaited<ReturnType<typeof findToken>>;
  let address: Hex;
  const previewBuy = (size: number) => predict().previewOrder({ ...token, side: Side.BUY, size });
  const countTrades = async () => (await predict().getActivity()).filter(({ entry }) => entry.type === 'buy').length;

  // The tests below share this account and its 100 dollars, and each starts from what the former
  // ones left.
  beforeAll(async () => {
    address = await addOwner();
    token = await findToken('20003');
    await control.run('polymarket', 'setPrice', { market: token.outcomeTokenId, price: 0.49 });
    // Minted straight to the trading account's address, so no deposit is needed first.
    await chain.mint({ token: pusd, to: (await predict().getAccountState()).address, amount: 100_000_000n });
  });

  it('is placed and reported once when its answer is lost, or when the button is pressed twice', async () => {
    const preview = await previewBuy(10);
    await control.setScenario('polymarket', 'answer-lost', { only: '/relayer-proxy/order' });
    // Only the answer to the order itself is lost, so the wallet has to find out in another way
    // that it was placed.
    const results = await Promise.all([predict().placeOrder({ preview }), predict().placeOrder({ preview })]);
    // Both presses get the same result: 10 dollars at 0.50 buy 20 shares.
    expect(results).toEqual(Array(2).fill({ status: 'success', spentAmount: 10, receivedAmount: 20 }));
    await control.setScenario('polymarket', 'normal');
    expect(await predict().getPositions()).toMatchObject([{ size: 20, initialValue: 10 }]);
    await vi.waitFor(async () => expect(await countTrades()).toBe(1));
    // A second order would have brought the balance down to 80.
    expect(await predict().getBalance()).toBe(90);
  });

  it('reports how much of it was filled when the book is thin, and is followed when the venue is slow', async () => {
    const preview = await previewBuy(10);
    await control.run('polymarket', 'thinBook', { market: token.outcomeTokenId, shares: 4 });
    // Only 4 shares are on offer at 0.50, so 2 of the 10 dollars are spent, and this still counts
    // as a success.
    expect(await predict().placeOrder({ preview })).toMatchObject({ status: 'success', spentAmount: 2 });
    // Without a number of shares the book can fill a whole order again.
    await control.run('polymarket', 'thinBook', { market: token.outcomeTokenId });

    await control.setScenario('polymarket', 'delayed');
    // Not awaited, because the order finishes only after the clock below has been moved.
    const placing = predict().placeOrder({ preview });
    // Each try moves the clock by two seconds, until the wallet is seen asking the venue about the
    // order.
    await vi.waitFor(async () => {
      await control.run('world', 'moveClock', { seconds: 2 });
      expect(await control.readRequests('polymarket')).toContainEqual(
        expect.objectContaining({ path: expect.stringContaining('/data/order/') }),
      );
    }, 30_000);
    await control.run('world', 'moveClock', { seconds: 5 });
    expect(await placing).toMatchObject({ status: 'success', spentAmount: 10 });
  });

  it("reports for a sale the amount after the venue's fee", async () => {
    const dear = await findToken('20104');
    await control.run('polymarket', 'setPrice', { market: dear.outcomeTokenId, price: 0.49 });
    const { receivedAmount } = await trade(await predict().previewOrder({ ...dear, side: Side.BUY, size: 20 }));
    const had = await predict().getBalance();
    const size = Math.floor(receivedAmount * 100) / 100;
    const sold = await trade(await predict().previewOrder({ ...dear, side: Side.SELL, size }));
    const arrived = (await predict().getBalance()) - had;
    // The result of the order is still the amount before the fee, so it exceeds what arrived.
    expect(sold.receivedAmount - arrived).toBeGreaterThan(0.1);
    // One digit of precision allows a difference of less than 0.05. The amount before the fee is
    // more than 0.1 away, so it could not pass here.
    expect(told.at(-1)).toMatchObject({ type: 'order', side: 'SELL', amount: expect.closeTo(arrived, 1) });
  });

  it("buys nothing at last evening's price when the bet is as good as lost by now", async () => {
    const had = await predict().getBalance();
    const preview = await previewBuy(5);
    await control.run('polymarket', 'setPrice', { market: token.outcomeTokenId, price: 0.04 });
    // Makes the preview nine hours old while it keeps its price of 0.50.
    const old = { ...preview, timestamp: preview.timestamp - 9 * 3_600_000 };
    expect(await predict().placeOrder({ preview: old })).toEqual({
      status: 'error',
      error: 'PREDICT_BUY_ORDER_NOT_FULLY_FILLED',
    });
    expect(await predict().getBalance()).toBe(had);
    // The next test buys this token at the usual price again.
    await control.run('polymarket', 'setPrice', { market: token.outcomeTokenId, price: 0.49 });
  });

  it('stays with the account that placed it, and costs nothing when it cannot be filled', async () => {
    const had = await predict().getBalance({ address });
    const preview = await previewBuy(5);
    const placing = predict().placeOrder({ preview });
    // Adding an owner also switches the selected account, here while the order is still under way.
    const stranger = await addOwner();
    expect(await placing).toMatchObject({ status: 'success', spentAmount: 5 });
    expect(await predict().getPositions({ address: stranger })).toEqual([]);
    // The address is given explicitly, since the selected account is now the other one.
    expect(await predict().getBalance({ address })).toBeCloseTo(had - 5, 6);
    // The same preview now goes out for the new owner, who has no dollars to pay for it.
    expect(await predict().placeOrder({ preview })).toMatchObject({ status: 'error' });
    expect(Object.keys(predict().state.activeBuyOrders)).toEqual([stranger]);
  });
});

it('asks for no signature before an order, and sends nothing while the wallet is locked', async () => {
  const { KeyringController } = wallet.Engine.context;
  const token = await findToken('20004');
  await KeyringController.setLocked();
  // A locked keyring cannot sign, so a preview that needed a signature would fail here.
  const preview = await predict().previewOrder({ ...token, side: Side.BUY, size: 5 });
  // Counts only requests that place an order, as others may be made in the meantime.
  const asked = (await control.readRequests('polymarket')).filter(({ path }) => path?.endsWith('/order')).length;
  expect(await predict().placeOrder({ preview })).toMatchObject({ status: 'error' });
  const after = (await control.readRequests('polymarket')).filter(({ path }) => path?.endsWith('/order')).length;
  expect(after).toBe(asked);
  // Unlocks the shared wallet again.
  await KeyringController.submitPassword(testWallets.funded.password);
});
