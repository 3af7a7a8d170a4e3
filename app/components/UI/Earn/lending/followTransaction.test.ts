/*
 * Runs followTransaction against a real engine and local chains, using token allowances as the
 * transactions to follow. The world starts first and the engine second, and both are shared by all
 * tests, which therefore run in order on the same chain state. A test creates an allowance, starts
 * listening, then approves, replaces or rejects it and compares the whole list of news. Blocks are
 * mined by hand, so a sent transaction stays pending long enough to be replaced.
 */
import { type Hex, ORIGIN_NEMBRA } from '@nembra/primitives';
import { TransactionType, WalletDevice } from '@nembra/transaction-controller';
import { type connectToChain, type LocalWorld, stablecoins, testWallets } from 'local-world';
import { baseDollar } from 'local-world/addresses';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';
import type { TransactionNews } from './followTransaction';

const [owner] = testWallets.funded.addresses;
const { usdt } = stablecoins;
const SOON = 15_000;

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;

beforeAll(async () => {
  // Chain 8453 is the '0x2105' of the last test; only the connection to chain 1 is kept, as blocks
  // are mined by hand just there.
  ({
    world,
    chains: [chain],
  } = await startAppWorld(1, 8453));
  wallet = await startEngine();
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
});
afterAll(async () => {
  // The engine goes first, while the chains it talks to still answer. The optional call covers a
  // setup that broke off before the wallet existed.
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

/**
 * Resolves once the transaction has been added, before the user has approved it, so a test can
 * still listen from the start.
 */
async function addAllowance(amount: string, { chainId, token }: { chainId: Hex; token: Hex }) {
  const { EarnController, NetworkController } = wallet.Engine.context;
  const { transactionMeta } = await EarnController.executeLendingTokenApprove({
    amount,
    chainId,
    protocol: 'aave',
    underlyingTokenAddress: token,
    gasOptions: { gasLimit: 'none' },
    txOptions: {
      deviceConfirmedOn: WalletDevice.QX_MOBILE,
      networkClientId: NetworkController.findNetworkClientIdByChainId(chainId),
      origin: ORIGIN_NEMBRA,
      type: TransactionType.tokenMethodIncreaseAllowance,
    },
  });
  return transactionMeta;
}

/** Creates an allowance that waits for the user; no block is mined automatically. */
async function sendAllowance(amount: string) {
  const { followTransaction } = await import('./followTransaction');
  await chain.setAutomine(false);
  const { id } = await addAllowance(amount, { chainId: '0x1', token: usdt.address });
  const news: TransactionNews[] = [];
  // Listening begins before the approval, because followTransaction reports only what happens
  // after it is called.
  const stop = followTransaction(id, (heard) => news.push(heard));
  return { id, news, stop };
}

const send = async (id: string) => {
  // The approval is not awaited and its error is swallowed; the polled status below is what tells
  // that the transaction went out.
  void wallet.approve(id).catch(() => {});
  await vi.waitFor(() => expect(wallet.read(id)?.status).toBe('submitted'), SOON);
};

it('reports the end of a step under its original id after a speed-up or a cancellation', async () => {
  const { findPendingAllowance } = await import('./steps');
  const { TransactionController } = wallet.Engine.context;
  // Reads the state anew at each call, since the list changes between the checks.
  const findPending = () =>
    findPendingAllowance(TransactionController.state.transactions, owner, { chainId: '0x1', address: usdt.address });

  const step = await sendAllowance('5000000');
  await send(step.id);
  // Simulates a restart of the app.
  expect(findPending()?.id).toBe(step.id);
  await TransactionController.speedUpTransaction(step.id);
  await chain.mine({ blocks: 1 });
  // The exact list also proves that the replacement's own submission is not reported as a second
  // 'submitted'.
  await vi.waitFor(() => expect(step.news).toEqual(['submitted', 'confirmed']), SOON);
  expect(findPending()).toBeUndefined();

  const next = await sendAllowance('0');
  await send(next.id);
  // Unlike a speed-up, a cancellation puts a transaction of another type in place, so the step
  // ends as 'dropped' although a replacement was mined.
  await TransactionController.stopTransaction(next.id);
  await chain.mine({ blocks: 1 });
  await vi.waitFor(() => expect(next.news).toEqual(['submitted', 'dropped']), SOON);
});

it('reports a step that the user rejects', async () => {
  const { id, news } = await sendAllowance('0');
  wallet.Engine.rejectPendingApproval(id);
  await vi.waitFor(() => expect(news).toEqual(['rejected']), SOON);
});

it("selects the token's chain first, and sends only there", async () => {
  const { selectNetworkOf } = await import('../selectNetworkOf');
  const place = { chainId: '0x2105', token: baseDollar.address } as const;
  // The same request fails before the network is selected and succeeds after it, which shows that
  // the selection makes the difference.
  await expect(addAllowance('7', place)).rejects.toThrow();
  await selectNetworkOf('0x2105');
  expect((await addAllowance('7', place)).chainId).toBe('0x2105');
});
