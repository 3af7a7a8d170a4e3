import { Messenger } from '@nembra/controller-host';
import { JsonRpcEngine } from '@nembra/json-rpc-engine';
import { PermissionController, SubjectMetadataController, SubjectType } from '@nembra/permission-controller';
import type { Json } from '@nembra/primitives';
import { TEST_MNEMONIC, TestRootMessenger } from '@nembra/test-kit';
import { bytesToHex } from '@noble/hashes/utils';
import { HDKey } from '@scure/bip32';
import { mnemonicToSeedSync } from '@scure/bip39';
import { expect, it, vi } from 'vitest';
import {
  createMoxelsMethodMiddleware,
  getMoxelCaveatSpecifications,
  getMoxelPermissionSpecifications,
  processMoxelPermissions,
} from './index';

const moxelId = 'npm:lamp';
const seed = mnemonicToSeedSync(TEST_MNEMONIC);

/** The permissions and methods of one Moxel, with a simulated wallet. */
function startMoxel(initialPermissions: Record<string, Json>) {
  // biome-ignore lint/suspicious/noExplicitAny: the real controllers use it, each with its own actions.
  const root = new TestRootMessenger<any, any>();
  const wallet = { isUnlocked: true, asked: [] as unknown[][] };
  const note =
    (answer?: unknown) =>
    (...args: unknown[]) => {
      wallet.asked.push(args);
      return answer;
    };
  root.answer({
    'KeyringController:getState': () => ({
      isUnlocked: wallet.isUnlocked,
      keyrings: [
        { type: 'Ledger Hardware', accounts: [], metadata: { id: 'one', name: '' } },
        { type: 'HD Key Tree', accounts: [], metadata: { id: 'two', name: 'Second' } },
      ],
    }),
    'KeyringController:withKeyringV2Unsafe': async (
      _selector: unknown,
      operation: (selected: object) => Promise<unknown>,
    ) => operation({ keyring: { type: 'hd', seed: Uint8Array.from(seed) } }),
    'CronjobController:schedule': note('event'),
    'MoxelController:clearMoxelState': async () => {
      throw new Error('The disk is full');
    },
    'MoxelController:getMoxel': () => ({ preinstalled: false }),
    'MoxelInterfaceController:createInterface': note('interface'),
    'MoxelInterfaceController:setInterfaceDisplayed': () => undefined,
    'ApprovalController:addRequest': note(Promise.resolve(true)),
  });
  const child = (name: string, actions: string[], events: string[] = []) =>
    // biome-ignore lint/suspicious/noExplicitAny: see above.
    root.createChild(name, { actions, events }) as any;
  new SubjectMetadataController({
    messenger: child('SubjectMetadataController', ['PermissionController:hasPermissions']),
    subjectCacheLimit: 9,
  });
  const permissions = new PermissionController({
    messenger: child('PermissionController', ['SubjectMetadataController:getSubjectMetadata']),
    caveatSpecifications: getMoxelCaveatSpecifications(),
    permissionSpecifications: getMoxelPermissionSpecifications(
      child(
        'PermissionControllerInit',
        [
          'KeyringController:getState',
          'KeyringController:withKeyringV2Unsafe',
          'MoxelController:getMoxel',
          'MoxelInterfaceController:createInterface',
          'MoxelInterfaceController:setInterfaceDisplayed',
          'ApprovalController:addRequest',
        ],
        ['KeyringController:unlock'],
      ),
      { getLocale: () => 'en' },
    ),
    unrestrictedMethods: [],
  });
  root.call('SubjectMetadataController:addSubjectMetadata', { origin: moxelId, subjectType: SubjectType.Moxel });
  permissions.grantPermissions({
    subject: { origin: moxelId },
    approvedPermissions: processMoxelPermissions(initialPermissions),
  });

  const createEngine = (isMoxel: boolean) => {
    const engine = new JsonRpcEngine();
    engine.push(
      createMoxelsMethodMiddleware(isMoxel, {
        getUnlockPromise: async () => undefined,
        trackError: () => 'report',
        getIsActive: () => true,
        getVersion: () => '1.0.0',
        getServices: () => undefined,
        getMessenger({ actions = [] }) {
          const messenger = new Messenger<string, never>({ namespace: moxelId, parent: root });
          root.delegate({ messenger, actions: actions as never });
          return messenger as never;
        },
      }),
    );
    return engine;
  };
  const ask = (method: string, params: unknown = {}, isMoxel = true) =>
    createEngine(isMoxel).respond({ id: 1, jsonrpc: '2.0', method, params, origin: moxelId });
  return {
    root,
    wallet,
    ask,
    run: (name: string, params?: unknown) => permissions.executeRestrictedMethod(moxelId, name, params),
  };
}

