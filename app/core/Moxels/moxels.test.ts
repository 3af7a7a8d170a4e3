import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { HandlerType, type MoxelJsonRpcRequest } from '@nembra/moxel-utils';
import { ApprovalType, type Hex, type Json, ORIGIN_NEMBRA, providerErrors } from '@nembra/primitives';
import { createWorkerSandboxes } from '@nembra/test-kit';
import { buildMoxel, testWallets } from 'local-world';
import { getAddress, recoverMessageAddress, stringToHex } from 'viem';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startDapps } from '~/test/startDapps';

const SITE = 'https://harbor.example';

let dapps: Awaited<ReturnType<typeof startDapps>>;
let sandboxes: ReturnType<typeof createWorkerSandboxes>;
let server: Server;
let provider: { request(call: { method: string; params?: unknown }): Promise<unknown> };
/** A Moxel that tries everything it can, and a well-behaved one. */
let hostile: string;
let sampler: string;
/** A Moxel that manages an account. */
let keeper: string;

const wanting = (...moxelIds: string[]) => [
  {
    wallet_moxel: {
      caveats: [{ type: 'moxelIds', value: Object.fromEntries(moxelIds.map((moxelId) => [moxelId, {}])) }],
    },
  },
];
const invoke = (moxelId: string, method: string, params: Json = {}) =>
  provider.request({ method: 'wallet_invokeMoxel', params: { moxelId, request: { method, params } } });

