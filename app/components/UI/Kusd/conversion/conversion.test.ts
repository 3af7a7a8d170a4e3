/*
 * Runs one conversion from transaction to final balance against local chains with ids 1 and 59144.
 * Set-up starts the world, mints to the account and then starts the payer; the test waits for a
 * quote before it approves, settles and reads the kUSD balance.
 */
import type { Hex } from '@nembra/primitives';
import { connectToChain, type LocalWorld, stablecoins, testWallets } from 'local-world';
import { erc20Abi } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type Payer, startPayer } from '~/test/startPayer';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const KUSD = '0xaca92e438df0b2401ff60da7e4337b687a2435da';

let world: LocalWorld;
let wallet: Payer;
beforeAll(async () => {
  const started = await startAppWorld(1, 59144);
  ({ world } = started);
  for (const chain of started.chains) {
    await chain.mint({ token: stablecoins.usdc.address, to: from, amount: 500_000_000n }).catch(() => undefined);
  }
  wallet = await startPayer();
}, 120_000);
afterAll(async () => {
  // Optional because wallet is still undefined when set-up fails before the payer has started.
  await wallet?.stop();
  await world.stop();
});

const kusdOf = (chainId: number) =>
  connectToChain({ worldUrl: world.url, chainId }).readContract({
    address: KUSD,
    abi: erc20Abi,
    functionName: 'balanceOf',
    args: [from],
  });

it('a stablecoin is turned into kUSD on its own chain', async () => {
  const { addConversion } = await import('./addConversion');
  const payToken = { address: stablecoins.usdc.address, chainId: '0x1' };
  const { id } = await addConversion({ from, payToken, amount: 50_000_000n });
  // Quotes may arrive after addConversion resolves, so the state is polled. The pattern needs
  // exactly one quote, whatever its contents.
  await vi.waitFor(
    () => expect(wallet.pay.state.transactionData[id]).toMatchObject({ isLoading: false, quotes: [{}] }),
    20_000,
  );
  await wallet.approve(id);
  await wallet.settle(id, { status: 'confirmed' });
  // The bound equals the requested 50_000_000 units, and a surplus is accepted.
  expect(await kusdOf(1)).toBeGreaterThanOrEqual(50_000_000n);
}, 90_000);
