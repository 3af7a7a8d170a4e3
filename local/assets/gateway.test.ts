import type { KeyringControllerEvents } from '@nembra/keyring-controller';
import { buildEvmCaip19AssetId } from '@nembra/primitives';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import { afterAll, afterEach, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { connectToChain, controlWorld, type LocalWorld, startLocalWorld, testWallets } from '..';
import { judgedTokens } from '../chain/judgedTokens';
import { BANK } from '../chain/tokens';

const [address] = testWallets.funded.addresses;
const ETHER = 'eip155:1/slip44:60';
const NEW_TOKEN = buildEvmCaip19AssetId(judgedTokens.risky.address, '0x1');

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let stop: (() => Promise<void>) | undefined;

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', world.url);
  await import('~/test/startWallet');
});
afterEach(async () => {
  await stop?.();
  await control().setScenario('gateway', 'normal');
});
afterAll(() => world.stop());

const control = () => controlWorld(world.url);
const soon = <Value>(read: () => Value) => expect.poll(read, { interval: 20 });
const readLines = () => control().run('gateway', 'readLines', {});

async function start() {
  const { startSignedInWallet } = await import('~/test/startWallet');
  const { Engine } = await import('~/core/Engine');
  const wallet = await startSignedInWallet();
  stop = wallet.stop;
  const { context } = Engine;
  const { AccountsController, AssetsController, BackendWebSocketService } = context;
  await context.AuthenticationController.performSignIn();
  context.NetworkEnablementController.enableNetwork('0x1');
  const { id } = AccountsController.getSelectedAccount();
  await soon(() => AssetsController.state.balanceStatus[id]?.['eip155:1']).toBe('fresh');
  await soon(() => BackendWebSocketService.getConnectionInfo().state).toBe('connected');
  await soon(readLines).toEqual([[`account-activity.v1.eip155:0:${address.toLowerCase()}`]]);
  // Stop polling.
  context.ClientController.setUiOpen(false);
  const amountOf = (assetId: string) => AssetsController.state.assetsBalance[id]?.[assetId as typeof ETHER]?.amount;
  return { ...context, id, amountOf };
}

async function pay(wei: bigint): Promise<string> {
  const hash = await chain.sendTransaction({ account: BANK, to: address, value: wei, chain: null });
  await chain.waitForTransactionReceipt({ hash });
  const { formatEther } = await import('viem');
  return formatEther(await chain.getBalance({ address }));
}

it('shows a payment at once and exactly, adds a new token, and removes one that is spent completely', async () => {
  const { amountOf } = await start();
  const balance = await pay(1_000_000_000_000_000_007n);
  await soon(() => amountOf(ETHER)).toBe(balance);

  expect(amountOf(NEW_TOKEN)).toBeUndefined();
  await chain.mint({ token: judgedTokens.risky.address, to: address, amount: 5n });
  await soon(() => amountOf(NEW_TOKEN)).toBe('0.000000000000000005');

  await chain.impersonateAccount({ address });
  const { erc20Abi } = await import('viem');
  const sale = {
    address: judgedTokens.risky.address,
    abi: erc20Abi,
    functionName: 'transfer',
    args: [BANK, 5n],
  } as const;
  await chain.writeContract({ ...sale, account: address, chain: null });
  await soon(() => Number(amountOf(NEW_TOKEN) ?? 0)).toBe(0);
});

it('adds no new token while detection is off', async () => {
  const { amountOf, PreferencesController } = await start();
  PreferencesController.setUseTokenDetection(false);
  const stranger = await chain.deploy('Token', ['Stranger', 'STR', 18]);
  await chain.mint({ token: stranger, to: address, amount: 5n });
  const balance = await pay(3n);
  await soon(() => amountOf(ETHER)).toBe(balance);
  expect(amountOf(buildEvmCaip19AssetId(stranger, '0x1'))).toBeUndefined();
});

it.each(['unruly', 'nonsense'])('ends with the right balance however %s the pushes are', async (scenario) => {
  const { AssetsController, amountOf } = await start();
  await control().setScenario('gateway', scenario);
  const before = amountOf(ETHER);
  const seen = new Set<string | undefined>();
  const { assetsBalance } = AssetsController.state;
  const watch = setInterval(() => seen.add(amountOf(ETHER)), 5);
  const balances = [await pay(5n), await pay(6n), await pay(7n)];
  if (scenario === 'unruly') await soon(() => amountOf(ETHER)).toBe(balances.at(-1));
  await new Promise((resolve) => setTimeout(resolve, 2500));
  clearInterval(watch);
  // Each shown balance was correct at some time.
  expect([before, ...balances]).toEqual(expect.arrayContaining([...seen]));
  expect(Object.keys(AssetsController.state.assetsBalance)).toEqual(Object.keys(assetsBalance));
});

it('corrects a push that reports an outdated balance', async () => {
  const { amountOf } = await start();
  const balance = await pay(9n);
  await soon(() => amountOf(ETHER)).toBe(balance);
  const updates = [{ asset: { type: ETHER, unit: 'ETH', decimals: 18 }, postBalance: { amount: '1' } }];
  const data = { address, chain: 'eip155:1', block: 1e9, updates };
  const { Engine } = await import('~/core/Engine');
  const seen: unknown[] = [];
  Engine.controllerMessenger.subscribe('AssetsController:stateChange', () => void seen.push(amountOf(ETHER)));
  await control().run('gateway', 'pushActivity', { address, data });
  // The wrong balance may be shown only briefly: the next read corrects it.
  await soon(() => seen).toContain('0.000000000000000001');
  await soon(() => amountOf(ETHER)).toBe(balance);
  // The push named a block far ahead. Later payments must still count.
  const next = await pay(10n);
  await soon(() => amountOf(ETHER)).toBe(next);
});