beforeAll(async () => {
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  const built = {
    hostile: await buildMoxel('hostile'),
    example: await buildMoxel('example'),
    keeper: await buildMoxel('keeper'),
  };
  server = createServer(({ url = '' }, response) => {
    const [, name, ...path] = url.split('/');
    const file = built[name as keyof typeof built]?.files[path.join('/')];
    response.writeHead(file ? 200 : 404).end(file);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const address = `local:http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  [hostile, sampler, keeper] = [`${address}/hostile/`, `${address}/example/`, `${address}/keeper/`];

  dapps = await startDapps();
  const { sandboxHost } = await import('~/core/Moxels');
  sandboxes = createWorkerSandboxes();
  Object.assign(sandboxHost, sandboxes, { isDrawn: () => true });
  vi.spyOn(dapps.Engine.context.MoxelRegistryController, 'get').mockImplementation(async (asked) =>
    Object.fromEntries(Object.keys(asked).map((id) => [id, { status: 2 as const }])),
  );
  ({ provider } = dapps.open(SITE) as never);
  await provider.request({ method: 'wallet_requestPermissions', params: wanting(hostile, sampler, keeper) });
});
beforeEach(() => {
  dapps.user.answer = 'accept';
  dapps.user.asked.length = 0;
});
afterAll(async () => {
  await dapps?.stop();
  server?.close();
});

it('gives a hostile Moxel only what it was granted', async () => {
  const found = (await invoke(hostile, 'probe')) as Record<string, { got?: unknown }>;
  expect(Object.keys(found)).toHaveLength(19);
  expect(Object.entries(found).filter(([, { got = 'undefined' }]) => got !== 'undefined')).toEqual([]);
  expect(dapps.user.asked).toEqual([]);
});

it('identifies a Moxel as itself, whatever name it gives', async () => {
  // After this the Moxel writes no more state on its own.
  await vi.waitFor(async () => expect(await invoke(sampler, 'getState')).toHaveProperty('seen'));
  await dapps.Engine.context.MoxelController.updateMoxelState(sampler, { secret: 'of the Sampler' }, true);
  const read = { victim: sampler, method: 'moxel_manageState', params: { operation: 'get' } };
  expect(await invoke(hostile, 'steal', read)).toBeNull();
  expect(await invoke(sampler, 'getState')).toEqual({ secret: 'of the Sampler' });
  expect(JSON.stringify(dapps.Engine.state)).not.toContain('of the Sampler');
});

it.each(['throw', 'throwOddly', 'circle', 'hang', 'spin'])(
  'ends a request that a Moxel answers with %s',
  async (method) => {
    await expect(invoke(hostile, method)).rejects.toThrow();
    // The next request finds a working Moxel.
    expect(await invoke(hostile, 'setMood', { mood: 'throw' })).toBeNull();
  },
);

it('serves a well-behaved Moxel', async () => {
  expect(await invoke(sampler, 'hello')).toBe(`Hello, ${SITE}. This is version 1.0.0.`);
  expect(await invoke(sampler, 'getGreeting')).toBe('Good day from a file.\n');
  expect(await invoke(sampler, 'getLocale')).toBe('en');
  expect(await invoke(sampler, 'confirm')).toBe(true);
  expect(await invoke(sampler, 'getKeys')).toEqual({
    coin: expect.stringMatching(/^0x0[23][0-9a-f]{64}$/),
    edwards: expect.stringMatching(/^0x[0-9a-f]{64}$/),
    publicKey: expect.stringMatching(/^0x0[23][0-9a-f]{64}$/),
  });
  const id = await invoke(sampler, 'schedule', { seconds: 3600 });
  expect(await invoke(sampler, 'listEvents')).toEqual([expect.objectContaining({ id })]);
  await invoke(sampler, 'cancelEvent', { id: id as string });
  expect(await invoke(sampler, 'listEvents')).toEqual([]);
  expect(dapps.user.asked).toEqual(['moxel_dialog:confirmation']);
  expect(await invoke(sampler, 'getAccounts')).toEqual([dapps.address]);
});

it('returns what the user has entered in a dialog with the buttons of a Moxel, and closes it', async () => {
  dapps.user.answer = 'leave';
  const answer = invoke(sampler, 'readName');
  await vi.waitFor(() => expect(listWaiting()).toEqual(['moxel_dialog']));
  const [id = ''] = Object.keys(dapps.Engine.context.ApprovalController.state.pendingApprovals);
  const event = { type: 'FormSubmitEvent', name: 'greeting', value: { name: 'Ada' } };
  await dapps.Engine.context.MoxelController.handleRequest({
    moxelId: sampler,
    origin: ORIGIN_NEMBRA,
    handler: HandlerType.OnUserInput,
    request: { method: 'onUserInput', params: { id, event } },
  });
  expect(await answer).toBe('Ada');
  expect(listWaiting()).toEqual([]);
});

it("keeps a Moxel's dialog open when the Moxel switches to another network", async () => {
  await invoke(sampler, 'getAccounts');
  dapps.permissions.updatePermittedChains(sampler, ['eip155:137']);
  dapps.user.answer = 'leave';
  const confirmed = invoke(sampler, 'confirm');
  await vi.waitFor(() => expect(listWaiting()).toEqual(['moxel_dialog:confirmation']));
  await invoke(sampler, 'switchTo', { chainId: '0x89' });
  const { ApprovalController, SelectedNetworkController } = dapps.Engine.context;
  expect(SelectedNetworkController.getNetworkClientIdForDomain(sampler)).toBe('polygon-mainnet');
  const [id = ''] = Object.keys(ApprovalController.state.pendingApprovals);
  await ApprovalController.acceptRequest(id);
  expect(await confirmed).toBe(true);
});

it("lists a Moxel's notifications under its name, and keeps the page that one opens while it is listed", async () => {
  const { MoxelInterfaceController, NotificationServicesController } = dapps.Engine.context;
  await invoke(sampler, 'notifyInDetail');
  await invoke(sampler, 'notify');
  const [plain, detailed] = NotificationServicesController.state.nembraNotificationsList;
  expect(plain).toMatchObject({
    type: 'moxel',
    isRead: false,
    data: { origin: sampler, message: 'The Sampler says hello.' },
  });
  const { interfaceId } = (detailed as { data: { detailedView: { interfaceId: string } } }).data.detailedView;
  expect(MoxelInterfaceController.getInterface(sampler, interfaceId).contentType).toBe('Notification');
});

it('adds the account that a Moxel manages, and lets it sign once its owner has agreed', async () => {
  const { AccountsController, AccountTreeController, KeyringController } = dapps.Engine.context;
  AccountTreeController.init();
  const address = (await invoke(keeper, 'addAccount')) as string;
  expect(AccountsController.getAccountByAddress(address)?.metadata).toMatchObject({
    name: 'Keeper',
    moxel: { id: keeper },
  });
  // The account is selected, and listed under the name that its owner has chosen.
  const groupId = AccountTreeController.getSelectedAccountGroup();
  expect(groupId && AccountTreeController.getAccountGroupObject(groupId)?.metadata.name).toBe('Keeper');
  const signature = await KeyringController.signPersonalMessage({ from: address, data: stringToHex('hi') });
  expect(await recoverMessageAddress({ message: 'hi', signature: signature as Hex })).toBe(getAddress(address));
  expect(dapps.user.asked).toEqual([ApprovalType.ShowNameMoxelAccount, 'moxel_dialog:confirmation']);
  dapps.user.answer = 'reject';
  const refused = KeyringController.signPersonalMessage({ from: address, data: '0x01' });
  await expect(refused).rejects.toThrow('Request rejected by user or moxel.');
  await KeyringController.removeAccount(address);
  expect(AccountsController.getAccountByAddress(address)).toBeUndefined();
});

it("withdraws a Moxel's own question before a signature when the page that requested the signature goes", async () => {
  const { Engine, user } = dapps;
  const { ApprovalController, KeyringController, PermissionController } = Engine.context;
  const address = (await invoke(keeper, 'addAccount')) as Hex;
  const accounts = user.accounts;
  user.accounts = [address];
  const { bridge, provider: page } = dapps.open('https://lantern.example');
  const other = dapps.open('https://skiff.example');
  for (const { provider: site } of [{ provider: page }, other]) await site.request({ method: 'eth_requestAccounts' });
  user.accounts = accounts;
  user.answer = 'leave';
  const sign = { method: 'personal_sign', params: ['0x41', address] };
  page.request(sign).catch(() => undefined);
  await vi.waitFor(() => expect(listWaiting()).toEqual([ApprovalType.PersonalSign]));
  const [id = ''] = Object.keys(ApprovalController.state.pendingApprovals);
  // The user has not agreed to this request, so the Keeper does not know it.
  other.provider.request(sign).catch(() => undefined);
  await vi.waitFor(() => expect(listWaiting()).toHaveLength(2));
  await ApprovalController.acceptRequest(id);
  const both = [ApprovalType.PersonalSign, 'moxel_dialog:confirmation'];
  await vi.waitFor(() => expect(listWaiting()).toEqual(both));
  // By now the Keeper has announced that its answer comes later.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(listWaiting()).toEqual(both);
  bridge.onDisconnect();
  expect(listWaiting()).toEqual([ApprovalType.PersonalSign]);
  other.bridge.onDisconnect();
  expect(listWaiting()).toEqual([]);
  PermissionController.revokeAllPermissions('https://skiff.example');
  PermissionController.revokeAllPermissions('https://lantern.example');
  await KeyringController.removeAccount(address);
});

it('gives the same signatures with the signer Moxel as without it', async () => {
  const { KeyringController, MoxelController } = dapps.Engine.context;
  const { MESSAGE_SIGNER_MOXEL_ID, MessageSigner } = await import('@nembra/message-signer');
  const entropySource = KeyringController.state.keyrings[0]!.metadata.id;
  const before = new MessageSigner({ messenger: dapps.Engine.controllerMessenger as never });
  const requests: MoxelJsonRpcRequest[] = [
    { method: 'getPublicKey', params: { entropySource } },
    { method: 'signMessage', params: { entropySource, message: 'nembra:once:key' } },
  ];
  for (const request of requests) {
    const asked = {
      moxelId: MESSAGE_SIGNER_MOXEL_ID,
      origin: ORIGIN_NEMBRA,
      handler: HandlerType.OnRpcRequest,
      request,
    };
    expect(await MoxelController.handleRequest(asked)).toBe(await before.handleRequest(asked));
  }
  expect(sandboxes.running()).toContain(MESSAGE_SIGNER_MOXEL_ID);
  await expect(invoke(MESSAGE_SIGNER_MOXEL_ID, 'getPublicKey')).rejects.toThrow();
});

const listWaiting = () =>
  Object.values(dapps.Engine.context.ApprovalController.state.pendingApprovals).map(({ type }) => type);

it('lets a hidden page install nothing and show nothing, also through a Moxel', async () => {
  // The Moxel has to request accounts again.
  dapps.Engine.context.PermissionController.revokePermissions({ [sampler]: ['endowment:caip25'] });
  let isTabActive = false;
  const page = dapps.open(SITE, { isTabActive: () => isTabActive }).provider;
  const call = (method: string, moxelId = sampler) =>
    page.request({ method: 'wallet_invokeMoxel', params: { moxelId, request: { method, params: {} } } });
  const install = { method: 'wallet_requestPermissions', params: wanting('npm:@nembra/example-moxel') };
  await expect(page.request(install)).rejects.toMatchObject({ code: -32002 });
  for (const method of ['confirm', 'getAccounts']) {
    await expect(call(method)).rejects.toThrow('Only the tab that is open can ask the user.');
  }
  await expect(call('addAccount', keeper)).rejects.toThrow('Only the tab that is open can ask the user.');
  expect(await call('getLocale')).toBe('en');
  expect(dapps.user.asked).toEqual([]);
  isTabActive = true;
  expect(await call('confirm')).toBe(true);
});

it.each(['goes', 'is hidden by another', 'loses its permission'])(
  'withdraws the requests of a page about Moxels when the page %s',
  async (end) => {
    const { PermissionController } = dapps.Engine.context;
    const other = 'https://lantern.example';
    const { bridge, provider: page } = dapps.open(other);
    const connect = { method: 'wallet_requestPermissions', params: wanting(sampler) };
    await page.request(connect);
    dapps.user.answer = 'leave';
    const outcomes = [
      { method: 'wallet_requestPermissions', params: wanting('npm:@nembra/example-moxel') },
      ...['confirm', 'getAccounts'].map((method) => ({
        method: 'wallet_invokeMoxel',
        params: { moxelId: sampler, request: { method, params: {} } },
      })),
    ].map((request) => page.request(request).catch((error: unknown) => error));
    await vi.waitFor(() => expect(listWaiting()).toHaveLength(3));
    if (end === 'goes') bridge.onDisconnect();
    else if (end === 'loses its permission') PermissionController.revokeAllPermissions(other);
    else bridge.withdrawRequests();
    expect(listWaiting()).toEqual([]);
    if (end !== 'goes') await Promise.all(outcomes);
    const held = Object.keys(PermissionController.getPermissions(other) ?? {});
    expect(held).toEqual(end === 'loses its permission' ? [] : ['wallet_moxel']);
    PermissionController.revokeAllPermissions(other);
  },
);

it('counts it as a refusal when the user closes the sheet of an unavailable Moxel', async () => {
  const { ApprovalController } = dapps.Engine.context;
  const { provider: page } = dapps.open('https://reef.example');
  dapps.user.answer = 'leave';
  const ask = (name: string) =>
    page.request({ method: 'wallet_requestPermissions', params: wanting(`${keeper}${name}/`) });
  for (const name of ['You', 'have', 'won']) {
    await expect(ask(name)).rejects.not.toMatchObject({ code: -32005 });
    const [id = ''] = Object.keys(ApprovalController.state.pendingApprovals);
    ApprovalController.rejectRequest(id, providerErrors.userRejectedRequest());
  }
  await expect(ask('again')).rejects.toMatchObject({ code: -32005 });
});

it('shows a page with every element', async () => {
  const { MoxelController, MoxelInterfaceController } = dapps.Engine.context;
  const request = { moxelId: sampler, origin: ORIGIN_NEMBRA, handler: HandlerType.OnHomePage };
  const { id } = (await MoxelController.handleRequest({ ...request, request: { method: '' } })) as { id: string };
  expect(MoxelInterfaceController.getInterface(sampler, id).content.type).toBe('Container');
  expect(() => MoxelInterfaceController.getInterface(hostile, id)).toThrow();
});

it.each(['throw', 'hang', 'nonsense'])(
  'keeps a payment usable when a Moxel that inspects it answers with %s',
  async (mood) => {
    await invoke(hostile, 'setMood', { mood });
    const [from] = (await provider.request({ method: 'eth_requestAccounts' })) as string[];
    dapps.user.answer = 'leave';
    const payment = provider.request({ method: 'eth_sendTransaction', params: [{ from, to: from, value: '0x1' }] });
    payment.catch(() => undefined);
    const { MoxelInsightsController, ApprovalController } = dapps.Engine.context;
    const read = () => Object.values(MoxelInsightsController.state.insights)[0] ?? {};
    for (const moxel of [hostile, sampler]) {
      await vi.waitFor(() => expect(read()[moxel]?.loading).toBe(false), 30_000);
    }
    expect(read()[hostile]).toMatchObject({ error: expect.any(String) });
    expect(read()[sampler]).toMatchObject({ interfaceId: expect.any(String) });
    const [approval] = Object.values(ApprovalController.state.pendingApprovals);
    ApprovalController.rejectRequest(approval!.id, new Error('User rejected the request.'));
    await expect(payment).rejects.toThrow();
    expect(MoxelInsightsController.state.insights).toEqual({});
  },
);

it('gives no key and shows no dialog while the wallet is locked', async () => {
  const { KeyringController, MoxelController } = dapps.Engine.context;
  const ask = (method: string) =>
    MoxelController.handleRequest({
      moxelId: sampler,
      origin: ORIGIN_NEMBRA,
      handler: HandlerType.OnRpcRequest,
      request: { method },
    });
  await KeyringController.setLocked();
  const settled = vi.fn();
  const answers = [ask('getKeys'), ask('confirm')];
  for (const answer of answers) answer.finally(settled);
  await new Promise((resolve) => setTimeout(resolve, 1_000));
  expect([settled.mock.calls, dapps.user.asked]).toEqual([[], []]);
  await KeyringController.submitPassword(testWallets.funded.password);
  expect(await Promise.all(answers)).toEqual([expect.objectContaining({ coin: expect.any(String) }), true]);

  // A Moxel that was stopped meanwhile shows no dialog.
  dapps.user.asked.length = 0;
  await KeyringController.setLocked();
  const abandoned = ask('confirm');
  abandoned.catch(() => undefined);
  await new Promise((resolve) => setTimeout(resolve, 500));
  await MoxelController.stopMoxel(sampler);
  await KeyringController.submitPassword(testWallets.funded.password);
  await expect(abandoned).rejects.toThrow();
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(dapps.user.asked).toEqual([]);
});

it('removes all data of a Moxel when the wallet is erased', async () => {
  const { MoxelController, PermissionController } = dapps.Engine.context;
  await dapps.Engine.resetState();
  expect(sandboxes.running()).toEqual([]);
  expect(Object.keys(MoxelController.state.moxels)).not.toContain(sampler);
  expect(MoxelController.state.moxelStates).toEqual({});
  expect(PermissionController.getSubjectNames().filter((name) => name.startsWith('local:'))).toEqual([]);
});
