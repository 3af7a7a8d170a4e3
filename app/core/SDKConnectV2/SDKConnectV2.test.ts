import { deflateRawSync } from 'node:zlib';
import { CAIP_CHANNEL } from '@nembra/page-provider';
import { controlWorld, createConnectLink, DappClient, RemoteProvider } from 'local-world';
import { type Hex, parseEther, recoverMessageAddress, toHex } from 'viem';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startDapps } from '~/test/startDapps';
import { alerts } from '~/util/alert';
import { gatherTables } from '~/util/tables';

const dapp = { name: 'Harbor', url: 'https://harbor.example' };
const message = toHex('Grüße vom Hafen');

let wallet: Awaited<ReturnType<typeof startDapps>>;
let sdk: typeof import('./index');
let remote: typeof import('~/core/RemoteConnections');
let relayUrl: string;
let otherAccount: Hex;

beforeAll(async () => {
  wallet = await startDapps();
  [sdk, remote] = await Promise.all([import('./index'), import('~/core/RemoteConnections')]);
  gatherChannel();
  relayUrl = `${wallet.world.url.replace('http', 'ws')}/connect-relay/connection/websocket`;
  const privateKey = generatePrivateKey();
  otherAccount = privateKeyToAddress(privateKey);
  await wallet.Engine.context.KeyringController.importAccountWithStrategy('privateKey', [privateKey]);
  await remote.RemoteConnections.startSDKServicesInitialization();
});
afterAll(() => wallet?.stop());
beforeEach(async () => {
  wallet.user.answer = 'accept';
  wallet.user.asked.length = 0;
  alerts.clear();
  await control().setScenario('connect-relay', 'normal');
});

const gatherChannel = () =>
  gatherTables({ remote: () => ({ channels: { sdkConnectV2: () => sdk.sdkConnectV2Channel } }) });
const control = () => controlWorld(wallet.world.url);
const open = (link: string) => sdk.getSdkConnectV2Registry().handleMwpDeeplink(link);
const list = () => remote.RemoteConnections.list().map(({ id }) => id);
const permissionsOf = (subject: string) => wallet.permissions.getPermittedAccounts(subject, { ignoreLock: true });

async function connect() {
  const client = await DappClient.create({ relayUrl });
  const provider = new RemoteProvider(client);
  await Promise.all([open(createConnectLink(client.request, { dapp })), client.accept()]);
  await provider.request({ method: 'eth_requestAccounts' });
  const sign = (options?: { expiresAt: number }) =>
    provider.request<Hex>({ method: 'personal_sign', params: [message, wallet.address] }, options);
  return { client, provider, sign, id: client.request.id };
}

it('signs and pays for a remote app, and never shows it an account without permission', async () => {
  const { provider, sign, id } = await connect();
  expect(await recoverMessageAddress({ message: { raw: message }, signature: await sign() })).toBe(wallet.address);
  const to = '0x00000000000000000000000000000000000000a1';
  const payment = { from: wallet.address, to, value: toHex(parseEther('0.25')) };
  await provider.request({ method: 'eth_sendTransaction', params: [payment] });
  await vi.waitFor(async () => expect(await wallet.chain.getBalance({ address: to })).toBe(parseEther('0.25')));
  wallet.user.answer = 'reject';
  await expect(sign()).rejects.toMatchObject({ code: 4001 });
  const { AccountsController } = wallet.Engine.context;
  const other = AccountsController.getAccountByAddress(otherAccount);
  AccountsController.setSelectedAccount(other?.id ?? '');
  expect(await provider.request({ method: 'eth_accounts' })).toEqual([wallet.address]);
  expect(list()).toContain(id);
  expect(provider.heard.join().toLowerCase()).not.toContain(otherAccount.slice(2).toLowerCase());
});

it('shows a request that came while the wallet was locked once, after the unlock, even if it is repeated', async () => {
  const { sign } = await connect();
  wallet.user.asked.length = 0;
  await wallet.Engine.context.KeyringController.setLocked();
  const signature = sign();
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(wallet.user.asked).toEqual([]);
  await wallet.Authentication.unlockWallet({ password: 'funded-wallet-password' });
  expect(await signature).toMatch(/^0x/);
  await control().run('connect-relay', 'repeatAll', {});
  await control().run('world', 'dropSockets', { of: 'connect-relay' });
  await sign();
  expect(wallet.user.asked).toEqual(['personal_sign', 'personal_sign']);
});

