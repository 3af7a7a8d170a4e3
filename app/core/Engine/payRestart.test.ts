import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { type connectToChain, type controlWorld, type LocalWorld, stablecoins, testWallets, tokens } from 'local-world';
import { type Address, erc20Abi } from 'viem';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type Payer, startPayer } from '~/test/startPayer';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const recipient: Hex = '0x00000000000000000000000000000000000face1';
const dollar = stablecoins.arbitrumUsdc.address;
const FIFTY = 50_000_000n;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let arbitrum: ReturnType<typeof connectToChain>;
let wallet: Payer;

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain, arbitrum],
  } = await startAppWorld(1, 42161));
  // Without flags, no account can run several calls as one.
  await control.setScenario('flags', 'empty');
  wallet = await startPayer();
});
afterEach(async () => {
  await control.setScenario('relay', 'normal');
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
});
afterAll(async () => {
  await wallet?.stop();
  await world.stop();
});

const balanceOf = (token: Address, owner: Address, of: typeof chain) =>
  of.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });
const countSent = () => chain.getTransactionCount({ address: from });
const stepsOf = (id: string) =>
  wallet.TransactionController.state.transactions
    .filter(({ paysFor }) => paysFor === id)
    .map(({ type, status }) => [type, status].join(' '));

async function begin(token: Hex) {
  const had = await balanceOf(dollar, recipient, arbitrum);
  const id = await wallet.addDeposit({ to: recipient, token: dollar, units: FIFTY });
  await wallet.payWith(id, token);
  return { id, had, sent: await countSent() };
}
async function restart(): Promise<void> {
  await wallet.stop();
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  wallet = await startPayer({ isNew: false });
}

it('killed after the approval: nothing is paid, and the payment says so', async () => {
  const { id, sent } = await begin(tokens.coin.address);
  const held = await balanceOf(tokens.coin.address, from, chain);
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  void wallet.approve(id).catch(() => {});
  await vi.waitFor(() => expect(stepsOf(id)).toEqual(['tokenMethodApprove submitted']), 30_000);
  await restart();
  await wallet.settle(id, { status: 'failed', error: { name: 'PayError' } });
  expect(await balanceOf(tokens.coin.address, from, chain)).toBe(held);
  expect(await countSent()).toBe(sent + 1);
});

it('killed before the deposit is mined: it arrives, once', async () => {
  const { id, had, sent } = await begin(ZERO_ADDRESS);
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  void wallet.approve(id).catch(() => {});
  await vi.waitFor(() => expect(stepsOf(id)).toEqual(['predictRelayDeposit submitted']), 30_000);
  await restart();
  await wallet.settle(id, { status: 'confirmed' });
  expect((await balanceOf(dollar, recipient, arbitrum)) - had).toBe(FIFTY);
  expect(await countSent()).toBe(sent + 1);
});

it('killed while the provider has the money: it is followed to its end', async () => {
  await control.setScenario('relay', 'held');
  const { id, had, sent } = await begin(ZERO_ADDRESS);
  await wallet.approve(id);
  await vi.waitFor(() => expect(stepsOf(id)).toEqual(['predictRelayDeposit confirmed']), 30_000);
  await restart();
  expect(wallet.read(id)?.status).toBe('signed');
  await control.setScenario('relay', 'normal');
  await wallet.settle(id, { status: 'confirmed' });
  expect((await balanceOf(dollar, recipient, arbitrum)) - had).toBe(FIFTY);
  expect(await countSent()).toBe(sent + 1);
});

it('a deposit that was taken for lost arrives after all: the payment goes on', async () => {
  const { id, had, sent } = await begin(ZERO_ADDRESS);
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  void wallet.approve(id).catch(() => {});
  await vi.waitFor(() => expect(stepsOf(id)).toEqual(['predictRelayDeposit submitted']), 30_000);
  const step = wallet.TransactionController.state.transactions.find(({ paysFor }) => paysFor === id)!;
  wallet.TransactionController.failTransaction(step.id, new Error('The node has lost it'));
  await wallet.settle(id, { status: 'failed' });
  await restart();
  await wallet.settle(id, { status: 'confirmed' });
  expect(wallet.read(id)?.error).toBeUndefined();
  expect((await balanceOf(dollar, recipient, arbitrum)) - had).toBe(FIFTY);
  expect(await countSent()).toBe(sent + 1);
});

it('locked between the approval and the deposit: nothing is paid, and the payment says so', async () => {
  const { id, had } = await begin(tokens.dollar.address);
  const held = await balanceOf(tokens.dollar.address, from, chain);
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  void wallet.approve(id).catch(() => {});
  await vi.waitFor(() => expect(stepsOf(id)).toEqual(['tokenMethodApprove submitted']), 30_000);
  await wallet.KeyringController.setLocked();
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  await wallet.settle(id, { status: 'failed', error: { message: 'The wallet is locked' } });
  expect(await balanceOf(tokens.dollar.address, from, chain)).toBe(held);
  expect(await balanceOf(dollar, recipient, arbitrum)).toBe(had);
});
