import { base64 } from '@scure/base';
import { testWallets } from 'local-world';
import { SYNCED_KEY } from 'local-world/dapps';
import { parseEther, toHex } from 'viem';
import { mnemonicToAccount, privateKeyToAddress } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import type { RunningWallet } from '~/test/startEngine';

const to = `0x${'77'.repeat(20)}` as const;
const SECRETS = { phrase: testWallets.manyAccounts.recoveryPhrase, key: SYNCED_KEY.slice(2) };

let place: Awaited<ReturnType<typeof startAppWorld<[1]>>>;
let wallet: RunningWallet;

beforeAll(async () => {
  place = await startAppWorld(1);
  wallet = await start();
});
afterEach(async () => {
  await sync().notifyPeerAndEndSession('sync-cancel');
  await place.control.setScenario('sync-source', 'normal');
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await place.world.stop();
});

async function start({ isNew = true } = {}): Promise<RunningWallet> {
  const running = await (await import('~/test/startEngine')).startEngine({ isNew });
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const { setCompletedOnboarding } = await import('~/actions/onboarding');
  ReduxService.store.dispatch(setCompletedOnboarding(true));
  await running.Engine.context.MultichainAccountService.init();
  running.Engine.context.AccountTreeController.init();
  return running;
}

const sync = () => wallet.Engine.context.QrSyncController;
const source = {
  show: () => place.control.run('sync-source', 'show', {}) as Promise<string>,
  typeCode: (code: string) => place.control.run('sync-source', 'typeCode', { code }),
  /** The relay receives a message a moment before the source has read it. */
  hasHeard: (...types: string[]) =>
    vi.waitFor(async () => {
      const heard = (await place.control.run('sync-source', 'readHeard', {})) as { type: string }[];
      expect(heard.map(({ type }) => type)).toEqual(types);
    }),
};
const waitForPhase = (phase: string) => vi.waitFor(() => expect(sync().state.phase).toBe(phase), 30_000);

/** Scans the source's code, and types the phone's code on the source. */
async function connect(code?: string): Promise<void> {
  void sync().handleScannedQrPayload(await source.show());
  await waitForPhase('displaying-otp');
  await source.typeCode(code ?? sync().state.otp!);
}

const listNames = () =>
  wallet.Engine.context.AccountTreeController.getAccountWalletObjects().map(({ metadata, groups }) => [
    metadata.name,
    ...Object.values(groups).map(
      ({ metadata: { name, pinned, hidden } }) => name + (pinned ? ', pinned' : '') + (hidden ? ', hidden' : ''),
    ),
  ]);

it.each([
  { scenario: 'malformed', code: 'INVALID_PAYLOAD', heard: ['sync-offer', 'sync-error'] },
  { scenario: 'cancels', code: 'PEER_CANCELLED', heard: ['sync-offer', 'sync-error'] },
])('imports nothing from a source that is $scenario, and says why', async ({ scenario, code, heard }) => {
  const before = listNames();
  await place.control.setScenario('sync-source', scenario);
  await connect();
  await waitForPhase('failed');
  expect(sync().state).toMatchObject({ error: { code }, provisioningMetadata: null });
  expect(sync().getPendingSecretImports()).toEqual([]);
  await source.hasHeard(...heard);
  expect(listNames()).toEqual(before);
});

it('accepts nothing that arrives before the right code', async () => {
  await place.control.setScenario('sync-source', 'sends-early');
  await connect('000000');
  await place.control.run('sync-source', 'typeCode', { code: '000000' });
  expect(sync().state.phase).toBe('displaying-otp');
  await place.control.run('sync-source', 'typeCode', { code: '000000' });
  await waitForPhase('failed');
  expect(sync().state.error?.code).toBe('wrong-code');
  expect(sync().getPendingSecretImports()).toEqual([]);
});

it('keeps a running sync when another scanned code is no sync code, and refuses an expired one', async () => {
  await place.control.setScenario('sync-source', 'silent');
  await connect();
  await waitForPhase('awaiting-sync-ready');
  await expect(sync().handleScannedQrPayload('nembra://connect/mwp?p=e30%3D')).rejects.toThrow();
  expect(sync().state.phase).toBe('awaiting-sync-ready');
  await place.control.setScenario('sync-source', 'expired');
  await expect(sync().handleScannedQrPayload(await source.show())).rejects.toThrow();
});

