import type { Hex } from '@nembra/primitives';
import type { AddTransactionResult } from '@nembra/transaction-controller';
import { connectToChain, controlWorld, type LocalWorld, startLocalWorld, testWallets } from 'local-world';
import { parseEther } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import type { RunningWallet } from '~/test/startEngine';

const [owner] = testWallets.funded.addresses;
const ETHER = 'eip155:1/slip44:60';
const VAULT_ASSET = 'eip155:1/erc20:0x57a4e57a4e57a4e57a4e57a4e57a4e57a4e50001';

let world: LocalWorld;
let wallet: RunningWallet;
beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  process.env.EXPO_PUBLIC_LOCAL_WORLD = world.url;
  // A chain can take longer to start than the wallet waits for an answer.
  await connectToChain({ worldUrl: world.url, chainId: 1 }).getBlockNumber();
  const { startEngine } = await import('~/test/startEngine');
  wallet = await startEngine();
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
  await wallet.Engine.context.MultichainAccountService.init();
  wallet.Engine.context.ClientController.setUiOpen(true);
}, 120_000);
afterAll(() => world?.stop());

/** The staked balance in the total, and what counts beside it until it is claimed. */
const counted = () => {
  const { AssetsController, AccountsController } = wallet.Engine.context;
  const { amount = '0', leaving = '0' } =
    AssetsController.state.assetsBalance[AccountsController.getAccountByAddress(owner)!.id]?.[VAULT_ASSET] ?? {};
  return [amount, leaving].map((text) => Number(Number(text).toFixed(3)));
};

/** All ether that the total counts. */
const sumUp = () => {
  const { AssetsController, AccountsController } = wallet.Engine.context;
  const held = AssetsController.state.assetsBalance[AccountsController.getAccountByAddress(owner)!.id];
  return Number(held?.[ETHER]?.amount) + counted().reduce((sum, amount) => sum + amount, 0);
};

const earn = () => wallet.Engine.context.EarnController;
const stakes = () => earn().state.pooled_staking[1]?.pooledStakes;

async function confirm(adding: Promise<AddTransactionResult>): Promise<void> {
  const { transactionMeta } = await adding;
  await wallet.approve(transactionMeta.id);
  await vi.waitFor(() => expect(wallet.read(transactionMeta.id)?.status).toBe('confirmed'), 30_000);
}

