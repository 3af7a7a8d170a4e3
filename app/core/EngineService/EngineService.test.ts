/*
 * Starts, stops and restarts the Engine over a simulated phone and checks which state the wallet
 * comes back with. State travels from the persist- files into the Engine, from there into the
 * mirror in the Redux store, and back to the files. The tests disturb this path with failing or
 * endless reads, damaged files, a full disk and clients that cannot be built, and then check that
 * nothing is lost, the vault above all. Each test begins with empty file storage and a new store,
 * and ends by destroying the Engine.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { NO_VAULT_IN_BACKUP_ERROR, VAULT_CREATION_ERROR } from '~/constants/error';
import { backupVault, clearAllVaultBackups } from '~/core/BackupVault';
import { encryptorFactory } from '~/core/Encryptor';
import { Engine } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { fileStorage } from '~/platform/file-storage';
import { simulatedPhone } from '~/platform/simulated-phone';
import { engineReducer, updateBgState } from '~/reducers/engine';
import { createStore } from '~/store/createStore';
import { flushPersistence, MIGRATION_ERROR_HAPPENED } from '~/store/persistence';
import { EngineService } from './index';
import { logStartupFailureToNative } from './logStartupFailureToNative';

const mirror = () => ReduxService.store.getState().engine.backgroundState;
/**
 * Writes past the Engine, straight in the format on disk, so it must run before the start that is
 * to read it.
 */
const writeState = (name: string, state: object) => fileStorage.write(`persist-${name}`, JSON.stringify(state));
const contact = { address: '0xA1', name: 'Ada', chainId: '0x1', memo: '', isEns: false };
const addressBook = { '0x1': { '0xA1': contact } };

beforeEach(async () => {
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  // Must come before the files are listed: one test leaves the file storage failing, and the
  // listing would fail with it.
  simulatedPhone.restoreDefaults();
  for (const name of await fileStorage.list()) await fileStorage.remove(name);
  ReduxService.store = createStore();
});
afterEach(async () => {
  // Comes first, because with fake timers still in place, anything in destroyEngine that waits for
  // a timeout would wait forever.
  vi.useRealTimers();
  await Engine.destroyEngine();
  vi.restoreAllMocks();
});

/** Makes the reads of one file fail, or never end. */
function spoilReads(of: string, spoil: () => Promise<string>) {
  // The real function is kept before it is replaced. Calling fileStorage.read inside the
  // replacement would call the replacement again without end.
  const read = fileStorage.read;
  return vi.spyOn(fileStorage, 'read').mockImplementation((name) => (name === `persist-${of}` ? spoil() : read(name)));
}

it('starts from the state of the last run', async () => {
  await writeState('AddressBookController', { addressBook, _persist: { version: 1 } });
  expect(await EngineService.start()).toBe(true);
  // The `_persist` entry in the file is not part of the state and must not reach the mirror.
  expect(mirror().AddressBookController).toEqual({ addressBook });
  expect(mirror()).toHaveProperty('KeyringController');
  // A start while the Engine is already running also reports success.
  expect(await EngineService.start()).toBe(true);

  Engine.context.AddressBookController.set('0xB2', 'Grace', '0x1');
  // No flush is asked for: destroying the Engine must itself write the new contact, or the next
  // start would find only Ada.
  await Engine.destroyEngine();
  expect(() => Engine.context).toThrow('Engine does not exist');
  expect(await EngineService.start()).toBe(true);
  expect(Engine.context.AddressBookController.list()).toMatchObject([{ name: 'Ada' }, { name: 'Grace' }]);
});

it('writes pending changes when the app leaves the foreground', async () => {
  await EngineService.start();
  // Writes still pending from the start are finished first, so that the spy sees only those that
  // follow.
  await flushPersistence();
  const write = vi.spyOn(fileStorage, 'write');
  Engine.context.AddressBookController.set('0xB2', 'Grace', '0x1');
  simulatedPhone.set({ appPhase: 'background' });
  // Gives just one turn of the event loop, so the write must begin at once when the app goes to
  // the background and not after a delay.
  await new Promise(setImmediate);
  expect(write.mock.calls.map(([name]) => name)).toContain('persist-AddressBookController');
});

