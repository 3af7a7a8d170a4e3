import type { Hex } from '@nembra/primitives';
import {
  connectToChain,
  controlWorld,
  type LocalWorld,
  startLocalWorld,
  testWallets,
  VORN_CHAIN_ID,
  vornTokens,
} from 'local-world';
import { erc20Abi, parseEther, parseUnits } from 'viem';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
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

/** Presses "Confirm" as often as it may. Resolves when it is asked once more. */
function approve(times = Number.POSITIVE_INFINITY): Promise<void> {
  const answered = new Set<string>();
  stopApproving?.();
  return new Promise((resolve) => {
    const timer = setInterval(() => {
      if (!EngineHolder.isRunning) return;
      const { ApprovalController } = EngineHolder.context;
      for (const id of Object.keys(ApprovalController.state.pendingApprovals).filter((one) => !answered.has(one))) {
        if (answered.size >= times) {
          clearInterval(timer);
          resolve();
          return;
        }
        answered.add(id);
        ApprovalController.acceptRequest(id, undefined, { waitForResult: true }).catch(() => undefined);
      }
    }, 20);
    stopApproving = () => clearInterval(timer);
  });
}

/** Resolves when such a request goes out, or has done its work. What has sent it never hears of it again. */
function cutOff(request: RegExp, when: 'before' | 'after', time = 1): Promise<void> {
  const send = globalThis.fetch;
  let count = 0;
  approve();
  return new Promise((resolve) => {
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
      if (!request.test(`${init?.method} ${url} ${init?.body}`) || ++count !== time) return send(url, init);
      if (when === 'after') await send(url, init);
      resolve();
      return new Promise(() => undefined);
    });
  });
}

/** The app is killed, and opened again on what it has left. */
async function restart(): Promise<VornWorkflows> {
  const { Engine, startWallet } = await wallets();
  const { takeSnapshot, restoreSnapshot } = await import('~/test/phoneSnapshot');
  const { Authentication } = await import('~/core/Authentication');
  const left = await takeSnapshot();
  stopApproving?.();
  phone = undefined;
  await Engine.destroyEngine();
  vi.mocked(globalThis.fetch).mockRestore?.();
  await restoreSnapshot(left);
  phone = await startWallet();
  await Authentication.unlockWallet({ password: testWallets.funded.password });
  return open();
}

const SEND = /eth_sendRawTransaction/;
const CREATE = /^POST \S+\/orders /;
const ATTACH = /^POST \S+\/payment-tx /;

describe('an order', () => {
  it.each<[string, () => Promise<void>]>([
    ['before its creation', () => cutOff(CREATE, 'before')],
    ['after its creation', () => cutOff(CREATE, 'after')],
    ['on the first confirmation', () => approve(0)],
    ['right after the first payment was sent', () => cutOff(SEND, 'after')],
    ['before the first payment is booked', () => cutOff(ATTACH, 'before')],
    ['after the first payment was booked', () => cutOff(ATTACH, 'after')],
    ['on the second confirmation', () => approve(1)],
    ['right after the second payment was sent', () => cutOff(SEND, 'after', 2)],
    ['before the second payment is booked', () => cutOff(ATTACH, 'before', 2)],
  ])('is paid once and booked once when the app is killed %s', async (_, waitForTheEnd) => {
    let workflows = await begin();
    const before = await Promise.all([balanceOf(wld), balanceOf(zelk)]);
    const positions = workflows.state.positions!.length;
    await workflows.quoteOrder('50', 'WLD_ZELK');
    const end = waitForTheEnd();
    workflows.payOrder();
    await end;

    workflows = await restart();
    approve();
    if (!workflows.state.order) await workflows.quoteOrder('50', 'WLD_ZELK');
    if (workflows.state.order?.status !== 'COMPLETED') await workflows.payOrder();
    expect(workflows.state).toMatchObject({ error: undefined, order: { status: 'COMPLETED' }, paymentsToReview: [] });
    expect(workflows.state.positions).toHaveLength(positions + 1);
    const after = await Promise.all([balanceOf(wld), balanceOf(zelk)]);
    expect(after.map((amount, index) => before[index]! - amount)).toEqual([whole('14'), whole('375')]);
  });
});