it('stakes, earns, unstakes a part and claims it, and matches the pool to the wei', async () => {
  const { createPooledStaking } = await import('./pooledStaking');
  const { readExitedAssets, readVault } = await import('./readVault');
  const pool = createPooledStaking('0x1');
  const control = controlWorld(world.url);
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const worth = async () =>
    readVault('0x1', {
      functionName: 'convertToAssets',
      args: [await readVault('0x1', { functionName: 'getShares', args: [owner as Hex] })],
    });

  await confirm(pool.createPooledStakingDeposit(`${parseEther('2')}`, owner));
  // The list and the service's figures update without a refresh.
  await vi.waitFor(() => expect(stakes()?.assets).toMatch(/^(2000000000|1999999999)/), 30_000);
  const { AssetsController, AccountsController } = wallet.Engine.context;
  const { id } = AccountsController.getAccountByAddress(owner)!;
  await vi.waitFor(
    () => expect(Number(AssetsController.state.assetsBalance[id]?.[VAULT_ASSET]?.amount)).toBeCloseTo(2, 6),
    30_000,
  );

  await control.run('world', 'moveClock', { seconds: 30 * 86_400 });
  await earn().refreshPooledStakes({ resetCache: true });
  expect(BigInt(stakes()!.assets)).toBe(await worth());
  expect(BigInt(stakes()!.lifetimeRewards)).toBeGreaterThan(parseEther('0.005'));

  await expect(pool.createPooledStakingUnstake(`${parseEther('3')}`, owner)).rejects.toThrow('more than is staked');
  // The total does not wait for the service, which may list the exit late.
  await control.setScenario('staking', 'exception');
  await confirm(pool.createPooledStakingUnstake(`${parseEther('0.5')}`, owner));
  await vi.waitFor(() => expect(counted()[1]).toBeCloseTo(0.5, 1), 30_000);
  await control.setScenario('staking', 'normal');
  await vi.waitFor(() => expect(stakes()?.exitRequests).toMatchObject([{ exitQueueIndex: '-1' }]), 45_000);
  await vi.waitFor(() => expect(counted()).toEqual([1.505, 0.5]), 30_000);

  await control.run('world', 'moveClock', { seconds: 5 * 86_400 });
  await earn().refreshPooledStakes({ resetCache: true });
  const [request] = stakes()!.exitRequests;
  expect(request).toMatchObject({ leftShares: '0' });
  const exit = {
    positionTicket: BigInt(request!.positionTicket),
    timestamp: BigInt(request!.timestamp),
    exitQueueIndex: BigInt(request!.exitQueueIndex),
  };
  await vi.waitFor(() => expect(counted()[1]).toBe(0.5), 30_000);
  expect(await readExitedAssets('0x1', owner as Hex, [exit])).toBe(BigInt(request!.claimedAssets!));
  const before = await chain.getBalance({ address: owner });
  const sumBefore = sumUp();
  const sums: number[] = [];
  wallet.Engine.controllerMessenger.subscribe('AssetsController:stateChange', () => sums.push(sumUp()));
  await confirm(pool.createPooledStakingClaim(owner, [request!]));
  const { txReceipt } = wallet.Engine.context.TransactionController.state.transactions.at(-1)!;
  const fee = BigInt(txReceipt!.gasUsed!) * BigInt(txReceipt!.effectiveGasPrice!);
  expect((await chain.getBalance({ address: owner })) - before).toBe(BigInt(request!.claimedAssets!) - fee);

  await vi.waitFor(() => expect(counted()[1]).toBe(0), 30_000);
  // At no time does the claimed ether count twice.
  expect(Math.max(...sums)).toBeCloseTo(sumBefore, 1);

  // Unstaking the whole shown balance leaves nothing behind, although it has earned since.
  await confirm(pool.createPooledStakingUnstake(stakes()!.assets, owner));
  expect(await worth()).toBe(0n);
});

it('reads, at the unlock, a stake that was mined while the wallet was locked', async () => {
  const { createPooledStaking } = await import('./pooledStaking');
  const control = controlWorld(world.url);
  const { KeyringController } = wallet.Engine.context;
  await earn().refreshPooledStakes({ resetCache: true });
  const before = BigInt(stakes()!.assets);
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  const { transactionMeta } = await createPooledStaking('0x1').createPooledStakingDeposit(`${parseEther('1')}`, owner);
  const approving = wallet.approve(transactionMeta.id);
  const becomes = (status: string) =>
    vi.waitFor(() => expect(wallet.read(transactionMeta.id)?.status).toBe(status), 30_000);
  await becomes('submitted');
  await KeyringController.setLocked();
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  await becomes('confirmed');
  await approving;
  await KeyringController.submitPassword(testWallets.funded.password);
  const staked = () => BigInt(stakes()?.assets ?? 0) - before;
  await vi.waitFor(() => expect(Number(staked()) / 1e18).toBeCloseTo(1, 6), 30_000);
}, 90_000);

it("never shows an account another one's stake, and drops late answers", async () => {
  const { AccountTreeController } = wallet.Engine.context;
  await earn().refreshPooledStakes({ resetCache: true });
  expect(stakes()?.exitRequests).toHaveLength(1);
  const entropySource = wallet.Engine.context.KeyringController.state.keyrings[0]!.metadata.id;
  const group = await wallet.Engine.context.MultichainAccountService.createNextMultichainAccountGroup({
    entropySource,
  });
  const control = controlWorld(world.url);
  await control.setScenario('staking', 'slow');
  const late = earn().refreshPooledStakes({ resetCache: true });
  AccountTreeController.setSelectedAccountGroup(group.id);
  expect(stakes()).toBeUndefined();
  await late;
  expect(stakes()?.account).not.toBe(owner);
  await control.setScenario('staking', 'normal');
});