it('starts again only after the last Engine has written all its changes', async () => {
  await EngineService.start();
  Engine.context.AddressBookController.set('0xB2', 'Grace', '0x1');
  // Deliberately not awaited: the next start arrives while the old Engine is still closing, and
  // must wait for its writes before reading the files.
  void Engine.destroyEngine();
  expect(await EngineService.start()).toBe(true);
  expect(Engine.context.AddressBookController.list()).toHaveLength(1);
});

describe('the mirror', () => {
  it('groups a burst of changes, and shows a new approval at once together with them', async () => {
    await EngineService.start();
    const dispatch = vi.spyOn(ReduxService.store, 'dispatch');
    const hearOfChange = vi.fn();
    ReduxService.store.subscribe(hearOfChange);
    const { AddressBookController, ApprovalController } = Engine.context;
    for (const name of ['Ada', 'Grace']) AddressBookController.set('0xA1', name, '0x1');
    // Two changes have been made, yet nothing is dispatched so far; they wait to be sent as a
    // group.
    expect(dispatch).not.toHaveBeenCalled();
    // Nobody answers this approval, so its promise gets a handler in case it is rejected later.
    // The checks below follow without any await, which proves that the mirror is updated within
    // the call itself.
    ApprovalController.add({ origin: 'https://dapp.test', type: 'transaction' }).catch(() => undefined);
    expect(dispatch.mock.calls).toMatchObject([
      [updateBgState({ key: 'AddressBookController' })],
      [updateBgState({ key: 'ApprovalController' })],
    ]);
    // Two actions but one notification, so no subscriber sees the approval without the contact
    // change that came before it.
    expect(hearOfChange).toHaveBeenCalledOnce();
    expect(mirror().AddressBookController).toBe(Engine.state.AddressBookController);

    // After an early flush the ordinary delayed path must still work for the next change.
    AddressBookController.delete('0x1', '0xA1');
    await vi.waitFor(() => expect(mirror().AddressBookController).toEqual({ addressBook: {} }));
  });

  it('misses no change after a subscriber has failed', async () => {
    await EngineService.start();
    const { AddressBookController, PreferencesController } = Engine.context;
    // Empties the queue of changes from the start, so that the failing subscriber meets only the
    // two made below.
    EngineService.flushState();
    const stop = ReduxService.store.subscribe(() => {
      // The subscriber removes itself before it throws, so it fails exactly once and the later
      // attempt can succeed.
      stop();
      throw new Error('a subscriber fails');
    });
    AddressBookController.set('0xA1', 'Ada', '0x1');
    PreferencesController.setPrivacyMode(true);
    expect(() => EngineService.flushState()).toThrow('a subscriber fails');
    // The error reaches the caller of flushState, but the change to the second controller must
    // still arrive in the mirror without another call.
    await vi.waitFor(() => expect(mirror().PreferencesController?.privacyMode).toBe(true));
  });

  it('stays the same object for every other action', () => {
    const slice = { backgroundState: {} };
    // An update without a payload changes nothing. Returning the same object keeps subscribers
    // that compare by reference from seeing a change.
    expect(engineReducer(slice, { type: 'UPDATE_BG_STATE' })).toBe(slice);
    expect(engineReducer(slice, { type: 'LOGIN' })).toBe(slice);
  });
});