it('does not tell a remote app that its accounts are gone when the wallet locks', async () => {
  const { provider } = await connect();
  const params = { optionalScopes: { 'eip155:1': {} } };
  await provider.request({ method: 'wallet_createSession', params }, { channel: CAIP_CHANNEL });
  provider.notifications.length = 0;
  await wallet.Engine.context.KeyringController.setLocked();
  await wallet.Authentication.unlockWallet({ password: 'funded-wallet-password' });
  await vi.waitFor(() =>
    expect(provider.notifications.at(-1)).toMatchObject({
      method: 'wallet_sessionChanged',
      params: { sessionScopes: { 'eip155:1': { accounts: [`eip155:1:${wallet.address}`] } } },
    }),
  );
  expect(JSON.stringify(provider.notifications)).not.toMatch(/"accounts":\[\]|"isUnlocked":false/);
});

it('lets an app ask again when the wallet was locked before an answer', async () => {
  const client = await DappClient.create({ relayUrl });
  const provider = new RemoteProvider(client);
  await Promise.all([open(createConnectLink(client.request, { dapp })), client.accept()]);
  wallet.user.answer = 'leave';
  const connecting = provider.request({ method: 'eth_requestAccounts' }).catch(({ code }) => code);
  await vi.waitFor(() => expect(wallet.user.asked).toHaveLength(1));
  await wallet.Engine.context.KeyringController.setLocked();
  expect(await connecting).toBe(4001);
  await wallet.Authentication.unlockWallet({ password: 'funded-wallet-password' });
  wallet.user.answer = 'accept';
  expect(await provider.request({ method: 'eth_requestAccounts' })).toEqual([wallet.address]);
});

it('withdraws a waiting payment when its app switches to another network', async () => {
  wallet.user.chains = ['eip155:1', 'eip155:137'];
  const { provider } = await connect();
  Object.assign(wallet.user, { chains: ['eip155:1'], answer: 'leave' });
  const params = [{ from: wallet.address, to: otherAccount, value: '0x1' }];
  const payment = expect(provider.request({ method: 'eth_sendTransaction', params })).rejects.toMatchObject({
    code: 4001,
  });
  await vi.waitFor(() => expect(wallet.user.asked).toContain('transaction'));
  await provider.request({ method: 'wallet_switchEthereumChain', params: [{ chainId: '0x89' }] });
  await payment;
});

it('withdraws a question when it expires', async () => {
  const { sign } = await connect();
  wallet.user.answer = 'leave';
  const { ApprovalController } = wallet.Engine.context;
  // The request must not expire before it is shown: a busy wallet would then skip the question.
  const signature = sign({ expiresAt: Date.now() + 4_000 }).catch((error: unknown) => error);
  await vi.waitFor(() => expect(Object.keys(ApprovalController.state.pendingApprovals)).toHaveLength(1));
  await signature;
  expect(ApprovalController.state.pendingApprovals).toEqual({});
});

it('ends a connection at once while the relay is down, and notifies the app later', async () => {
  const { client, sign, id } = await connect();
  await control().setScenario('connect-relay', 'down');
  await control().run('world', 'dropSockets', { of: 'connect-relay' });
  const connection = remote.RemoteConnections.list().find((other) => other.id === id);
  await remote.RemoteConnections.disconnect(connection!);
  expect([list().includes(id), permissionsOf(id)]).toEqual([false, []]);
  await control().setScenario('connect-relay', 'normal');
  await client.ended;
  wallet.user.asked.length = 0;
  void sign();
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(wallet.user.asked).toEqual([]);
});

it('forgets an app that the user refuses, and one that leaves', async () => {
  const left = await connect();
  await left.client.end();
  await vi.waitFor(() => expect(permissionsOf(left.id)).toEqual([]));
  const client = await DappClient.create({ relayUrl });
  const provider = new RemoteProvider(client);
  await Promise.all([open(createConnectLink(client.request, { dapp })), client.accept()]);
  wallet.user.answer = 'reject';
  await expect(provider.request({ method: 'eth_requestAccounts' })).rejects.toMatchObject({ code: 4001 });
  await client.ended;
  expect(list()).not.toContain(left.id);
  expect(list()).not.toContain(client.request.id);
});

