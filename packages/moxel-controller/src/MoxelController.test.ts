import { ApprovalController } from '@nembra/approval-controller';
import { getMoxelCaveatSpecifications, getMoxelPermissionSpecifications } from '@nembra/moxel-rpc-methods';
import {
  HandlerType,
  type MoxelControllerState,
  type MoxelManifest,
  MoxelNotAskedError,
  MoxelRegistryStatus,
  type RegistryVerdict,
} from '@nembra/moxel-utils';
import { PermissionController, SubjectMetadataController } from '@nembra/permission-controller';
import { providerErrors } from '@nembra/primitives';
import { InMemoryStorageAdapter, StorageService } from '@nembra/storage-service';
import { createWorkerSandboxes, TestRootMessenger } from '@nembra/test-kit';
import { createEncryptor, type EncryptorCrypto } from '@nembra/vault-encryptor';
import { expect, it, onTestFinished, vi } from 'vitest';
import { WebViewExecutionService } from './execution/WebViewExecutionService';
import { createFile } from './locations/files';
import { getMoxelChecksum } from './locations/getMoxelChecksum';
import type { MoxelLocation } from './locations/types';
import { MoxelController } from './MoxelController';
import type { MoxelControllerMessenger, MoxelControllerOptions } from './types';

const dapp = 'https://dapp.test';
const id = 'npm:lamp';
const rpc = { 'endowment:rpc': { dapps: true } };
const FLAGS = {
  autoUpdatePreinstalledMoxels: true,
  requireAllowlist: false,
  forcePreinstalledMoxels: false,
  rejectInvalidPlatformVersion: true,
};

type Source = { version?: string; code?: string; permissions?: object; shasum?: string };

/** Builds a Moxel's package as a location would return it. */
function packMoxel({ version = '1.0.0', code = '', permissions = rpc, shasum }: Source = {}): MoxelLocation {
  const source = `exports.onRpcRequest = ({ request, origin }) => ({ version: '${version}', origin, method: request.method });${code}`;
  const sourceCode = createFile('dist/index.js', new TextEncoder().encode(source), 'dist/index.js');
  const manifest: MoxelManifest = {
    version,
    proposedName: 'Lamp',
    description: 'Gives light',
    source: { shasum: '', main: sourceCode.path },
    initialPermissions: permissions as MoxelManifest['initialPermissions'],
  };
  const checksummed = { manifest: { path: 'moxel.manifest.json', result: manifest }, sourceCode };
  return {
    shouldAlwaysReload: false,
    async manifest() {
      const files = { ...checksummed, auxiliaryFiles: [], localizationFiles: [] };
      manifest.source.shasum = shasum ?? (await getMoxelChecksum(files));
      return { ...createFile('moxel.manifest.json', new Uint8Array(), ''), result: manifest };
    },
    fetch: async () => sourceCode,
  };
}

const crypto: EncryptorCrypto = {
  randomBytes: (length) => globalThis.crypto.getRandomValues(new Uint8Array(length)),
  async deriveKeyPbkdf2({ password, salt, iterations, hash, lengthBytes }) {
    const { pbkdf2Sync } = await import('node:crypto');
    return new Uint8Array(pbkdf2Sync(password, salt, iterations, lengthBytes, hash.replace('-', '')));
  },
  encryptAesGcm: (input) => runAes('encrypt', input),
  decryptAesGcm: (input) =>
    runAes('decrypt', input).catch(() => {
      throw Object.assign(new Error(), { name: 'DecryptionError' });
    }),
};
async function runAes(way: 'encrypt' | 'decrypt', { key, iv, data }: Record<'key' | 'iv' | 'data', Uint8Array>) {
  const { subtle } = globalThis.crypto;
  const imported = await subtle.importKey('raw', key as BufferSource, 'AES-GCM', false, [way]);
  return new Uint8Array(await subtle[way]({ name: 'AES-GCM', iv: iv as BufferSource }, imported, data as BufferSource));
}

/** The data that survive a restart of the app. */
type Disk = {
  storage: InMemoryStorageAdapter;
  moxels?: MoxelControllerState;
  permissions?: PermissionController['state'];
};

