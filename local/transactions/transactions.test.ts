import type { KeyringController } from '@nembra/keyring-controller';
import { parseEther } from 'viem';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { crypto } from '~/platform/crypto';
import { connectToChain, type LocalWorld, startLocalWorld, testWallets } from '..';
import { openKeyring, payment, startWallet, type TestWalletInUse, type WalletOptions } from './startWallet';

const addresses = testWallets.manyAccounts.addresses.map((address) => address.toLowerCase() as `0x${string}`);
const recipient = '0x1111111111111111111111111111111111111111';

let world: LocalWorld;
let keyring: KeyringController;
let chain: ReturnType<typeof connectToChain>;
const wallets: TestWalletInUse[] = [];

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'manual' });
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  [keyring] = await Promise.all([openKeyring(crypto), chain.getBlockNumber()]);
}, 30_000);
afterAll(() => world.stop());
afterEach(() => {
  for (const wallet of wallets.splice(0)) wallet.stop();
});

function start(options: Partial<WalletOptions> = {}): TestWalletInUse {
  const wallet = startWallet({ worldUrl: world.url, keyring, ...options });
  wallets.push(wallet);
  return wallet;
}

it('takes a payment from the request to its block', async () => {
  const from = addresses[0]!;
  const wallet = start();
  const { id, hash } = await wallet.send(payment({ from, to: recipient, valueWei: parseEther('1') }));
  expect(wallet.read(id)).toMatchObject({ status: 'submitted', hash, txParams: { nonce: '0x0', gas: '0x5208' } });
  await chain.mine({ blocks: 1 });
  await vi.waitFor(() => expect(wallet.read(id)?.status).toBe('confirmed'), 5_000);
  expect(await chain.getBalance({ address: recipient })).toBe(parseEther('1'));
});