it('accepts an answer that arrives before the relay has confirmed the offer', async () => {
  const { WalletClient } = await import('@nembra/mobile-wallet-protocol');
  const { sendMessage } = WalletClient.prototype;
  const sending = vi.spyOn(WalletClient.prototype, 'sendMessage').mockImplementationOnce(async function (
    this: InstanceType<typeof WalletClient>,
    message,
  ) {
    const answer = new Promise<void>((resolve) => this.on('message', () => resolve()));
    await sendMessage.call(this, message);
    await answer;
  });
  await connect();
  await waitForPhase('reviewing-import');
  sending.mockRestore();
});

it.each([
  { when: 'before the import', isImporting: false },
  { when: 'in the middle of the import', isImporting: true },
])('forgets the received secrets when the wallet is locked $when', async ({ isImporting }) => {
  await connect();
  await waitForPhase('reviewing-import');
  const { KeyringController } = wallet.Engine.context;
  const end = isImporting ? expect(sync().importRemainingSecrets()).rejects.toThrow('locked') : undefined;
  await KeyringController.setLocked();
  await end;
  await waitForPhase('idle');
  expect(sync().getPendingSecretImports()).toEqual([]);
  await KeyringController.submitPassword(testWallets.funded.password);
});

it('completes an accepted import as far as possible, once, even if the other device disconnects or cancels', async () => {
  const { KeyringController } = wallet.Engine.context;
  const first = mnemonicToAccount(testWallets.manyAccounts.recoveryPhrase);
  await KeyringController.importAccountWithStrategy('privateKey', [toHex(first.getHdKey().privateKey!).slice(2)]);
  await connect();
  await waitForPhase('reviewing-import');
  const { finishQrSync, listIncomingWallets } = await import('.');
  expect(await listIncomingWallets()).toMatchObject([
    { name: 'Family', isHere: false, isBlocked: true },
    { name: 'Work', isHere: true, isBlocked: false },
    { name: 'Old key', isHere: false, isBlocked: false },
  ]);
  const presses = [sync().importRemainingSecrets(), sync().importRemainingSecrets()];
  await place.control.run('sync-source', 'cancel', {});
  expect(await Promise.all(presses)).toEqual([[0], [0]]);
  await source.hasHeard('sync-offer', 'sync-error');
  await finishQrSync('test');
  expect(listNames()).toEqual([
    ['Work', 'Expenses'],
    ['Imported accounts', 'Imported account 1', 'Old key, pinned'],
  ]);
  for (const address of [first.address, privateKeyToAddress(SYNCED_KEY)])
    await KeyringController.removeAccount(address);

  await connect();
  await waitForPhase('reviewing-import');
  await place.control.run('sync-source', 'leave', {});
  await vi.waitFor(() => expect(sync().state.connectionStatus).toBe('disconnected'));
  expect(sync().getPendingSecretImports()).toHaveLength(3);
});

it('imports nothing after the other device has cancelled, even while it is still being told', async () => {
  const { WalletClient } = await import('@nembra/mobile-wallet-protocol');
  await connect();
  await waitForPhase('reviewing-import');
  const sending = vi.spyOn(WalletClient.prototype, 'sendMessage').mockReturnValue(new Promise(() => undefined));
  await place.control.run('sync-source', 'cancel', {});
  await vi.waitFor(() => expect(sync().getPendingSecretImports()).toEqual([]));
  await expect(sync().importRemainingSecrets()).rejects.toThrow('called the sync off');
  await expect(sync().acceptImport()).rejects.toThrow('called the sync off');
  await waitForPhase('failed');
  sending.mockRestore();
});

it('also brings the accounts that only the other device has of a phrase that is here already', async () => {
  const { mnemonicPhraseToBytes } = await import('~/util/mnemonic');
  const { removeRecoveryPhrase } = await import('~/core/Wallets');
  const { finishQrSync, listIncomingWallets } = await import('.');
  const { KeyringController, MultichainAccountService } = wallet.Engine.context;
  const mnemonic = mnemonicPhraseToBytes(SECRETS.phrase);
  const { entropySource } = await MultichainAccountService.createMultichainAccountWallet({ type: 'import', mnemonic });
  await connect();
  await waitForPhase('reviewing-import');
  const [family] = await listIncomingWallets();
  expect(family).toMatchObject({ name: 'Family', isHere: false, isNewPhrase: false, isBlocked: false });
  await sync().importRemainingSecrets();
  await finishQrSync('test');
  expect(listNames()[1]).toEqual(['Family', 'Account 2', 'Savings, pinned', 'Account 3', 'Account 1, hidden']);
  await removeRecoveryPhrase(entropySource);
  await KeyringController.removeAccount(privateKeyToAddress(SYNCED_KEY));
});