it('gives a link no permissions of another connection, and revokes none of them', async () => {
  const site = wallet.open('https://market.example');
  await site.provider.request({ method: 'eth_requestAccounts' });
  const connected = await connect();
  const thief = await DappClient.create({ relayUrl });
  const link = (id: string) => createConnectLink({ ...thief.request, id }, { dapp });
  for (const id of ['https://market.example', 'nembra', 'Nembra Mobile', 'a'.repeat(64)]) {
    await open(link(id));
    expect(alerts.getShown()?.message).toContain("can't be used");
    alerts.clear();
  }
  // The link uses the id of an existing connection, and changes nothing.
  await open(link(connected.id));
  expect(await connected.sign()).toMatch(/^0x/);
  // The id of a connection of another transport.
  const { RemoteTransport, createRemoteBridge } = remote;
  const other = crypto.randomUUID();
  createRemoteBridge({ transport: RemoteTransport.SDKv1, subject: other, claim: dapp, sendMessage: () => undefined });
  await open(link(other));
  expect(alerts.getShown()).toBeDefined();
  expect(list()).not.toContain(other);
  expect(permissionsOf('https://market.example')).toEqual([wallet.address]);
});

it.each<[string, () => string]>([
  ['is cut off', () => 'nembra://connect/mwp?p=%7B'],
  ['carries nothing', () => 'nembra://connect/mwp'],
  ['inflates to 800 MB', () => bomb()],
])('explains that a link is unusable if it %s, and accepts the next one', async (_what, create) => {
  await open(create());
  expect(alerts.getShown()?.message).toContain("can't be used");
  alerts.clear();
  const { id } = await connect();
  expect(list()).toContain(id);
});

/** Returns a short link that expands to an enormous text of zeros. */
function bomb(): string {
  const compressed = deflateRawSync(Buffer.alloc(200_000_000)).toString('base64');
  return `nembra://connect/mwp?c=1&p=${encodeURIComponent(compressed)}`;
}

it('continues after a restart, and stores no key in the clear', async () => {
  const { fileStorage } = await import('~/platform/file-storage');
  const { startWallet } = await import('~/test/startWallet');
  const { provider, sign, id } = await connect();
  const params = { optionalScopes: { 'eip155:1': {} } };
  await provider.request({ method: 'wallet_createSession', params }, { channel: CAIP_CHANNEL });
  // Adds a session whose connection was never completed.
  const { sessionstore } = await sdk.getSdkConnectV2Registry().hostapp.openLine(relayUrl);
  const session = (await sessionstore.get(id)) ?? expect.fail();
  const [stray, ownChannel, peerChannel] = ['', 'wallet:', 'dapp:'].map((kind) => kind + crypto.randomUUID());
  await sessionstore.set({ ...session, id: stray!, ownChannel: ownChannel!, peerChannel: peerChannel! });
  await wallet.wallet.stop();
  const signature = sign();
  const restarted = await startWallet();
  gatherChannel();
  await wallet.Authentication.unlockWallet({ password: 'funded-wallet-password' });
  await remote.RemoteConnections.startSDKServicesInitialization();
  expect(list()).toContain(id);
  expect(sessionstore.list()).toContain(id);
  expect(sessionstore.list()).not.toContain(stray);
  const { Engine } = wallet;
  await vi.waitFor(() => expect(Object.keys(Engine.context.ApprovalController.state.pendingApprovals)).toHaveLength(1));
  const [approval] = Object.keys(Engine.context.ApprovalController.state.pendingApprovals);
  await Engine.context.ApprovalController.acceptRequest(approval!, undefined, { waitForResult: true });
  expect(await signature).toMatch(/^0x/);
  // The app has not used its session since the restart, and still hears of changes.
  provider.notifications.length = 0;
  const { AccountsController } = Engine.context;
  const isSelected = AccountsController.getSelectedAccount().address === wallet.address;
  AccountsController.setSelectedAccount(
    AccountsController.getAccountByAddress(isSelected ? otherAccount : wallet.address)?.id ?? '',
  );
  await vi.waitFor(() => expect(provider.notifications.map(({ method }) => method)).toContain('wallet_sessionChanged'));
  const file = await fileStorage.read('remote-sdk-connect-v2');
  expect(file).toMatch(/^[0-9a-f]+$/);
  await remote.RemoteConnections.reset();
  expect(await fileStorage.read('remote-sdk-connect-v2')).toBeUndefined();
  expect(list()).toEqual([]);
  await restarted.stop();
});
