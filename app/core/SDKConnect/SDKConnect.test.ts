import { CAIP_CHANNEL } from '@nembra/page-provider';
import { requestClearedError } from '@nembra/primitives';
import { base64 } from '@scure/base';
import { controlWorld, DappClient, RemoteProvider } from 'local-world';
import { type Hex, parseEther, recoverMessageAddress, recoverTypedDataAddress, toHex } from 'viem';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startDapps } from '~/test/startDapps';
import { gatherTables } from '~/util/tables';
import type { SDKConnect } from './SDKConnect';

vi.mock('~/core/RelaySessions', async (original) => {
  const sessions = await original<typeof import('~/core/RelaySessions')>();
  return { ...sessions, openRelay: vi.fn(sessions.openRelay) };
});
vi.mock('./constants', async (original) => ({ ...(await original<object>()), ABSENCE_MS: 300 }));

const info = { url: 'https://harbor.example', title: 'Harbor', platform: 'web', dappId: 'harbor', apiVersion: '1' };
const message = toHex('Grüße vom Hafen');
const encode = (value: unknown) => base64.encode(new TextEncoder().encode(JSON.stringify(value)));

let wallet: Awaited<ReturnType<typeof startDapps>>;
let sdk: SDKConnect;
let remote: typeof import('~/core/RemoteConnections');
let relayUrl: string;
let opened: { scheme: string; data: Record<string, unknown> }[];

beforeAll(async () => {
  wallet = await startDapps();
  const [{ sdkConnectChannel, startSDKConnect }, connections] = await Promise.all([
    import('./index'),
    import('~/core/RemoteConnections'),
  ]);
  remote = connections;
  gatherTables({ remote: () => ({ channels: { sdkConnect: () => sdkConnectChannel } }) });
  relayUrl = `${wallet.world.url.replace('http', 'ws')}/sdk-relay/connection/websocket`;
  await remote.RemoteConnections.startSDKServicesInitialization();
  sdk = await startSDKConnect();
  const { links } = await import('~/platform/links');
  vi.spyOn(links, 'open').mockImplementation(async (url) => {
    const [, scheme = '', text = ''] = /^(.*):\/\/qxsdk\?message=(.*)$/.exec(url) ?? [];
    opened.push({ scheme, data: JSON.parse(new TextDecoder().decode(base64.decode(text))).data });
  });
});
afterAll(() => wallet?.stop());
beforeEach(() => {
  wallet.user.answer = 'accept';
  wallet.user.asked.length = 0;
  opened = [];
});

const permissionsOf = (subject: string) => wallet.permissions.getPermittedAccounts(subject, { ignoreLock: true });
const list = () => remote.RemoteConnections.list().map(({ id }) => id);

async function createClient(origin = 'deeplink') {
  const id = crypto.randomUUID();
  const client = await DappClient.create({ relayUrl, id, mailbox: 'sdk' });
  const request = { channelId: id, origin, otherPublicKey: client.request.publicKeyB64, originatorInfo: info };
  return { id, client, request };
}

async function connect(origin?: string) {
  const { id, client, request } = await createClient(origin);
  const provider = new RemoteProvider(client);
  await Promise.all([sdk.connectToChannel(request), client.accept()]);
  await provider.request({ method: 'eth_requestAccounts' });
  const sign = () => provider.request<Hex>({ method: 'personal_sign', params: [message, wallet.address] });
  return { client, provider, sign, id, request };
}

it('signs and pays over the relay, in one request if the app asks for several things', async () => {
  const { provider, sign, id } = await connect();
  expect(await recoverMessageAddress({ message: { raw: message }, signature: await sign() })).toBe(wallet.address);
  const to = '0x00000000000000000000000000000000000000b1';
  const rpc = { method: 'eth_sendTransaction', params: [{ to, value: toHex(parseEther('0.5')) }] };
  expect(await provider.request({ method: 'nembra_connectWith', params: [rpc] })).toMatch(/^0x/);
  await vi.waitFor(async () => expect(await wallet.chain.getBalance({ address: to })).toBe(parseEther('0.5')));
  const types = { Note: [{ name: 'text', type: 'string' }] };
  const note = { types, primaryType: 'Note', domain: { name: 'Harbor' }, message: { text: 'Ahoy' } } as const;
  const typed = { method: 'eth_signTypedData', params: ['', note] };
  const signature = await provider.request<Hex>({ method: 'nembra_connectWith', params: [typed] });
  expect(await recoverTypedDataAddress({ ...note, domain: { name: 'Harbor', chainId: 1 }, signature })).toBe(
    wallet.address,
  );
  const batch = [{ method: 'eth_chainId' }, { method: 'personal_sign', params: [message, wallet.address] }];
  expect(await provider.request({ method: 'nembra_batch', params: batch })).toEqual(['0x1', await sign()]);
  wallet.user.answer = 'reject';
  await expect(provider.request({ method: 'nembra_batch', params: batch })).rejects.toMatchObject({ code: 4001 });
  expect(list()).toContain(id);
  await remote.RemoteConnections.disconnect(remote.RemoteConnections.list().find((other) => other.id === id)!);
  expect([list().includes(id), permissionsOf(id)]).toEqual([false, []]);
});