it('imports all wallets of another device; if it is cut off before the names, the next start sets them', async () => {
  const { EngineService } = await import('~/core/EngineService');
  const { flushPersistence } = await import('~/store/persistence');
  const { watchForSecrets } = await import('~/test/watchForSecrets');
  const leaks = watchForSecrets();
  const { KeyManager } = await import('@nembra/mobile-wallet-protocol');
  const keyPairs = vi.spyOn(KeyManager.prototype, 'generateKeyPair');
  const expectNoLeak = async () => {
    EngineService.flushState();
    await flushPersistence();
    // The session's key could decrypt the messages that the relay has stored.
    const sessionKeys = keyPairs.mock.results.map(({ value }, place) => [
      `session key ${place}`,
      base64.encode(value.privateKey),
    ]);
    expect(sessionKeys).not.toEqual([]);
    expect(await leaks.find({ ...SECRETS, ...Object.fromEntries(sessionKeys) })).toEqual([]);
  };
  await place.control.setScenario('sync-source', 'sends-twice');
  await connect();
  await waitForPhase('reviewing-import');
  await expectNoLeak();
  const relayed = JSON.stringify(await place.control.run('connect-relay', 'readAll', {}));
  for (const secret of Object.values(SECRETS)) expect(relayed).not.toContain(secret);

  const { fileStorage } = await import('~/platform/file-storage');
  const { write } = fileStorage;
  const written: string[] = [];
  const writing = vi.spyOn(fileStorage, 'write').mockImplementation((name, text) => {
    written.push(text.includes('secrets_imported') ? 'names to give' : name);
    return write(name, text);
  });
  await sync().importRemainingSecrets();
  writing.mockRestore();
  // If the keys were stored first and the app was killed, the next scan would find all wallets here and never name
  // them.
  expect(written.lastIndexOf('persist-KeyringController')).toBeGreaterThan(written.indexOf('names to give'));
  expect(written).toContain('names to give');
  await expectNoLeak();
  expect(sync().state.provisioningStatus).toBe('secrets_imported');
  await source.hasHeard('sync-offer', 'sync-completed');
  await wallet.Engine.destroyEngine();
  wallet = await start({ isNew: false });
  const { finishQrSync } = await import('.');
  await finishQrSync('login');
  expect(sync().state).toMatchObject({ phase: 'completed', provisioningMetadata: null });
  const expected = [
    ['Work', 'Expenses'],
    ['Family', 'Account 2', 'Savings, pinned', 'Account 3', 'Account 1, hidden'],
    ['Imported accounts', 'Old key, pinned'],
  ];
  expect(listNames()).toEqual(expected);
  const { AccountsController } = wallet.Engine.context;
  expect(AccountsController.getAccountByAddress(privateKeyToAddress(SYNCED_KEY))).toBeDefined();

  const [chain] = place.chains;
  const second = mnemonicToAccount(testWallets.manyAccounts.recoveryPhrase, { addressIndex: 3 }).address;
  for (const from of [privateKeyToAddress(SYNCED_KEY), second]) {
    const before = await chain.getBalance({ address: to });
    await chain.setBalance({ address: from, value: parseEther('1') });
    const { transactionMeta, result } = await wallet.add({ from, to, value: toHex(parseEther('0.25')) });
    await wallet.approve(transactionMeta.id);
    await result;
    await vi.waitFor(() => expect(wallet.read(transactionMeta.id)?.status).toBe('confirmed'), 30_000);
    expect(await chain.getBalance({ address: to })).toBe(before + parseEther('0.25'));
  }

  const { listIncomingWallets } = await import('.');
  await connect();
  await waitForPhase('reviewing-import');
  expect((await listIncomingWallets()).map(({ isHere }) => isHere)).toEqual([true, true, true]);
  const { vault } = wallet.Engine.context.KeyringController.state;
  await sync().importRemainingSecrets();
  await finishQrSync('test');
  expect(listNames()).toEqual(expected);
  expect(JSON.parse(wallet.Engine.context.KeyringController.state.vault!).salt).toBe(JSON.parse(vault!).salt);
});

