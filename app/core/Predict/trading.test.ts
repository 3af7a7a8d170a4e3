import { type OrderPreview, Side } from '@nembra/predict-controller';
import type { Hex } from '@nembra/primitives';
import { type connectToChain, type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { encodeFunctionData, erc20Abi, parseEther } from 'viem';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const owner = testWallets.funded.addresses[0].toLowerCase() as Hex;
const pusd = '0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB';
const usdce = '0x2791Bca1f2de4661ED88A30C99A7a9449Aa84174';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain],
  } = await startAppWorld(137));
  await start();
}, 180_000);
afterEach(() => control.setScenario('polymarket', 'normal'));
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
}, 60_000);

async function start() {
  wallet = await startEngine();
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
}

const predict = () => wallet.Engine.context.PredictController;
const moneyOf = async (address: Hex, tokens: readonly Hex[] = [pusd, usdce]) => {
  const read = (token: Hex) =>
    chain.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [address] });
  return (await Promise.all(tokens.map(read))).reduce((sum, amount) => sum + amount, 0n);
};
const settled = (id: string, status = 'confirmed') =>
  vi.waitFor(
    () => {
      const { status: now, error } = wallet.read(id) ?? {};
      expect({ status: now, error: error?.message }).toEqual({ status });
    },
    { timeout: 30_000, interval: 100 },
  );

/** Sets the amount as the confirmation screen does, and says yes. */
async function confirmAmount(id: string, units: bigint) {
  const { updateEditableParams } = await import('~/util/transaction-controller');
  const { networkClientId, txParams } = wallet.read(id)!;
  const { gas: _, ...params } = txParams;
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
  return { marketId, outcomeId: outcomes[0]!.id, outcomeTokenId: outcomes[0]!.tokens[0]!.id };
}

async function trade(preview: OrderPreview) {
  const result = await predict().placeOrder({ preview });
  if (result.status !== 'success') throw new Error(JSON.stringify(result));
  return result;
}

it('brings every dollar back out of a deposit wallet, which costs its owner no coin for what the relayer sends', async () => {
  const before = await moneyOf(owner);
  await chain.mint({ token: pusd, to: owner, amount: 100_000_000n });
  await chain.setBalance({ address: owner, value: parseEther('5') });

  const deposit = await predict().depositWithConfirmation();
  await confirmAmount(deposit.transactionId, 100_000_000n);
  expect((await predict().getAccountState()).walletType).toBe('deposit-wallet');
  expect(await predict().getBalance()).toBe(100);

  const [plain, oneOfMany] = [await findToken('20005'), await findToken('20006')];
  await control.run('polymarket', 'setPrice', { market: plain.outcomeTokenId, price: 0.24 });
  const won = await trade(await predict().previewOrder({ ...plain, side: Side.BUY, size: 10 }));
  expect(won).toMatchObject({ spentAmount: 10, receivedAmount: 40 });
  const bought = await trade(await predict().previewOrder({ ...oneOfMany, side: Side.BUY, size: 20 }));
  const shares = Math.floor(bought.receivedAmount * 100) / 100;
  const sold = await trade(await predict().previewOrder({ ...oneOfMany, side: Side.SELL, size: shares }));
  const expected = 100 - 10 - 20 + sold.receivedAmount;
  expect(await predict().getBalance()).toBeCloseTo(expected, 6);

  await control.run('polymarket', 'resolve', { market: plain.outcomeTokenId, winner: 0 });
  await vi.waitFor(async () => expect(await predict().getPositions({ claimable: true })).toHaveLength(1), 10_000);
  const { nonce, coins } = await readCosts();
  const claim = await predict().claimWithConfirmation();
  await wallet.approve(claim.transactionId);
  await settled(claim.transactionId);
  expect(await readCosts()).toEqual({ nonce, coins });
  expect(await predict().getPositions({ claimable: true })).toEqual([]);

  const all = await predict().getBalance();
  expect(all).toBeCloseTo(expected + 40, 6);
  const withdrawal = await predict().prepareWithdraw();
  await confirmAmount(withdrawal.transactionId, BigInt(Math.round(all * 1e6)));
  expect(await readCosts()).toEqual({ nonce, coins });
  expect((await moneyOf(owner)) - before).toBe(BigInt(Math.round(all * 1e6)));
  expect(await moneyOf((await predict().getAccountState()).address)).toBe(0n);

  const next = await wallet.add({ from: owner, to: owner, value: '0x1' }, { networkClientId: 'polygon-mainnet' });
  await wallet.approve(next.transactionMeta.id);
  await settled(next.transactionMeta.id);
}, 120_000);

const readCosts = async () => ({
  nonce: await chain.getTransactionCount({ address: owner }),
  coins: await chain.getBalance({ address: owner }),
});