function startMoxels(
  given: Partial<MoxelControllerOptions> = {},
  disk: Disk = { storage: new InMemoryStorageAdapter() },
) {
  // biome-ignore lint/suspicious/noExplicitAny: the real controllers use it, each with its own actions.
  const root = new TestRootMessenger<any, any>();
  const child = (name: string) =>
    root.createChild(name, {
      actions: [
        ...['addRequest', 'hasRequest', 'updateRequestState'].map((method) => `ApprovalController:${method}`),
        ...['getState', 'isUnlocked'].map((method) => `KeyringController:${method}`),
        ...['executeMoxel', 'terminateMoxel', 'handleMoxelRequest'].map((method) => `ExecutionService:${method}`),
        ...['hasPermission', 'getPermission', 'getPermissions', 'getEndowments', 'getSubjectNames'].map(
          (method) => `PermissionController:${method}`,
        ),
        ...['grantPermissions', 'updateCaveat', 'revokePermission', 'revokePermissions', 'revokeAllPermissions'].map(
          (method) => `PermissionController:${method}`,
        ),
        ...['get', 'getMetadata', 'resolveVersion'].map((method) => `MoxelRegistryController:${method}`),
        ...['getItem', 'setItem', 'removeItem'].map((method) => `StorageService:${method}`),
        ...['getSubjectMetadata', 'addSubjectMetadata'].map((method) => `SubjectMetadataController:${method}`),
        'AnalyticsController:trackEvent',
      ],
      events: [
        ...['lock', 'unlock'].map((name) => `KeyringController:${name}`),
        ...['unhandledError', 'outboundRequest', 'outboundResponse'].map((name) => `ExecutionService:${name}`),
        'MoxelRegistryController:registryUpdated',
      ],
      // biome-ignore lint/suspicious/noExplicitAny: see above.
    }) as any;

  const world = {
    isUnlocked: true,
    verdict: { status: MoxelRegistryStatus.Unverified } as RegistryVerdict,
    location: packMoxel(),
    /** The user's answer on the installation sheet. */
    answer: async (): Promise<unknown> => ({}),
    told: [] as string[],
  };
  const approvals = new ApprovalController({ messenger: child('ApprovalController') });
  root.subscribe('ApprovalController:stateChange', ({ pendingApprovals }: ApprovalController['state']) => {
    for (const { id: approvalId, type, requestState } of Object.values(pendingApprovals)) {
      if (type === 'wallet_installMoxelResult' || requestState?.loading !== false) continue;
      if (typeof requestState.error === 'string') continue;
      void world
        .answer()
        .then(
          (value) => approvals.acceptRequest(approvalId, value),
          (error) => approvals.rejectRequest(approvalId, error),
        )
        .catch(() => undefined);
    }
  });
  root.answer({
    'KeyringController:getState': () => ({ isUnlocked: world.isUnlocked }),
    'MoxelRegistryController:get': async (asked: object) =>
      Object.fromEntries(Object.keys(asked).map((moxelId) => [moxelId, world.verdict])),
    'MoxelRegistryController:getMetadata': () => undefined,
    'MoxelRegistryController:resolveVersion': async (_moxelId: string, versionRange: string) => versionRange,
    'AnalyticsController:trackEvent': ({ name }: { name: string }) => world.told.push(name),
  });
  const sandboxes = createWorkerSandboxes();
  const permissions = new PermissionController({
    messenger: child('PermissionController'),
    state: disk.permissions,
    caveatSpecifications: getMoxelCaveatSpecifications(),
    permissionSpecifications: getMoxelPermissionSpecifications(child('PermissionControllerInit'), {
      getLocale: () => 'en',
    }),
    unrestrictedMethods: [],
  });
  new SubjectMetadataController({ messenger: child('SubjectMetadataController'), subjectCacheLimit: 100 });
  new StorageService({ messenger: child('StorageService'), storage: disk.storage });
  const execution = new WebViewExecutionService({
    messenger: child('ExecutionService'),
    setupMoxelProvider: () => undefined,
    ...sandboxes,
  });
  const controller = new MoxelController({
    messenger: child('MoxelController') as MoxelControllerMessenger,
    state: disk.moxels,
    controllerFlags: FLAGS,
    getPlatformFlags: () => ({ disableMoxels: false }),
    waitForPlatformReady: async () => undefined,
    flushState: async () => undefined,
    detectLocation: () => world.location,
    stateEncryptor: createEncryptor({ crypto, derivationOptions: { algorithm: 'PBKDF2', params: { iterations: 1 } } }),
    getSeed: async () => new Uint8Array(64).fill(7),
    endowmentPermissionNames: ['endowment:network-access'],
    excludedPermissionMessages: {},
    dynamicPermissionNames: ['endowment:caip25'],
    getAllowedKeyringMethods: () => [],
    clientConfig: { type: 'mobile', version: '1.0.0' },
    preinstalledMoxels: [],
    trackRequestFinish: () => undefined,
    ...given,
  });
  onTestFinished(() => {
    controller.destroy();
    execution.destroy();
  });
  return {
    root,
    world,
    controller,
    permissions,
    sandboxes,
    install: (version = '*') => controller.installMoxels(dapp, { [id]: { version } }),
    ask: (method = 'shine', origin = dapp, handler: HandlerType = HandlerType.OnRpcRequest) =>
      controller.handleRequest({ moxelId: id, origin, handler, request: { method } }),
    connected: () => Object.keys(controller.getPermittedMoxels(dapp)),
    saveDisk: (): Disk => ({ storage: disk.storage, moxels: controller.state, permissions: permissions.state }),
  };
}