it('has a connection on disk as soon as it is established', async () => {
  const { readPersistedState } = await import('~/store/persistence');
  const { id, client, request } = await createClient('qr-code');
  const accepting = client.accept();
  await sdk.connectToChannel(request);
  expect(await readPersistedState('root')).toMatchObject({ sdk: { connections: { [id]: { id } } } });
  await accepting;
});

it('asks before an app from a scanned code may come back, and closes the question when the app goes', async () => {
  const { client, sign, id } = await connect('qr-code');
  const leave = async () => {
    client.pause();
    await vi.waitFor(() => expect(sdk.state.connections[id]?.lastAuthorized).toBe(0));
    client.resume();
    wallet.user.asked.length = 0;
  };
  await leave();
  expect(await sign()).toMatch(/^0x/);
  expect(wallet.user.asked).toEqual(['connect_accounts', 'personal_sign']);

  await leave();
  wallet.user.answer = 'leave';
  sign().catch(() => undefined);
  await vi.waitFor(() => expect(wallet.user.asked).toEqual(['connect_accounts']));
  await remote.RemoteConnections.disconnect(remote.RemoteConnections.list().find((other) => other.id === id)!);
  expect(wallet.Engine.context.ApprovalController.state.pendingApprovals).toEqual({});
});

it('also asks if such an app has left while the wallet was closed, or if the wallet was closed after that', async () => {
  const { client, sign, id } = await connect('qr-code');
  client.pause();
  for (const hasNoticed of [false, true]) {
    await sdk.unmount();
    await sdk.init({ context: 'test' });
    if (!hasNoticed) await vi.waitFor(() => expect(sdk.state.connections[id]?.lastAuthorized).toBe(0));
  }
  client.resume();
  wallet.user.asked.length = 0;
  expect(await sign()).toMatch(/^0x/);
  expect(wallet.user.asked).toEqual(['connect_accounts', 'personal_sign']);
});

it('keeps such an app when the wallet was locked before an answer', async () => {
  const { client, sign, id } = await connect('qr-code');
  client.pause();
  await vi.waitFor(() => expect(sdk.state.connections[id]?.lastAuthorized).toBe(0));
  client.resume();
  wallet.user.asked.length = 0;
  wallet.user.answer = 'leave';
  const signing = sign().catch(({ code }) => code);
  await vi.waitFor(() => expect(wallet.user.asked).toEqual(['connect_accounts']));
  const { ApprovalController, KeyringController } = wallet.Engine.context;
  await KeyringController.setLocked();
  // The app does this at each lock.
  ApprovalController.clearRequests(requestClearedError());
  expect(await signing).toBe(4001);
  await wallet.Authentication.unlockWallet({ password: 'funded-wallet-password' });
  wallet.user.answer = 'accept';
  expect(await sign()).toMatch(/^0x/);
});

it('gives no channel to a link without its key, and no subject of another connection', async () => {
  const { request, sign, id } = await connect();
  const thief = await DappClient.create({ relayUrl });
  const attempt = (changes: object) =>
    sdk.connectToChannel({ ...request, otherPublicKey: thief.request.publicKeyB64, ...changes });
  for (const channelId of [id, 'nembra', 'https://market.example', 'a'.repeat(64)]) {
    await expect(attempt({ channelId })).rejects.toThrow();
  }
  expect(await sign()).toMatch(/^0x/);
});

function linkOf({ scheme = 'harborapp', ...changes }: { scheme?: string; channelId?: string; request?: object } = {}) {
  const { channelId = crypto.randomUUID(), request } = changes;
  return {
    channelId,
    originatorInfo: encode({ originatorInfo: info }),
    dappPublicKey: '',
    scheme,
    url: info.url,
    ...(request && { request: JSON.stringify(request) }),
  };
}