it('ignores a push with other decimals for a known coin', async () => {
  const { amountOf } = await start();
  const balance = await pay(4n);
  await soon(() => amountOf(ETHER)).toBe(balance);
  const seen = new Set<string | undefined>();
  const watch = setInterval(() => seen.add(amountOf(ETHER)), 5);
  const updates = [
    { asset: { type: ETHER, unit: 'ETH', decimals: 6 }, postBalance: { amount: '1000000000000000000' } },
  ];
  const data = { address, chain: 'eip155:1', block: 1e9, updates };
  await control().run('gateway', 'pushActivity', { address, data });
  await new Promise((resolve) => setTimeout(resolve, 1500));
  clearInterval(watch);
  expect([...seen]).toEqual([balance]);
});

it('catches up after a lost connection without subscribing twice, and disconnects when the wallet locks', async () => {
  const { amountOf, BackendWebSocketService, KeyringController } = await start();
  await BackendWebSocketService.disconnect();
  await soon(readLines).toEqual([]);
  const balance = await pay(11n);
  expect(amountOf(ETHER)).not.toBe(balance);
  await BackendWebSocketService.connect();
  await soon(() => amountOf(ETHER)).toBe(balance);

  await control().run('world', 'dropSockets', { of: 'gateway' });
  await soon(() => BackendWebSocketService.getConnectionInfo().connections).toBe(3);
  const again = await pay(12n);
  await soon(() => amountOf(ETHER)).toBe(again);
  await soon(readLines).toEqual([[`account-activity.v1.eip155:0:${address.toLowerCase()}`]]);

  await KeyringController.setLocked();
  await soon(readLines).toEqual([]);
  await BackendWebSocketService.connect();
  expect(BackendWebSocketService.getConnectionInfo().state).toBe('disconnected');
});

it('subscribes only to the selected account', async () => {
  const { AccountsController, AccountTreeController, AssetsController, BackendWebSocketService, KeyringController } =
    await start();
  const { generatePrivateKey, privateKeyToAddress } = await import('viem/accounts');
  const privateKey = generatePrivateKey();
  const other = privateKeyToAddress(privateKey);
  const first = AccountTreeController.getSelectedAccountGroup();
  await KeyringController.importAccountWithStrategy('privateKey', [privateKey]);
  const account = AccountsController.getAccountByAddress(other)!;
  AccountsController.setSelectedAccount(account.id);
  await soon(readLines).toEqual([[`account-activity.v1.eip155:0:${other.toLowerCase()}`]]);
  const hash = await chain.sendTransaction({ account: BANK, to: other, value: 5n, chain: null });
  await chain.waitForTransactionReceipt({ hash });
  await soon(() => AssetsController.state.assetsBalance[account.id]?.[ETHER]?.amount).toBe('0.000000000000000005');
  // Select an account while disconnected: the next connection subscribes only to it.
  await BackendWebSocketService.disconnect();
  AccountTreeController.setSelectedAccountGroup(first as never);
  const send = vi.spyOn(WebSocket.prototype, 'send');
  onTestFinished(() => send.mockRestore());
  await BackendWebSocketService.connect();
  await soon(readLines).toEqual([[`account-activity.v1.eip155:0:${address.toLowerCase()}`]]);
  expect(send.mock.calls.join().toLowerCase()).not.toContain(other.toLowerCase());
});

it('replaces a connection that has gone silent', async () => {
  const { AuthenticationController, BackendWebSocketService } = await start();
  await BackendWebSocketService.disconnect();
  const { BackendWebSocketService: Service } = await import('@nembra/backend-streams');
  const { TestRootMessenger } = await import('@nembra/test-kit');
  const { getBackendWebSocketServiceMessenger } = await import('~/core/Engine/controllers/backend-web-socket-service');
  const root = new TestRootMessenger<AuthenticationControllerActions, KeyringControllerEvents>();
  root.answer({
    'AuthenticationController:getBearerToken': () => AuthenticationController.getBearerToken(),
    'AuthenticationController:isSignedIn': () => true,
  });
  const url = `${world.url.replace('http', 'ws')}/gateway/v1`;
  const messenger = getBackendWebSocketServiceMessenger(root as never);
  const service = new Service({ messenger, url, silenceMs: 150 });
  onTestFinished(() => service.destroy());
  root.publishAs('KeyringController:unlock');
  await soon(() => service.getConnectionInfo()).toEqual({ state: 'connected', connections: 1 });
  await control().setScenario('gateway', 'silent');
  await soon(() => service.getConnectionInfo().state).not.toBe('connected');
  // On a busy machine the connection may have been replaced before.
  const { connections } = service.getConnectionInfo();
  await control().setScenario('gateway', 'normal');
  await soon(() => service.getConnectionInfo()).toEqual({ state: 'connected', connections: connections + 1 });
});