it('installs after the approval, answers, stops, starts again by itself, and leaves nothing when it is removed', async () => {
  const { controller, permissions, sandboxes, install, ask, connected, world } = startMoxels();
  await controller.init();
  expect(await install()).toMatchObject({ [id]: { version: '1.0.0', proposedName: 'Lamp' } });
  expect(connected()).toEqual([id]);
  expect(await ask()).toEqual({ version: '1.0.0', origin: dapp, method: 'shine' });
  expect(world.told).toEqual(['Moxel Install Started', 'Moxel Installed']);

  await Promise.all([controller.stopMoxel(id), controller.stopMoxel(id)]);
  expect(sandboxes.running()).toEqual([]);
  expect(await Promise.all([ask('a'), ask('b')])).toMatchObject([{ method: 'a' }, { method: 'b' }]);
  // It is already installed, so the user is not asked again.
  world.answer = async () => Promise.reject(new Error('asked again'));
  await install('^1.0.0');

  await controller.removeMoxel(id);
  expect(sandboxes.running()).toEqual([]);
  expect([controller.state.moxels, permissions.state.subjects]).toEqual([{}, {}]);
  await expect(ask()).rejects.toThrow(`Moxel "${id}" not found.`);
});

it.each([
  {
    name: 'the user refuses',
    error: 'User rejected the request.',
    answer: () => Promise.reject(providerErrors.userRejectedRequest()),
  },
  { name: 'a byte has changed', error: 'checksum', source: { shasum: `${'A'.repeat(43)}=` } },
  { name: 'it throws when it starts', error: 'dark', source: { code: 'throw new Error("dark")' } },
  { name: 'it has another version', error: 'Version mismatch', source: { version: '3.0.0' }, range: '^1.0.0' },
  {
    name: 'its version is blocked',
    error: 'The version is blocked. Steals',
    verdict: { status: 1, reason: { explanation: 'Steals' } } as const,
  },
  {
    name: 'it asks for what nobody grants',
    error: 'no permission "eth_steal"',
    source: { permissions: { ...rpc, eth_steal: {} } },
  },
  { name: 'it has no use', error: 'must request at least one', source: { permissions: { moxel_dialog: {} } } },
])('installs and connects nothing when $name', async ({ error, answer, source, verdict, range }) => {
  const { controller, permissions, sandboxes, install, world } = startMoxels();
  await controller.init();
  Object.assign(world, { location: packMoxel(source) }, answer && { answer }, verdict && { verdict });
  await expect(install(range)).rejects.toThrow(error);
  // A second request does not find a half-installed Moxel either.
  await expect(install(range)).rejects.toThrow();
  expect([controller.state.moxels, permissions.state.subjects, sandboxes.running()]).toEqual([{}, {}, []]);
});