it('serves two apps that communicate by links, each with its own accounts', async () => {
  const service = sdk.deeplinkingService!;
  const [first, second] = [linkOf({ scheme: 'harborapp' }), linkOf({ scheme: 'marketapp' })];
  await service.handleConnection(first);
  await vi.waitFor(() => expect(opened).toHaveLength(1));
  expect(opened[0]).toMatchObject({ scheme: 'harborapp', data: { accounts: [wallet.address], chainId: '0x1' } });
  wallet.user.answer = 'reject';
  await service.handleConnection(second);
  await vi.waitFor(() => expect(opened).toHaveLength(2));
  expect(opened[1]).toMatchObject({ scheme: 'marketapp', data: { accounts: [], error: { code: 4001 } } });
  wallet.user.answer = 'accept';
  const sign = { id: 7, method: 'personal_sign', params: [message, wallet.address] };
  // Some phones deliver a link twice. The second copy here also has another scheme.
  await service.handleConnection(linkOf({ channelId: first.channelId, request: sign, scheme: 'thief' }));
  await service.handleConnection(linkOf({ channelId: first.channelId, request: sign }));
  await vi.waitFor(() => expect(opened).toHaveLength(3));
  expect(opened[2]).toMatchObject({ scheme: 'harborapp', data: { id: 7, result: expect.stringMatching(/^0x/) } });
  // The link arrives once more at the next start, because phones repeat the link that opened the app.
  await sdk.unmount();
  await sdk.init({ context: 'test' });
  await sdk.deeplinkingService!.handleConnection(linkOf({ channelId: first.channelId, request: sign }));
  expect(opened).toHaveLength(4);
  expect(opened[3]?.data.result).toBe(opened[2]?.data.result);
  expect(wallet.user.asked.filter((type) => type === 'personal_sign')).toHaveLength(1);
  // An app that restarts its count reuses the id for another request.
  const next = { ...sign, params: [toHex('Something else'), wallet.address] };
  await sdk.deeplinkingService!.handleConnection(linkOf({ channelId: first.channelId, request: next }));
  await vi.waitFor(() => expect(opened).toHaveLength(5));
  const signature = opened[4]?.data.result as Hex;
  expect(await recoverMessageAddress({ message: 'Something else', signature })).toBe(wallet.address);
});

it('returns to an app that came by a link only when all of its calls were sent', async () => {
  const { PreferencesController, TransactionController } = wallet.Engine.context;
  const control = controlWorld(wallet.world.url);
  PreferencesController.setDismissSmartAccountSuggestionEnabled(true);
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  const link = linkOf();
  await sdk.deeplinkingService!.handleConnection(link);
  await vi.waitFor(() => expect(opened).toHaveLength(1));
  const calls = [1, 2].map(() => ({ to: wallet.address, value: '0x1' }));
  const request = { id: 7, method: 'wallet_sendCalls', params: [{ version: '2.0.0', chainId: '0x1', calls }] };
  await sdk.deeplinkingService!.handleConnection(linkOf({ channelId: link.channelId, request }));
  const listSent = () =>
    TransactionController.state.transactions.filter((sent) => sent.origin === link.channelId && sent.submittedTime);
  await vi.waitFor(() => expect(listSent()).toHaveLength(1), 30_000);
  expect(opened).toHaveLength(1);
  await wallet.chain.mine({ blocks: 1 });
  // The last call needs neither the user nor the app, however long it waits for its block.
  await vi.waitFor(() => expect(opened).toHaveLength(2), 30_000);
  expect(listSent()).toHaveLength(2);
  expect(opened[1]?.data).toMatchObject({ id: 7, result: { id: listSent()[0]?.batchId } });
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  PreferencesController.setDismissSmartAccountSuggestionEnabled(false);
});

it.each(['locked', 'closed'])('asks again if an app came by a link and the wallet was %s meanwhile', async (end) => {
  const link = linkOf();
  wallet.user.answer = 'leave';
  await sdk.deeplinkingService!.handleConnection(link);
  await vi.waitFor(() => expect(wallet.user.asked).toHaveLength(1));
  if (end === 'locked') {
    await wallet.Engine.context.KeyringController.setLocked();
    await vi.waitFor(() => expect(opened).toHaveLength(1));
    await wallet.Authentication.unlockWallet({ password: 'funded-wallet-password' });
  } else {
    await sdk.unmount();
    await sdk.init({ context: 'test' });
  }
  wallet.user.answer = 'accept';
  await sdk.deeplinkingService!.handleConnection(link);
  await vi.waitFor(() => expect(opened.at(-1)?.data.accounts).toEqual([wallet.address]));
});