describe('a file that cannot be read', () => {
  it('stays as it is, while the rest of the wallet works', async () => {
    await writeState('AddressBookController', { addressBook });
    const reads = spoilReads('AddressBookController', () => Promise.reject(new Error('the disk fails')));
    expect(await EngineService.start()).toBe(true);
    Engine.context.AddressBookController.set('0xB2', 'Grace', '0x1');
    // The general flush passes over the unreadable file; only a flush that names it rejects.
    // Otherwise one bad file would block the writing of all others.
    await flushPersistence();
    await expect(flushPersistence('AddressBookController')).rejects.toThrow('cannot be persisted');
    reads.mockRestore();
    // Grace exists only in memory. The file keeps its old content, since a write would have
    // replaced contacts that could not be read.
    expect(await fileStorage.read('persist-AddressBookController')).toBe(JSON.stringify({ addressBook }));
  });

  it.each([
    { name: 'fails', spoil: () => Promise.reject(new Error('the disk fails')) },
    { name: 'never ends', spoil: () => new Promise<string>(() => undefined) },
  ])('does not look like a new install if it holds the vault and its read $name', async ({ spoil }) => {
    // Only the timeouts are faked. Promises and setImmediate stay real, so file operations can go
    // on while the clock stands still.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    await writeState('KeyringController', { vault: 'all the money' });
    const reads = spoilReads('KeyringController', spoil);
    // Not awaited, because the start cannot end until the loop below moves the clock.
    const started = EngineService.start();
    const attempts = () => reads.mock.calls.filter(([name]) => name === 'persist-KeyringController').length;
    // Each round waits for the next read of the vault file and then moves the clock by 3 seconds,
    // enough to end a hanging read or a pause between attempts.
    for (const attempt of [1, 2, 3]) {
      await vi.waitFor(() => expect(attempts()).toBeGreaterThanOrEqual(attempt));
      await vi.advanceTimersByTimeAsync(3_000);
    }
    expect(await started).toBe(false);
    expect(() => Engine.context).toThrow('Engine does not exist');
    reads.mockRestore();
    // The failed start has left the file untouched, so once reading works again the same vault is
    // found.
    expect(await EngineService.start()).toBe(true);
    expect(Engine.context.KeyringController.state.vault).toBe('all the money');
  });

  it('is kept beside a new one when it is damaged; a damaged vault is only replaced from a backup', async () => {
    await fileStorage.write('persist-AddressBookController', '{"addressBook":{"0x1');
    expect(await EngineService.start()).toBe(true);
    Engine.context.AddressBookController.set('0xB2', 'Grace', '0x1');
    await flushPersistence('AddressBookController');
    expect(await fileStorage.read('damaged-persist-AddressBookController')).toBe('{"addressBook":{"0x1');
    await Engine.destroyEngine();

    // An empty file counts as damaged and not as a new install. With no backup to restore from,
    // the start must refuse and leave the file as it is.
    await fileStorage.write('persist-KeyringController', '');
    expect(await EngineService.start()).toBe(false);
    expect(await fileStorage.read('persist-KeyringController')).toBe('');
  });

  it('is kept apart when the Engine cannot be built from it, and the user is told; all other files stay', async () => {
    const vault = await encryptorFactory().encrypt('password', []);
    await writeState('KeyringController', { vault });
    await writeState('AddressBookController', { addressBook });
    // This is valid JSON with the wrong type inside, so it passes the parsing and fails only when
    // the Engine is built from it.
    await writeState('TransactionController', { transactions: 'no list' });
    expect(await EngineService.start()).toBe(true);
    expect(Engine.context.AddressBookController.list()).toEqual([contact]);
    expect(Engine.context.KeyringController.state.vault).toBe(vault);
    expect(await fileStorage.read('damaged-persist-TransactionController')).toBe('{"transactions":"no list"}');
    // This separate entry is how the user learns of the loss, since the start itself reports
    // success.
    expect(await fileStorage.read(MIGRATION_ERROR_HAPPENED)).toBe('damaged');
  });

  it('ends the start when not even the files can be listed', async () => {
    simulatedPhone.set({ isFileStorageFailing: true });
    // The failure is told by the result; the promise must not reject.
    expect(await EngineService.start()).toBe(false);
  });
});