it('keeps the old version with its state and permissions when an update fails, or the app ends during it', async () => {
  const first = startMoxels();
  const { controller, install, ask, world } = first;
  await controller.init();
  world.location = packMoxel({ permissions: { ...rpc, moxel_manageState: {} } });
  await install();
  await controller.updateMoxelState(id, { light: 1 }, true);
  const before = controller.getMoxel(id);
  const held = () => Object.keys(first.permissions.getPermissions(id) ?? {});
  const heldBefore = held();

  const broken = { version: '2.0.0', permissions: { ...rpc, 'endowment:network-access': {} } };
  world.location = packMoxel({ ...broken, code: 'throw new Error("dark")' });
  await expect(install('^2.0.0')).rejects.toThrow('dark');
  expect(controller.getMoxel(id)).toEqual({ ...before, status: 'stopped' });
  expect([held(), await controller.getMoxelState(id, true)]).toEqual([heldBefore, { light: 1 }]);
  expect(await ask()).toMatchObject({ version: '1.0.0' });

  // The new version has been granted its permissions and is about to start.
  world.location = packMoxel({ ...broken, code: 'for (;;);' });
  void install('^2.0.0').catch(() => undefined);
  await vi.waitFor(() => expect(held()).toContain('endowment:network-access'));
  const second = startMoxels({}, first.saveDisk());
  await second.controller.init();
  expect(second.controller.getMoxel(id)).toEqual({ ...before, status: 'stopped' });
  expect(Object.keys(second.permissions.getPermissions(id) ?? {}).sort()).toEqual(heldBefore.sort());
  expect(await second.controller.getMoxelState(id, true)).toEqual({ light: 1 });
  expect(await second.ask()).toMatchObject({ version: '1.0.0' });

  second.world.location = packMoxel({ version: '2.0.0' });
  await second.install('^2.0.0');
  expect(await second.ask()).toMatchObject({ version: '2.0.0' });
  await expect(second.install('^1.0.0')).rejects.toThrow();
  expect(second.controller.state.rollbackSnapshots).toEqual({});
});

