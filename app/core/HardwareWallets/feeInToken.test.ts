import type { Hex } from '@nembra/primitives';
import type { connectToChain, controlWorld, LocalWorld } from 'local-world';
import { erc20Abi, parseEther, toHex } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { addLedgerAccount } from '~/test/addLedgerAccount';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine, tokenPayment } from '~/test/startEngine';

const BNB = 56;
const to = `0x${'78'.repeat(20)}` as const;
let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;
let from: Hex;
let hardware: typeof import('~/core/HardwareWallets');

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain],
  } = await startAppWorld(BNB));
  wallet = await startEngine();
  hardware = await import('~/core/HardwareWallets');
  hardware.hardwareWalletSession.subscribe(() => {});
  from = await addLedgerAccount(hardware);
}, 180_000);
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

it('asks', async () => {
  const token = await chain.deploy('Token', ['Bundle Dollar', 'BUSD', 6]);
  await chain.mint({ token, to: from, amount: 1_000_000_000n });
  await control.run('vigilo', 'offer', { chainId: BNB, feeToken: token });
  const networkClientId = wallet.Engine.context.NetworkController.findNetworkClientIdByChainId(toHex(BNB));
  const log: unknown[] = [];
  const { TransactionController } = wallet.Engine.context;
  hardware.hardwareWalletSession.subscribe(() => {
    const { status } = hardware.hardwareWalletSession.getState().connectionState;
    log.push(
      [status, ...TransactionController.state.transactions.map(({ type, status }) => `${type}:${status}`)].join(' '),
    );
  });
  const { transactionMeta } = await wallet.add(tokenPayment({ from, token, to, units: 5_000_000n }), {
    networkClientId,
  });
  const { id } = transactionMeta;
  await vi.waitFor(() => expect(wallet.read(id)?.selectedGasFeeToken).toBe(token), 15_000);
  await wallet.approve(id).catch((error) => log.push(String(error)));
  process.stderr.write(JSON.stringify(log, null, 1));
  await chain.setBalance({ address: from, value: parseEther('1') });
  log.length = 0;
  const plain = await wallet.add({ from, to, value: '0x1' }, { networkClientId });
  await wallet.approve(plain.transactionMeta.id).catch((error) => log.push(String(error)));
  process.stderr.write(JSON.stringify(log, null, 1));
}, 120_000);
