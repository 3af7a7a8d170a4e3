import type { Hex } from '@nembra/primitives';
import { connectToChain, type LocalWorld, startLocalWorld, testWallets, tokens } from 'local-world';
import { erc20Abi, parseUnits } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { type RunningWallet, startEngine, tokenPayment } from '~/test/startEngine';

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;
const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const to = `0x${'77'.repeat(20)}` as const;
const token = tokens.dollar.address;

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', world.url);
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  await chain.setBalance({ address: from, value: 0n });
  wallet = await startEngine();
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const balanceOf = (address: Hex) =>
  chain.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [address] });

it('pays with a token from an account without a coin, and does so twice', async () => {
  for (const round of [1n, 2n]) {
    const units = parseUnits('10', 6);
    const before = await balanceOf(from);
    const { transactionMeta, result } = await wallet.add(tokenPayment({ from, token, to, units }));
    const { id } = transactionMeta;
    await vi.waitFor(() => expect(wallet.read(id)?.selectedGasFeeToken).toBe(token), 5_000);
    const fee = BigInt(wallet.read(id)!.gasFeeTokens![0]!.amount);
    await wallet.approve(id);
    await result;
    await vi.waitFor(() => expect(wallet.read(id)?.status).toBe('confirmed'), 10_000);
    expect(await balanceOf(to)).toBe(units * round);
    expect(await balanceOf(from)).toBe(before - units - fee);
  }
}, 60_000);