const job = { request: { method: 'shine' } };
it.each([
  { method: 'moxel_scheduleBackgroundEvent', params: { duration: 'PT5S', ...job }, result: 'event' },
  { method: 'moxel_scheduleBackgroundEvent', params: { date: '2027-01-01T00:00:00Z', ...job }, result: 'event' },
  {
    method: 'moxel_scheduleBackgroundEvent',
    params: { date: '2027-01-01T00:00:00Z', duration: 'PT5S', ...job },
    code: -32602,
  },
  { method: 'moxel_scheduleBackgroundEvent', params: { duration: 'soon', ...job }, code: -32602 },
  { method: 'moxel_openWebSocket', params: { url: 'wss://lamp.test' }, code: 4100 },
  { method: 'moxel_createInterface', params: { ui: { type: 'Text', props: { children: 'Hi' } } }, code: 4100 },
  { method: 'moxel_clearState', params: [], code: -32602 },
  { method: 'moxel_trackError', params: { error: { name: 'Error', message: 'dark' } }, code: -32601 },
  { method: 'moxel_getClientStatus', params: undefined, isMoxel: false, code: -32601 },
  { method: 'wallet_invokeMoxel', params: [{}], isMoxel: false, code: -32602 },
])('answers $method with $params: $result $code', async ({ method, params, result, code, isMoxel }) => {
  const { ask, wallet } = startMoxel({ 'endowment:cronjob': {}, moxel_manageState: {} });
  const { result: given, error } = await ask(method, params, isMoxel);
  expect({ given, code: error?.code }).toEqual({ given: result, code });
  if (code) expect(wallet.asked).toEqual([]);
});

it('never reports a failed action as successful', async () => {
  const { ask } = startMoxel({ moxel_manageState: {} });
  expect((await ask('moxel_clearState')).error?.message).toBe('The disk is full');
});

it('lists the recovery phrases, and marks none as primary when the first keyring is of another type', async () => {
  const { ask } = startMoxel({ moxel_getEntropy: {} });
  const sources = [{ id: 'two', name: 'Second', type: 'mnemonic', primary: false }];
  expect((await ask('moxel_listEntropySources')).result).toEqual(sources);
});

it('returns only keys below the granted paths', async () => {
  const { run } = startMoxel({
    moxel_getBip32Entropy: [
      { path: ['m', "44'", "195'"], curve: 'secp256k1' },
      { path: ['m', "44'", "501'"], curve: 'ed25519' },
    ] as never,
    moxel_getBip44Entropy: [{ coinType: 195 }] as never,
  });
  const expected = HDKey.fromMasterSeed(seed).derive("m/44'/195'/0'/0/3");
  const below = { path: ['m', "44'", "195'", "0'", '0', '3'], curve: 'secp256k1' };
  expect(await run('moxel_getBip32Entropy', below)).toMatchObject({
    privateKey: `0x${bytesToHex(expected.privateKey!)}`,
    depth: 5,
    index: 3,
  });
  const coin = HDKey.fromMasterSeed(seed).derive("m/44'/195'");
  expect(await run('moxel_getBip44Entropy', { coinType: 195 })).toMatchObject({
    privateKey: `0x${bytesToHex(coin.privateKey!)}`,
  });

  const refused: [string, object][] = [
    ['moxel_getBip32Entropy', { path: ['m', "44'", "60'"], curve: 'secp256k1' }],
    ['moxel_getBip32Entropy', { path: ['m', "44'"], curve: 'secp256k1' }],
    ['moxel_getBip32Entropy', { path: ['m', "44'", "195'"], curve: 'ed25519' }],
    ['moxel_getBip32Entropy', { path: ['m', "44'", "1950'"], curve: 'secp256k1' }],
    // A careless check would accept this path, since its beginning is allowed.
    ['moxel_getBip32Entropy', { path: ['m', "44'", "195'", '../../60'], curve: 'secp256k1' }],
    ['moxel_getBip44Entropy', { coinType: 60 }],
    ['moxel_getBip44Entropy', { coinType: '195' }],
    ['moxel_getEntropy', { version: 1 }],
  ];
  for (const [name, params] of refused) {
    await expect(run(name, params), JSON.stringify(params)).rejects.toThrow();
  }
});

/** The first test vector of SLIP-10. */
it('derives Ed25519 keys as other wallets do', async () => {
  const { deriveEntropyNode } = await import('./deriveEntropyNode');
  const vector = Uint8Array.from({ length: 16 }, (_, index) => index);
  expect(deriveEntropyNode(vector, { path: ['m', "0'", "1'"], curve: 'ed25519' })).toMatchObject({
    privateKey: '0xb1d0bad404bf35da785a64ca1ac54b2617211d2777696fbffaf208f746ae84f2',
    chainCode: '0xa320425f77d1b5c2505a6b1b27382b37368ee640e3557c315416801243552f14',
  });
});

it('makes a Moxel wait for keys and dialogs while the wallet is locked', async () => {
  const { root, run, wallet } = startMoxel({
    moxel_getBip44Entropy: [{ coinType: 195 }] as never,
    moxel_dialog: {},
  });
  wallet.isUnlocked = false;
  const settled = vi.fn();
  const dialog = { type: 'confirmation', content: { type: 'Text', props: { children: 'Hi' } } };
  const answers = [run('moxel_getBip44Entropy', { coinType: 195 }), run('moxel_dialog', dialog)];
  for (const answer of answers) answer.finally(settled);
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect([settled.mock.calls, wallet.asked]).toEqual([[], []]);
  wallet.isUnlocked = true;
  root.publishAs('KeyringController:unlock');
  expect(await Promise.all(answers)).toEqual([expect.objectContaining({ coinType: 195 }), true]);
});

it('stops a Moxel from showing one dialog after the other', async () => {
  const { run } = startMoxel({ moxel_dialog: {} });
  const show = () => run('moxel_dialog', { content: { type: 'Text', props: { children: 'Hi' } } });
  const answers = await Promise.allSettled(Array.from({ length: 30 }, show));
  expect(answers.filter(({ status }) => status === 'fulfilled').length).toBeLessThanOrEqual(10);
});