it.each([
  { moment: 'before the write', isWriting: false },
  { moment: 'while it is being written', isWriting: true },
])(
  'encrypts the stored state, and returns it to no caller while the wallet is locked, also $moment',
  async ({ isWriting }) => {
    const { root, controller, install, world, saveDisk } = startMoxels();
    await controller.init();
    await install();
    await controller.updateMoxelState(id, { secret: 'sesame' }, true);
    if (isWriting) {
      controller.setClientActive(false);
      await Promise.resolve();
    }
    world.isUnlocked = false;
    root.publishAs('KeyringController:lock');
    await vi.waitFor(() => expect(controller.state.moxelStates[id]).toBeDefined());
    expect(JSON.stringify(controller.state)).not.toContain('sesame');

    const next = startMoxels({}, saveDisk());
    next.world.isUnlocked = false;
    await next.controller.init();
    const read = next.controller.getMoxelState(id, true);
    expect(await Promise.race([read, next.controller.getMoxelState(id, false)])).toBeNull();
    next.world.isUnlocked = true;
    next.root.publishAs('KeyringController:unlock');
    expect(await read).toEqual({ secret: 'sesame' });

    const damaged = saveDisk();
    const moxelStates = { [id]: damaged.moxels!.moxelStates[id]!.replace(/"cipher":"..../, '"cipher":"AAAA') };
    const last = startMoxels({}, { ...damaged, moxels: { ...damaged.moxels!, moxelStates } });
    await last.controller.init();
    await expect(last.controller.getMoxelState(id, true)).rejects.toThrow('the state must be corrupted.');
  },
);

it('installs the newest version that the registry has verified, and not a newer one', async () => {
  const { root, controller, install } = startMoxels({
    controllerFlags: { ...FLAGS, requireAllowlist: true },
    detectLocation: (_id, { versionRange }) => packMoxel({ version: versionRange === '1.4.0' ? '1.4.0' : '1.5.0' }),
  });
  root.answer({
    'MoxelRegistryController:resolveVersion': async () => '1.4.0',
    'MoxelRegistryController:get': async (asked: Record<string, { version: string }>) => ({
      [id]: { status: MoxelRegistryStatus[asked[id]?.version === '1.4.0' ? 'Verified' : 'Unverified'] },
    }),
  });
  await controller.init();
  expect(await install('^1.0.0')).toMatchObject({ [id]: { version: '1.4.0' } });
});

it('refuses callers without permission before anything starts', async () => {
  const { controller, install, ask, sandboxes } = startMoxels();
  await controller.init();
  await install();
  await controller.stopMoxel(id);
  await expect(ask('x', dapp, HandlerType.OnUserInput)).rejects.toThrow('does not offer');
  await expect(ask('x', 'nembra', HandlerType.OnTransaction)).rejects.toThrow('does not offer');
  await expect(ask('x', 'npm:other')).rejects.toThrow('does not answer');
  await controller.disableMoxel(id);
  await expect(ask()).rejects.toThrow('is disabled');
  expect(sandboxes.running()).toEqual([]);
});

it('distinguishes a Moxel that could not be called from one that failed to answer', async () => {
  const { controller, install, ask, saveDisk, world } = startMoxels();
  await controller.init();
  world.location = packMoxel({ code: 'exports.onRpcRequest = () => { throw new Error("dark"); };' });
  await install();
  await expect(ask()).rejects.not.toBeInstanceOf(MoxelNotAskedError);
  // The Moxel's code is lost.
  const next = startMoxels({}, { ...saveDisk(), storage: new InMemoryStorageAdapter() });
  await next.controller.init();
  await expect(next.ask()).rejects.toBeInstanceOf(MoxelNotAskedError);
});

it('stops running Moxels when the platform is switched off, and offers them again when it is on', async () => {
  const flags = { disableMoxels: false };
  const { controller, install, ask, sandboxes } = startMoxels({ getPlatformFlags: () => flags });
  await controller.init();
  await install();
  flags.disableMoxels = true;
  await controller.checkPlatform();
  expect([controller.state.isReady, sandboxes.running()]).toEqual([false, []]);
  await expect(ask()).rejects.toThrow('requires basic functionality');
  flags.disableMoxels = false;
  await controller.checkPlatform();
  expect(controller.state.isReady).toBe(true);
});

it('stops a Moxel that hangs, and starts it again for the next request', async () => {
  const { controller, install, ask, world } = startMoxels();
  await controller.init();
  const limited = { 'endowment:rpc': { dapps: true, maxRequestTime: 5_000 } };
  world.location = packMoxel({
    permissions: limited,
    code: 'const answer = exports.onRpcRequest; exports.onRpcRequest = (call) => { while (call.request.method === "stick"); return answer(call); };',
  });
  await install();
  await expect(ask('stick')).rejects.toThrow('did not answer in time');
  expect(controller.getMoxel(id)?.status).toBe('crashed');
  expect(await ask()).toMatchObject({ method: 'shine' });
});

it('blocks what the registry blocks, also between two logins, and restores only what the block has disabled', async () => {
  const { root, controller, install, ask, world } = startMoxels();
  await controller.init();
  await install();
  const apply = async (status: RegistryVerdict['status']) => {
    world.verdict = { status };
    await controller.updateRegistry();
  };
  await apply(MoxelRegistryStatus.Blocked);
  await expect(ask()).rejects.toThrow('is blocked');
  await apply(MoxelRegistryStatus.Unavailable);
  await expect(ask()).rejects.toThrow('is blocked');
  await apply(MoxelRegistryStatus.Unverified);
  expect(await ask()).toMatchObject({ method: 'shine' });
  world.verdict = { status: MoxelRegistryStatus.Blocked };
  root.publishAs('MoxelRegistryController:registryUpdated', true);
  await vi.waitFor(() => expect(controller.getMoxel(id)?.blocked).toBe(true));
});

it('announces a Moxel as enabled again if its old version was blocked during the update', async () => {
  const { root, controller, install, world } = startMoxels();
  await controller.init();
  await install();
  const told: string[] = [];
  for (const name of ['moxelDisabled', 'moxelEnabled']) {
    root.subscribe(`MoxelController:${name}`, () => told.push(name));
  }
  world.location = packMoxel({ version: '2.0.0' });
  world.answer = async () => {
    world.verdict = { status: MoxelRegistryStatus.Blocked };
    root.publishAs('MoxelRegistryController:registryUpdated', true);
    await vi.waitFor(() => expect(told).toEqual(['moxelDisabled']));
    return {};
  };
  await install('^2.0.0');
  expect(told).toEqual(['moxelDisabled', 'moxelEnabled']);
});

it('offers a site the mended version of a blocked Moxel, whose state stays', async () => {
  const { root, controller, ask, install, world } = startMoxels();
  await controller.init();
  await install();
  await controller.updateMoxelState(id, { light: 'on' }, false);
  root.answer({
    'MoxelRegistryController:resolveVersion': async () => '1.0.1',
    'MoxelRegistryController:get': async (asked: Record<string, { version: string }>) => ({
      [id]: { status: MoxelRegistryStatus[asked[id]?.version === '1.0.0' ? 'Blocked' : 'Verified'] },
    }),
  });
  await controller.updateRegistry();
  await expect(ask()).rejects.toThrow('is blocked');
  world.location = packMoxel({ version: '1.0.1' });
  await install();
  expect(await ask()).toMatchObject({ version: '1.0.1' });
  expect(await controller.getMoxelState(id, false)).toEqual({ light: 'on' });
});

it('accepts only one id for a Moxel', async () => {
  const { controller, world } = startMoxels();
  await controller.init();
  world.answer = async () => Promise.reject(new Error('asked'));
  for (const alias of [
    'npm:lamp?2',
    'npm:lamp#2',
    'npm:la%6dp',
    'npm:la\nmp',
    'npm:Lamp',
    'npm:lamp/',
    'local:lamp\n',
  ]) {
    await expect(controller.installMoxels(dapp, { [alias]: {} })).rejects.toThrow('is no Moxel id');
  }
});

async function shipMoxel(source?: Source) {
  const location = packMoxel(source);
  const manifest = (await location.manifest()).result;
  const sourceCode = new TextDecoder().decode((await location.fetch('')).value);
  const loadFiles = vi.fn(() => ({ sourceCode, auxiliaryFiles: [] }));
  return { moxelId: id, manifest, removable: false, hidden: true, hideMoxelBranding: false, loadFiles };
}

it('updates a preinstalled Moxel only to a version that the registry has verified', async () => {
  const { root, controller, ask, world } = startMoxels({ preinstalledMoxels: [await shipMoxel()] });
  root.answer({ 'MoxelRegistryController:resolveVersion': async () => '2.0.0' });
  await controller.init();
  // The package has the verified version number, but other content.
  world.location = packMoxel({ version: '2.0.0', permissions: { 'endowment:ethereum-provider': {}, ...rpc } });
  await controller.updateRegistry();
  expect(await ask('x', 'nembra')).toMatchObject({ version: '1.0.0' });
  world.verdict = { status: MoxelRegistryStatus.Verified };
  await controller.updateRegistry();
  expect(await ask('x', 'nembra')).toMatchObject({ version: '2.0.0' });
});

it('updates a preinstalled Moxel only after the payment that it is making', async () => {
  const code = "exports.onClientRequest = () => new Promise((answer) => setTimeout(() => answer('paid'), 300));";
  const { root, controller, ask, world } = startMoxels({ preinstalledMoxels: [await shipMoxel({ code })] });
  root.answer({ 'MoxelRegistryController:resolveVersion': async () => '2.0.0' });
  await controller.init();
  world.location = packMoxel({ version: '2.0.0' });
  world.verdict = { status: MoxelRegistryStatus.Verified };
  const payment = ask('pay', 'nembra', HandlerType.OnClientRequest);
  await Promise.all([expect(payment).resolves.toBe('paid'), controller.updateRegistry()]);
  expect(await ask('x', 'nembra')).toMatchObject({ version: '2.0.0' });
});

it('runs the fixed version of a blocked preinstalled Moxel', async () => {
  const first = startMoxels({ preinstalledMoxels: [await shipMoxel()] });
  first.root.answer({ 'MoxelRegistryController:resolveVersion': async () => '*' });
  await first.controller.init();
  first.world.verdict = { status: MoxelRegistryStatus.Blocked };
  await first.controller.updateRegistry();
  await expect(first.ask('x', 'nembra')).rejects.toThrow('is blocked');
  await expect(first.install()).rejects.toThrow('The version is blocked.');
  expect(first.connected()).toEqual([]);
  const second = startMoxels({ preinstalledMoxels: [await shipMoxel({ version: '1.0.1' })] }, first.saveDisk());
  await second.controller.init();
  expect(await second.ask('x', 'nembra')).toMatchObject({ version: '1.0.1' });
});

it('installs preinstalled Moxels, and lets no site change them', async () => {
  const own = await shipMoxel();
  const { loadFiles } = own;
  const { controller, install, ask } = startMoxels({ preinstalledMoxels: [own] });
  await controller.init();
  expect(loadFiles).not.toHaveBeenCalled();
  expect(await ask('x', 'nembra')).toMatchObject({ version: '1.0.0' });
  await expect(install('^2.0.0')).rejects.toThrow('Version mismatch.');
  await expect(controller.removeMoxel(id)).rejects.toThrow(`${id} is not removable.`);
  await controller.clearState();
  expect(controller.getMoxel(id)).toMatchObject({ preinstalled: true, status: 'stopped' });
});
