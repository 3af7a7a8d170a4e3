import { Caip25CaveatType, Caip25EndowmentPermissionName as PERMISSION } from '@nembra/caip25';
import { type Hex, providerErrors, TrxScope, toHex } from '@nembra/primitives';
import { SignClient } from '@walletconnect/sign-client';
import { controlWorld, testWallets } from 'local-world';
import { TronWeb } from 'tronweb';
import { createWalletClient, custom, parseEther, UserRejectedRequestError, verifyMessage } from 'viem';
import { mainnet } from 'viem/chains';
import { afterAll, afterEach, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { resetOriginSpamState } from '~/actions/originThrottling';
import { addTronAccount } from '~/test/addTronAccount';
import { connectedSites } from '~/test/connectedSites';
import { startDapps } from '~/test/startDapps';

const IMPORTED_KEY = '0xac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80';
const QR_CODE = 'qr-code';

let dapps: Awaited<ReturnType<typeof startDapps>>;
let walletConnect: typeof import('~/core/WalletConnect');
let remote: typeof import('~/core/RemoteConnections').RemoteConnections;
let alerts: typeof import('~/util/alert').alerts;
let client: InstanceType<typeof SignClient>;
let hidden: string;

beforeAll(async () => {
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  dapps = await startDapps();
  walletConnect = await import('~/core/WalletConnect');
  remote = (await import('~/core/RemoteConnections')).RemoteConnections;
  alerts = (await import('~/util/alert')).alerts;
  const { REMOTE_TABLES } = await import('~/tables/remote');
  (await import('~/util/tables')).gatherTables({ remote: () => REMOTE_TABLES });
  await dapps.Authentication.importAccountFromPrivateKey(IMPORTED_KEY);
  hidden = dapps.Engine.context.AccountsController.getSelectedAccount().address.toLowerCase();
  client = await SignClient.init({
    projectId: 'dapp',
    relayUrl: `${dapps.world.url.replace('http', 'ws')}/walletconnect`,
    logger: 'silent',
    telemetryEnabled: false,
    metadata: {
      name: 'Harbor',
      description: '',
      url: 'https://harbor.example',
      icons: [],
      redirect: { native: 'harbor://' },
    },
  });
});
afterEach(async () => {
  await walletConnect.WC2Manager.instance?.removeAll();
  dapps.user.answer = 'accept';
  dapps.user.asked.length = 0;
  alerts.clear();
});
afterAll(async () => {
  await client?.core.relayer.transportClose();
  await dapps?.stop();
});

const connect = async (chains = ['eip155:1']) => {
  const optionalNamespaces = { eip155: { chains, methods: ['personal_sign'], events: ['accountsChanged'] } };
  const { uri = '', approval } = await client.connect({ optionalNamespaces });
  const approved = approval();
  approved.catch(() => undefined);
  await walletConnect.connectWithWC({ wcURL: uri, origin: QR_CODE, params: {} });
  return { uri, approved };
};

const providerOf = (topic: string, chainId = 'eip155:1') =>
  custom({ request: (request: { method: string; params: unknown }) => client.request({ topic, chainId, request }) });

it('connects one of two accounts, signs and pays exactly, is refused, and ends from the wallet', async () => {
  const { address, chain, user } = dapps;
  const fetched = vi.spyOn(globalThis, 'fetch');
  const { uri, approved } = await connect();
  const { topic, namespaces, pairingTopic } = await approved;
  expect(namespaces.eip155).toMatchObject({ chains: ['eip155:1'], accounts: [`eip155:1:${address}`] });
  expect(JSON.stringify(client.session.getAll()).toLowerCase()).not.toContain(hidden.slice(2));

  await walletConnect.connectWithWC({ wcURL: uri, origin: QR_CODE, params: {} });
  expect(alerts.getShown()?.title).toBe('harbor.example is already connected');

  const wallet = createWalletClient({ account: address, chain: mainnet, transport: providerOf(topic) });
  const signature = await wallet.signMessage({ message: 'Ahoy' });
  expect(await verifyMessage({ address, message: 'Ahoy', signature })).toBe(true);

  const to = testWallets.manyAccounts.addresses[3] as Hex;
  const before = await chain.getBalance({ address: to });
  const hash = await wallet.sendTransaction({ to, value: parseEther('0.25') });
  await chain.waitForTransactionReceipt({ hash });
  expect((await chain.getBalance({ address: to })) - before).toBe(parseEther('0.25'));

  user.answer = 'reject';
  await expect(wallet.signMessage({ message: 'No' })).rejects.toMatchObject({ name: UserRejectedRequestError.name });

  expect(remote.list()).toMatchObject([{ id: topic, subject: pairingTopic, claim: { url: 'https://harbor.example' } }]);
  const ended = new Promise((resolve) => client.once('session_delete', resolve));
  await remote.disconnect({ channel: 'walletConnect', id: topic });
  expect([remote.list(), connectedSites()]).toEqual([[], []]);
  await ended;
  // No request goes to the library's maker or to any other host.
  const hosts = fetched.mock.calls.map(([input]) => new URL(input instanceof Request ? input.url : input).hostname);
  expect(new Set(hosts)).toEqual(new Set([new URL(dapps.world.url).hostname]));
});

it.each(['leave', 'reject'] as const)(
  'returns to the dapp only when its calls were sent and no message waits, if the user answers one with %s',
  async (answer) => {
    const { address, user, Engine, world } = dapps;
    const { ApprovalController, PreferencesController, TransactionController } = Engine.context;
    const { topic } = await (await connect()).approved;
    const session = await vi.waitFor(
      () => walletConnect.WC2Manager.instance?.sessions.get(topic) ?? expect.fail('no session'),
    );
    session.setDeeplink(true);
    expect(session.session.peer.metadata.redirect).toBeDefined();
    const { minimizer } = await import('~/platform/minimizer');
    const goBack = vi.spyOn(minimizer, 'goBack');
    const control = controlWorld(world.url);
    PreferencesController.setDismissSmartAccountSuggestionEnabled(true);
    await control.setBlocks({ chainId: 1, blocks: 'manual' });
    onTestFinished(async () => {
      PreferencesController.setDismissSmartAccountSuggestionEnabled(false);
      await control.setBlocks({ chainId: 1, blocks: 'instant' });
    });
    const ask = (method: string, params: unknown[]) =>
      client.request<{ id: string }>({ topic, chainId: 'eip155:1', request: { method, params } });

    const calls = [1, 2].map(() => ({ to: address, value: '0x1' }));
    const { id } = await ask('wallet_sendCalls', [{ version: '2.0.0', chainId: '0x1', from: address, calls }]);
    user.answer = answer;
    const signed = ask('personal_sign', ['0x41', address]).catch(() => undefined);
    if (answer === 'reject') await signed;
    else await vi.waitFor(() => expect(Object.keys(ApprovalController.state.pendingApprovals)).toHaveLength(1));
    // The wallet would return to the dapp after a tenth of a second.
    await new Promise((resolve) => setTimeout(resolve, 300));
    expect(goBack).not.toHaveBeenCalled();

    await control.setBlocks({ chainId: 1, blocks: 'instant' });
    await vi.waitFor(() => expect(TransactionController.state.transactionBatches).toEqual([]), 30_000);
    expect(TransactionController.state.transactions.filter(({ batchId }) => batchId === id)).toHaveLength(2);
    if (answer === 'leave') {
      await new Promise((resolve) => setTimeout(resolve, 300));
      expect(goBack).not.toHaveBeenCalled();
      const [question = ''] = Object.keys(ApprovalController.state.pendingApprovals);
      await ApprovalController.acceptRequest(question);
    }
    await vi.waitFor(() => expect(goBack).toHaveBeenCalled());
    goBack.mockRestore();
  },
);

it('names the dapp when the user is asked about its calls, as for a single payment', async () => {
  const { address, user, Engine } = dapps;
  const { topic } = await (await connect()).approved;
  const { describeOrigin } = await import('~/screens/Confirmations/names/describeOrigin');
  user.answer = 'leave';
  const calls = [{ to: address, value: '0x1' }];
  for (const request of [
    { method: 'eth_sendTransaction', params: [{ from: address, to: address, value: '0x1' }] },
    { method: 'wallet_sendCalls', params: [{ version: '2.0.0', chainId: '0x1', from: address, calls }] },
  ]) {
    const refused = client.request({ topic, chainId: 'eip155:1', request }).catch(() => undefined);
    const { ApprovalController } = Engine.context;
    const [question] = await vi.waitFor(() => {
      const questions = Object.values(ApprovalController.state.pendingApprovals);
      expect(questions).toHaveLength(1);
      return questions;
    });
    expect(describeOrigin(question?.origin)).toBe('harbor.example');
    ApprovalController.rejectRequest(question?.id ?? '', providerErrors.userRejectedRequest());
    await refused;
  }
});

it('connects a dapp with an older library that requires more than a wallet needs to offer', async () => {
  // Today's library turns all that a dapp requires into wishes.
  type Sent = { proposal: object };
  const engine = client.engine as unknown as { sendProposeSession(sent: Sent): Promise<void> };
  const send = engine.sendProposeSession;
  const methods = ['eth_getBalance', 'eth_sign', 'personal_sign'];
  const requiredNamespaces = { eip155: { chains: ['eip155:1'], methods, events: ['accountsChanged', 'connect'] } };
  vi.spyOn(engine, 'sendProposeSession').mockImplementationOnce((sent) =>
    send({ ...sent, proposal: { ...sent.proposal, requiredNamespaces } }),
  );
  const { topic } = await (await connect()).approved;
  const ask = (method: string, params: string[]) =>
    client.request({ topic, chainId: 'eip155:1', request: { method, params } });
  expect(await ask('eth_getBalance', [dapps.address, 'latest'])).toMatch(/^0x[1-9a-f]/);
  await expect(ask('eth_sign', [dapps.address, '0x41'])).rejects.toMatchObject({ code: 5000 });
});

it("stays in front after an answer to a page in the wallet's own browser, whose link names its session", async () => {
  const { topic } = await (await connect()).approved;
  const session = await vi.waitFor(
    () => walletConnect.WC2Manager.instance?.sessions.get(topic) ?? expect.fail('no session'),
  );
  const { DEEPLINKS } = (await import('~/constants/BuildConstants')).BuildConstants;
  const wcURL = `nembra://wc?requestId=1&sessionTopic=${topic}`;
  for (const [origin, isFromApp] of [
    [DEEPLINKS.ORIGIN_DEEPLINK, true],
    [DEEPLINKS.ORIGIN_IN_APP_BROWSER, false],
  ] as const) {
    await walletConnect.connectWithWC({ wcURL, origin, params: {} });
    expect(session.deeplink).toBe(isFromApp);
  }
});

it("uses the network that a request names, adds one that the user allows, and ends from the dapp's side", async () => {
  const { address, user } = dapps;
  user.chains = ['eip155:1', 'eip155:137'];
  const { topic, namespaces } = await (await connect(user.chains)).approved;
  expect(namespaces.eip155?.chains).toEqual(user.chains);
  const request = (chainId: string, method: string, params: unknown = []) =>
    client.request<unknown>({ topic, chainId, request: { method, params } });
  expect(await Promise.all([request('eip155:1', 'eth_chainId'), request('eip155:137', 'eth_chainId')])).toEqual([
    '0x1',
    '0x89',
  ]);

  const updated = new Promise((resolve) => client.once('session_update', resolve));
  const told = new Promise<{ params: { event: object } }>((resolve) => client.once('session_event', resolve));
  await request('eip155:1', 'wallet_switchEthereumChain', [{ chainId: toHex(10) }]);
  await updated;
  expect(client.session.get(topic).namespaces.eip155).toMatchObject({
    chains: ['eip155:1', 'eip155:137', 'eip155:10'],
    accounts: ['eip155:1', 'eip155:137', 'eip155:10'].map((chain) => `${chain}:${address}`),
  });
  expect((await told).params.event).toEqual({ name: 'chainChanged', data: 10 });

  await client.disconnect({ topic, reason: { code: 6000, message: '' } });
  await vi.waitFor(() => expect(remote.list()).toEqual([]));
  expect(connectedSites()).toEqual([]);
  user.chains = ['eip155:1'];
});

it('connects a Tron dapp under its own name for the chain, and signs for it', async () => {
  const { user, Engine } = dapps;
  const address = await addTronAccount();
  const { accounts } = user;
  Object.assign(user, { chains: [TrxScope.Mainnet], accounts: [address] });
  const chainId = 'tron:0x2b6653dc';
  const methods = ['tron_signMessage', 'tron_signTransaction'];
  const { uri = '', approval } = await client.connect({
    optionalNamespaces: { tron: { chains: [chainId], methods, events: [] } },
  });
  const approved = approval();
  await walletConnect.connectWithWC({ wcURL: uri, origin: QR_CODE, params: {} });
  const { topic, pairingTopic, namespaces } = await approved;
  Object.assign(user, { chains: ['eip155:1'], accounts });
  expect(namespaces).toMatchObject({ tron: { chains: [chainId], accounts: [`${chainId}:${address}`] } });
  expect(namespaces.eip155).toBeUndefined();

  const sign = (signer: string) =>
    client.request<{ signature: string }>({
      topic,
      chainId,
      request: { method: 'tron_signMessage', params: { address: signer, message: 'Ahoy' } },
    });
  user.answer = 'leave';
  const signing = sign(address);
  const { ApprovalController, MoxelInterfaceController } = Engine.context;
  const question = await vi.waitFor(() => Object.values(ApprovalController.state.pendingApprovals)[0] ?? expect.fail());
  const { content } = MoxelInterfaceController.getInterface(question.origin, question.id);
  expect(JSON.stringify(content)).toMatch(/"harbor\.example".*outside this wallet.*Ahoy/);
  await MoxelInterfaceController.resolveInterface(question.origin, question.id, true);
  const { signature } = await signing;
  expect(await new TronWeb({ fullHost: 'http://127.0.0.1' }).trx.verifyMessageV2('Ahoy', signature)).toBe(address);
  await expect(sign(testWallets.new.tron)).rejects.toMatchObject({ code: 5000 });

  // The account is removed from the permission during its request, and before the dapp could be notified.
  const { web3Wallet } = walletConnect.WC2Manager.instance ?? expect.fail();
  const telling = vi.spyOn(web3Wallet, 'updateSession').mockRejectedValue(new Error('No network'));
  const late = sign(address).catch((error) => error);
  await vi.waitFor(() => expect(Object.keys(ApprovalController.state.pendingApprovals)).toHaveLength(1));
  const held = dapps.permissions.getCaip25Value(pairingTopic);
  const permit = (value: unknown) =>
    Engine.context.PermissionController.updateCaveat(pairingTopic, PERMISSION, Caip25CaveatType, value);
  const left = { [TrxScope.Mainnet]: { accounts: [] }, 'eip155:1': { accounts: [`eip155:1:${dapps.address}`] } };
  permit({ ...held, optionalScopes: left });
  expect(ApprovalController.state.pendingApprovals).toEqual({});
  expect(await late).toMatchObject({ code: 5000 });
  user.asked.length = 0;
  await expect(sign(address)).rejects.toMatchObject({ code: 5000 });
  expect(user.asked).toEqual([]);
  telling.mockRestore();
  permit(held);

  // The dapp stops waiting while the user sees the question.
  sign(address).catch(() => undefined);
  await vi.waitFor(() => expect(Object.keys(ApprovalController.state.pendingApprovals)).toHaveLength(1));
  const { id } = web3Wallet.getPendingSessionRequests().at(-1) ?? expect.fail();
  web3Wallet.engine.signClient.events.emit('session_request_expire', { id });
  await vi.waitFor(() => expect(ApprovalController.state.pendingApprovals).toEqual({}));
});

it('shows a request once that arrived while the wallet was closed, and answers none twice', async () => {
  const { address, user, Authentication, world } = dapps;
  const { topic } = await (await connect()).approved;
  user.asked.length = 0;
  const ask = (text: string) =>
    client.request({ topic, chainId: 'eip155:1', request: { method: 'personal_sign', params: [text, address] } });

  await Authentication.lockApp({ navigateToLogin: false });
  const signed = ask('0x41');
  const { web3Wallet } = walletConnect.WC2Manager.instance ?? expect.fail();
  await vi.waitFor(() => expect(web3Wallet.getPendingSessionRequests()).toHaveLength(1));
  await controlWorld(world.url).run('world', 'dropSockets', { of: 'walletconnect' });
  await controlWorld(world.url).run('walletconnect', 'repeat', {});
  await new Promise((resolve) => setTimeout(resolve, 1500));
  expect(user.asked).toEqual([]);
  await Authentication.unlockWallet({ password: testWallets.funded.password });
  expect(await signed).toMatch(/^0x/);
  await controlWorld(world.url).run('walletconnect', 'repeat', {});
  expect(await ask('0x42')).toMatch(/^0x/);
  expect(user.asked).toEqual(['personal_sign', 'personal_sign']);
  await remote.disconnect({ channel: 'walletConnect', id: topic });
});

it('explains why a code does not work, leaves nothing behind, and accepts the next one', async () => {
  const { user } = dapps;
  const paste = (wcURL: string) => walletConnect.connectWithWC({ wcURL, origin: QR_CODE, params: {} });
  const key = 'ab'.repeat(32);
  for (const topic of ['nembra', 'https://harbor.example', key.toUpperCase()]) {
    await paste(`wc:${topic}@2?relay-protocol=irn&symKey=${key}`);
    expect(alerts.getShown()?.message).toContain("can't be used");
    alerts.clear();
  }
  await paste(`wc:${key}@2?relay-protocol=irn&symKey=${key}&expiryTimestamp=1700000000`);
  expect(alerts.getShown()?.message).toContain('expired');
  alerts.clear();

  const { approved } = await connect(['eip155:424242']);
  await expect(approved).rejects.toMatchObject({ code: 5100 });
  expect(alerts.getShown()?.message).toContain('network');
  const { NotificationManager } = await import('~/core/NotificationManager');
  const told = vi.spyOn(NotificationManager, 'showSimpleNotification');
  user.answer = 'reject';
  await expect((await connect()).approved).rejects.toMatchObject({ code: 5000 });
  expect([remote.list(), connectedSites()]).toEqual([[], []]);

  user.answer = 'accept';
  const { topic } = await (await connect()).approved;
  await vi.waitFor(() => expect(told).toHaveBeenCalledTimes(2));
  expect(told.mock.calls.map(([{ title }]) => title)).toEqual(['Connection refused', 'Connected to harbor.example']);
  await remote.disconnect({ channel: 'walletConnect', id: topic });
});

it('asks once if a dapp sends many proposals, and applies the refusal to all', async () => {
  const { user, Engine } = dapps;
  const { pairingTopic } = await (await connect()).approved;
  user.answer = 'leave';
  user.asked.length = 0;
  const optionalNamespaces = { eip155: { chains: ['eip155:1'], methods: [], events: [] } };
  const proposals = await Promise.all([1, 2, 3].map(() => client.connect({ pairingTopic, optionalNamespaces })));
  const { web3Wallet } = walletConnect.WC2Manager.instance ?? expect.fail();
  await vi.waitFor(() => expect(Object.keys(web3Wallet.getPendingSessionProposals())).toHaveLength(3));
  await vi.waitFor(() => expect(user.asked).toHaveLength(1));
  const { ApprovalController } = Engine.context;
  const [id = ''] = Object.keys(ApprovalController.state.pendingApprovals);
  ApprovalController.rejectRequest(id, providerErrors.userRejectedRequest());
  const answers = await Promise.allSettled(proposals.map(({ approval }) => approval()));
  expect(answers).toMatchObject(answers.map(() => ({ status: 'rejected', reason: { code: 5000 } })));
  expect(user.asked).toHaveLength(1);
  expect(remote.list()).toHaveLength(1);
});

it('lets a dapp reuse its pairing until it was refused too often, or the user ends its last connection', async () => {
  const { address, user } = dapps;
  const first = await (await connect()).approved;
  const { pairingTopic } = first;
  const optionalNamespaces = { eip155: { chains: ['eip155:1'], methods: [], events: [] } };
  const propose = async () => (await client.connect({ pairingTopic, optionalNamespaces })).approval();
  await client.disconnect({ topic: first.topic, reason: { code: 6000, message: '' } });
  await vi.waitFor(() => expect(remote.list()).toEqual([]));
  user.answer = 'reject';
  user.asked.length = 0;
  for (let count = 0; count < 4; count += 1) await expect(propose()).rejects.toMatchObject({ code: 5000 });
  expect(user.asked).toHaveLength(3);

  const { ReduxService } = await import('~/core/redux/ReduxService');
  ReduxService.store.dispatch(resetOriginSpamState(pairingTopic));
  user.answer = 'accept';
  const { topic } = await propose();
  const typedData = {
    types: { EIP712Domain: [{ name: 'chainId', type: 'uint256' }], Note: [{ name: 'text', type: 'string' }] },
    primaryType: 'Note',
    domain: { chainId: 1 },
    message: { text: 'Ahoy' },
  };
  const request = { method: 'eth_signTypedData', params: [address, JSON.stringify(typedData)] };
  expect(await client.request({ topic, chainId: 'eip155:1', request })).toMatch(/^0x/);

  // This dapp keeps the pairing although it was notified.
  const pairing = client.core.pairing as unknown as { deletePairing(topic: string): Promise<void> };
  const forget = vi.spyOn(pairing, 'deletePairing').mockResolvedValue();
  user.asked.length = 0;
  await remote.disconnect({ channel: 'walletConnect', id: topic });
  await vi.waitFor(() => expect(forget).toHaveBeenCalledWith(pairingTopic));
  propose().catch(() => undefined);
  await new Promise((resolve) => setTimeout(resolve, 1_000));
  expect(user.asked).toEqual([]);
  forget.mockRestore();
});

it('keeps a connection after a restart, and one that was ended offline stays ended', async () => {
  const { address, user, Engine, world } = dapps;
  const { topic } = await (await connect()).approved;
  const restart = async () => {
    await walletConnect.WC2Manager.destroy();
    await remote.startSDKServicesInitialization();
  };
  await restart();
  expect(remote.list()).toMatchObject([{ id: topic }]);
  const ask = () =>
    client.request({ topic, chainId: 'eip155:1', request: { method: 'personal_sign', params: ['0x41', address] } });
  expect(await ask()).toMatch(/^0x/);

  // The request is sent while the wallet is not running.
  user.asked.length = 0;
  await walletConnect.WC2Manager.destroy();
  const early = ask();
  await remote.startSDKServicesInitialization();
  expect(await early).toMatch(/^0x/);
  expect(user.asked).toEqual(['personal_sign']);

  // The dapp stops waiting while the user sees the question.
  user.answer = 'leave';
  const expired = ask();
  expired.catch(() => undefined);
  await vi.waitFor(() => expect(user.asked).toHaveLength(2));
  const { web3Wallet } = walletConnect.WC2Manager.instance ?? expect.fail();
  const { id } = web3Wallet.getPendingSessionRequests().at(-1) ?? expect.fail();
  web3Wallet.engine.signClient.events.emit('session_request_expire', { id });
  await vi.waitFor(() => expect(Engine.context.ApprovalController.state.pendingApprovals).toEqual({}));

  // The wallet is killed while the user sees the question.
  user.answer = 'leave';
  user.asked.length = 0;
  const interrupted = ask();
  interrupted.catch(() => undefined);
  await vi.waitFor(() => expect(user.asked).toHaveLength(1));
  await restart();
  await expect(interrupted).rejects.toMatchObject({ code: 5000 });
  expect(user.asked).toHaveLength(1);

  // The wallet is killed after the payment was sent and before its hash was stored.
  user.answer = 'accept';
  user.asked.length = 0;
  const { RequestJournal } = await import('~/core/RemoteConnections');
  const note = vi.spyOn(RequestJournal.prototype, 'note').mockReturnValue(new Promise(() => undefined));
  const params = [{ from: address, to: testWallets.manyAccounts.addresses[4], value: '0x1' }];
  const request = { method: 'eth_sendTransaction', params };
  const paid = client.request({ topic, chainId: 'eip155:1', request });
  // The refusal of the previous question may be stored once more.
  const isHash = expect.stringMatching(/^0x/);
  await vi.waitFor(() =>
    expect(note).toHaveBeenCalledWith(expect.anything(), expect.objectContaining({ result: isHash })),
  );
  note.mockRestore();
  await restart();
  expect(await paid).toBe(Engine.context.TransactionController.state.transactions.at(-1)?.hash);
  expect(user.asked).toEqual(['transaction']);

  await controlWorld(world.url).setScenario('walletconnect', 'down');
  await controlWorld(world.url).run('world', 'dropSockets', { of: 'walletconnect' });
  await remote.disconnect({ channel: 'walletConnect', id: topic });
  await restart();
  expect([remote.list(), connectedSites()]).toEqual([[], []]);
  const ended = new Promise((resolve) => client.once('session_delete', resolve));
  await controlWorld(world.url).setScenario('walletconnect', 'normal');
  await ended;
});

it('removes all data after a reset, and stores no key in the clear before', async () => {
  const { fileStorage } = await import('~/platform/file-storage');
  const { topic, pairingTopic } = await (await connect()).approved;
  const keychain = walletConnect.WC2Manager.instance?.web3Wallet.core.crypto.keychain;
  const file = 'remote-walletconnect';
  expect(keychain?.has(topic)).toBe(true);
  const stored = await Promise.all((await fileStorage.list()).map((name) => fileStorage.read(name)));
  expect(stored.join()).not.toContain(keychain?.get(topic));
  expect(await fileStorage.list(file)).toEqual([file]);
  await remote.reset();
  expect([await fileStorage.list(file), remote.list()]).toEqual([[], []]);
  expect(pairingTopic).toHaveLength(64);
});