describe('the restoring of the vault', () => {
  it('builds the Engine from the backup and keeps all other states', async () => {
    const vault = await encryptorFactory().encrypt('password', []);
    await backupVault({ vault });
    await writeState('AddressBookController', { addressBook });
    await writeState('KeyringController', { vault: 'the old one' });
    await EngineService.start();
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const restored = EngineService.initializeVaultFromBackup();
    // The clock may move only once the restoring has come this far; the 2 seconds then cover the
    // wait that follows.
    await vi.waitFor(() => expect(ReduxService.store.getState().user.existingUser).toBe(true));
    await vi.advanceTimersByTimeAsync(2_000);
    expect(await restored).toEqual({ success: true });
    expect(mirror().KeyringController).toMatchObject({ vault, isUnlocked: false });
    expect(Engine.context.AddressBookController.list()).toEqual([contact]);
    // The file holds the vault alone: `isUnlocked` is in the mirror but is not persisted.
    expect(await fileStorage.read('persist-KeyringController')).toBe(JSON.stringify({ vault }));
  });

  it('happens by itself when the file of the vault is damaged', async () => {
    const vault = await encryptorFactory().encrypt('password', []);
    await backupVault({ vault });
    await fileStorage.write('persist-KeyringController', '{"vau');
    // A plain start is enough here; initializeVaultFromBackup is not called.
    expect(await EngineService.start()).toBe(true);
    expect(Engine.context.KeyringController.state.vault).toBe(vault);
    expect(await fileStorage.read('persist-KeyringController')).toBe(JSON.stringify({ vault }));
    expect(await fileStorage.read('damaged-persist-KeyringController')).toBe('{"vau');
  });

  it('needs no free disk space', async () => {
    const vault = await encryptorFactory().encrypt('password', []);
    await backupVault({ vault });
    await fileStorage.write('persist-KeyringController', '{"vau');
    // Must follow the preparation above, which writes files itself. From here on every write
    // fails, and the vault has to reach the Engine from the backup regardless.
    vi.spyOn(fileStorage, 'write').mockRejectedValue(new Error('No space left on device'));
    expect(await EngineService.start()).toBe(true);
    expect(Engine.context.KeyringController.state.vault).toBe(vault);
  });

  it.each([{ vault: undefined }, { vault: 'half a vau' }])(
    'leaves the Engine alone with the backup $vault',
    async ({ vault }) => {
      // Makes sure that the case without a vault has no backup, whatever earlier tests have
      // stored.
      await clearAllVaultBackups();
      if (vault) await backupVault({ vault });
      await EngineService.start();
      const { context } = Engine;
      expect(await EngineService.initializeVaultFromBackup()).toEqual({
        success: false,
        error: NO_VAULT_IN_BACKUP_ERROR,
      });
      // The same object, not just an equal one: the running Engine was neither destroyed nor
      // rebuilt.
      expect(Engine.context).toBe(context);
    },
  );

  it('brings the old Engine back when the new one cannot be built', async () => {
    await backupVault({ vault: await encryptorFactory().encrypt('password', []) });
    await writeState('KeyringController', { vault: 'the old one' });
    await EngineService.start();
    // Fails only once and is set after the first start, so the build from the backup fails and the
    // following one, from the old state, is real.
    vi.spyOn(Engine, 'init').mockImplementationOnce(() => {
      throw new Error('a client fails');
    });
    expect(await EngineService.initializeVaultFromBackup()).toEqual({ success: false, error: VAULT_CREATION_ERROR });
    expect(Engine.context.KeyringController.state.vault).toBe('the old one');
  });
});

it.each([
  { length: 2500, lengths: [1000, 1000, 500] },
  { length: 1000, lengths: [1000] },
])('writes a failure text of $length characters in chunks to the native log', ({ length, lengths }) => {
  const nativeLoggingHook = vi.fn();
  vi.stubGlobal('nativeLoggingHook', nativeLoggingHook);
  // The logged text is 'Error: ', the message, a line break and the stack. The stack is emptied
  // and the 8 fixed characters are subtracted, so 2492 letters give a text of exactly 2500.
  const error = Object.assign(new Error('x'.repeat(length - 'Error: \n'.length)), { stack: '' });
  logStartupFailureToNative(error, 'Engine.init');
  const lines = nativeLoggingHook.mock.calls.map(([line]) => line as string);
  const prefix = (index: number) => `[VORN_ENGINE_INIT][Engine.init][${index + 1}/${lengths.length}] `;
  // Comparing whole lists also checks the number of lines: a text of exactly 1000 characters gives
  // one chunk and no empty second one.
  expect(lines.map((line, index) => [line.startsWith(prefix(index)), line.length - prefix(index).length])).toEqual(
    lengths.map((chunkLength) => [true, chunkLength]),
  );
  // restoreAllMocks in the hook does not undo a stubbed global, so it is removed here.
  vi.unstubAllGlobals();
});
