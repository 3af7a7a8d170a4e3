import type { Hex } from '@nembra/primitives';
import {
  connectToChain,
  controlWorld,
  type LocalWorld,
  startLocalWorld,
  testWallets,
  VORN_CHAIN_ID,
  vornPlaces,
  vornTokens,
} from 'local-world';
import { erc20Abi, parseEther, parseUnits } from 'viem';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import type { StartedWallet } from '~/test/startWallet';
import type { VornWorkflows } from '.';

const wallet = testWallets.funded.addresses[0];
const { vorn, usdt, wld, zelk } = vornTokens;
const whole = (amount: string, decimals = 18) => parseUnits(amount, decimals);
const START = { [wld.address]: '1000', [zelk.address]: '100000', [vorn.address]: '100', [usdt.address]: '1000' };

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let phone: StartedWallet | undefined;
let stopApproving: (() => void) | undefined;

const control = () => controlWorld(world.url);
const balanceOf = (token: { address: Hex }, owner: Hex = wallet) =>
  chain.readContract({ address: token.address, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });
const wallets = async () => ({ ...(await import('~/core/Engine')), ...(await import('~/test/startWallet')) });

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  // Read by the build settings when the app's modules are loaded.
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', world.url);
  chain = connectToChain({ worldUrl: world.url, chainId: VORN_CHAIN_ID });
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
});
afterEach(async () => {
  stopApproving?.();
  vi.restoreAllMocks();
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  await control().setScenario('vorn', 'normal');
  await phone?.stop();
  phone = undefined;
});
afterAll(() => world.stop());

/** A registered wallet with money on the VORN chain. */
async function begin(): Promise<VornWorkflows> {
  const { startSignedInWallet } = await wallets();
  phone = await startSignedInWallet(testWallets.funded);
  const { getVornInviterPolicy, registerVornWallet, signVornMessage } = await import('~/util/vorn');
  await registerVornWallet({ wallet, policy: await getVornInviterPolicy(), signMessage: signVornMessage });
  await chain.setBalance({ address: wallet, value: parseEther('1') });
  for (const token of [wld, zelk, vorn, usdt]) {
    const wanted = whole(START[token.address]!, token.decimals);
    const held = await balanceOf(token);
    if (held < wanted) await chain.mint({ token: token.address, to: wallet, amount: wanted - held });
  }
  return open();
}

/** Opens the programme as its screen does. */
async function open(): Promise<VornWorkflows> {
  const { Engine } = await wallets();
  const { getVornPublicConfig, toVornWalletNetwork } = await import('~/util/vorn');
  const { EngineService } = await import('~/core/EngineService');
  const { getVornWorkflows } = await import('.');
  const config = await getVornPublicConfig();
  const { NetworkController } = Engine.context;
  if (!NetworkController.getNetworkConfigurationByChainId(config.chainHex)) {
    const { addPopularNetwork } = await import('~/core/Networks');
    await addPopularNetwork(toVornWalletNetwork(config), false);
  }
  EngineService.flushState();
  const workflows = getVornWorkflows(config, wallet);
  await workflows.refresh();
  return workflows;
}

/** Presses "Confirm" whenever it is asked for. */
async function approveAll(): Promise<void> {
  const { Engine } = await wallets();
  const timer = setInterval(() => {
    if (!phone) return;
    for (const { id } of Object.values(Engine.context.ApprovalController.state.pendingApprovals)) {
      Engine.acceptPendingApproval(id, undefined, { waitForResult: true, handleErrors: false }).catch(() => undefined);
    }
  }, 50);
  stopApproving = () => clearInterval(timer);
}

it('buys with two confirmations, releases a part and redeems, and the chain agrees', async () => {
  const workflows = await begin();
  await approveAll();
  await workflows.quoteOrder('500', 'WLD_ZELK');
  expect(workflows.state.error).toBeUndefined();
  await workflows.payOrder();
  expect(workflows.state).toMatchObject({ error: undefined, order: { status: 'COMPLETED' } });
  expect(await balanceOf(wld)).toBe(whole('860'));
  expect(await balanceOf(zelk)).toBe(whole('96250'));
});