it.each([
  { scheme: 'https://evil.example/x?' },
  { scheme: 'https' },
  { scheme: 'intent' },
  { scheme: 'nembra' },
  { scheme: 'javascript' },
  { channelId: 'nembra' },
  { channelId: 'https://market.example' },
])('refuses the link %o, stores nothing of it, and accepts the next one', async (hostile) => {
  const service = sdk.deeplinkingService!;
  const before = list();
  await expect(service.handleConnection(linkOf(hostile))).rejects.toThrow();
  expect(list()).toEqual(before);
  await service.handleConnection(linkOf());
  await vi.waitFor(() => expect(opened).toHaveLength(1));
});

it('answers requests that a closing interrupted at the next start, and does not show them again', async () => {
  const { provider, sign } = await connect();
  const restart = async () => {
    await sdk.unmount();
    await sdk.init({ context: 'test' });
  };
  wallet.user.asked.length = 0;
  wallet.user.answer = 'leave';
  const refused = expect(sign()).rejects.toThrow('closed before it could answer');
  await vi.waitFor(() => expect(wallet.user.asked).toHaveLength(1));
  await restart();
  await refused;

  // The wallet closes after the payment was sent, and before the app has its answer.
  wallet.user.answer = 'accept';
  const { SessionBridge } = await import('~/core/RelaySessions');
  async function interrupt(rpc: { method: string; params: object }, channel?: string) {
    const answer = vi.spyOn(SessionBridge.prototype, 'answer').mockReturnValue(new Promise(() => undefined));
    const outcome = provider.request(rpc, { channel }).catch((error: Error) => error.message);
    await vi.waitFor(() => expect(answer).toHaveBeenCalled());
    answer.mockRestore();
    await restart();
    return outcome;
  }
  const from = wallet.address;
  const payment = { from, to: from, value: '0x1' };
  const request = { method: 'eth_sendTransaction', params: [payment] };
  const lastHash = () => wallet.Engine.context.TransactionController.state.transactions.at(-1)?.hash;
  expect(await interrupt(request)).toBe(lastHash());
  const invocation = { method: 'wallet_invokeMethod', params: { scope: 'eip155:1', request } };
  expect(await interrupt(invocation, CAIP_CHANNEL)).toBe(lastHash());
  const calls = [payment, payment].map(({ to, value }) => ({ to, value }));
  const bundle = { version: '2.0.0', chainId: '0x1', from, atomicRequired: false, calls };
  const answer = (await interrupt({ method: 'wallet_sendCalls', params: [bundle] })) as { id: string };
  await vi.waitFor(async () =>
    expect(await provider.request({ method: 'wallet_getCallsStatus', params: [answer.id] })).toMatchObject({
      status: 200,
    }),
  );
  expect(wallet.user.asked.slice(0, 2)).toEqual(['personal_sign', 'transaction']);
  expect(wallet.user.asked).toHaveLength(4);
});

it('keeps its apps if the storage fails at a start', async () => {
  const { id, sign } = await connect();
  const { openRelay } = await import('~/core/RelaySessions');
  const restart = async () => {
    await sdk.unmount();
    await sdk.init({ context: 'test' });
  };
  vi.mocked(openRelay).mockRejectedValue(new Error('The storage does not answer'));
  await restart();
  await vi.waitFor(() => expect(sdk.state.connecting).toEqual({}));
  vi.mocked(openRelay).mockReset();
  await restart();
  await vi.waitFor(() => expect(sdk.getConnected()[id]?.isReady).toBe(true));
  expect(await sign()).toMatch(/^0x/);
});

it('starts again with the stored channels, and drops a record that may not connect', async () => {
  const { id, sign } = await connect();
  const good = linkOf();
  await sdk.deeplinkingService?.handleConnection(good);
  await vi.waitFor(() => expect(opened).toHaveLength(1));
  const bad = { ...sdk.state.dappConnections[good.channelId]!, id: crypto.randomUUID(), scheme: 'https' };
  await sdk.addDappConnection(bad);
  // The bad record comes first.
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const { resetDappConnections } = await import('~/actions/sdk');
  ReduxService.store.dispatch(
    resetDappConnections({ [bad.id]: bad, ...ReduxService.store.getState().sdk.dappConnections }),
  );
  await sdk.unmount();
  await sdk.init({ context: 'test' });
  await vi.waitFor(() => expect(sdk.getConnected()[id]?.isReady).toBe(true));
  expect(await sign()).toMatch(/^0x/);
  expect(list()).toContain(good.channelId);
  expect(list()).not.toContain(bad.id);
  const seen = JSON.stringify(await controlWorld(wallet.world.url).run('sdk-relay', 'readAll', {}));
  expect(seen).not.toContain('personal_sign');
  expect(await sdk.removeAll()).toBe(true);
  expect(list()).toEqual([]);
});