it('reports the import as complete on neither device while the disk refuses the keys', async () => {
  const { AccountsController, KeyringController } = wallet.Engine.context;
  const synced = privateKeyToAddress(SYNCED_KEY);
  if (AccountsController.getAccountByAddress(synced)) await KeyringController.removeAccount(synced);
  await connect();
  await waitForPhase('reviewing-import');
  const { fileStorage } = await import('~/platform/file-storage');
  const { listIncomingWallets } = await import('.');
  const writing = vi.spyOn(fileStorage, 'write').mockRejectedValue(new Error('denied'));
  await expect(sync().importRemainingSecrets()).rejects.toThrow('denied');
  await expect(listIncomingWallets()).rejects.toThrow('denied');
  await source.hasHeard('sync-offer', 'sync-error');
  writing.mockRestore();
});

it('reports success to the source only when the new wallet is complete, with every phrase and its names', async () => {
  const { Authentication } = await import('~/core/Authentication');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const { setCompletedOnboarding } = await import('~/actions/onboarding');
  const { simulatedPhone } = await import('~/platform/simulated-phone');
  await place.control.setScenario('sync-source', 'keys-first');
  const setUp = async () => {
    await Authentication.deleteWallet();
    ReduxService.store.dispatch(setCompletedOnboarding(false));
    await connect();
    await waitForPhase('reviewing-import');
    const phrase = sync().getPrimaryMnemonic()!;
    return () =>
      Authentication.newWalletAndRestore('a password', { currentAuthType: 'biometrics' }, phrase, true, true);
  };
  const failing = await setUp();
  simulatedPhone.set({ secureStorageError: 'failed' });
  await expect(failing()).rejects.toThrow();
  simulatedPhone.restoreDefaults();
  await source.hasHeard('sync-offer', 'sync-cancel');

  const create = await setUp();
  const creation = create();
  // The user has accepted the import, so the other device can no longer stop it half-way.
  await place.control.run('sync-source', 'cancel', {});
  await creation;
  await source.hasHeard('sync-offer', 'sync-completed');
  const { finishQrSync } = await import('.');
  await finishQrSync('test');
  expect(listNames()).toEqual([
    ['Family', 'Account 2', 'Savings, pinned', 'Account 3', 'Account 1, hidden'],
    ['Work', 'Expenses'],
    ['Imported accounts', 'Old key, pinned'],
  ]);
  const { keyrings } = wallet.Engine.context.KeyringController.state;
  expect(keyrings.find(({ type }) => type === 'Simple Key Pair')?.accounts).toHaveLength(1);
});

it('warns after a kill in the middle of an import that wallets may be missing, until the user has read it', async () => {
  const { Authentication } = await import('~/core/Authentication');
  const { fileStorage } = await import('~/platform/file-storage');
  const { alerts } = await import('~/util/alert');
  const { tellOfCutOffImport } = await import('.');
  await Authentication.deleteWallet();
  await connect();
  await waitForPhase('reviewing-import');
  const { write } = fileStorage;
  let atFirstKey: string | undefined;
  const writing = vi.spyOn(fileStorage, 'write').mockImplementation(async (name, text) => {
    if (name === 'persist-KeyringController') atFirstKey ??= (await fileStorage.read('persist-QrSyncController')) ?? '';
    return write(name, text);
  });
  const phrase = sync().getPrimaryMnemonic()!;
  const { password } = testWallets.funded;
  await Authentication.newWalletAndRestore(password, { currentAuthType: 'password' }, phrase, true, true);
  writing.mockRestore();
  tellOfCutOffImport();
  expect(alerts.getShown()).toBeUndefined();

  await wallet.Engine.destroyEngine();
  await write('persist-QrSyncController', atFirstKey!);
  wallet = await start({ isNew: false });
  tellOfCutOffImport();
  const alert = alerts.getShown();
  expect(alert?.title).toBe('Some wallets may be missing');
  alerts.answer(alert!, alert!.buttons![0]);
  tellOfCutOffImport();
  expect(alerts.getShown()).toBeUndefined();
});
