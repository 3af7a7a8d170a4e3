import { stopClock } from '@nembra/test-kit';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ReduxService } from '~/core/redux/ReduxService';
import { fileStorage } from '~/platform/file-storage';
import { createStore } from '~/store/createStore';
import { AppLogger } from '~/util/logger';
import {
  createPersistController,
  createStorage,
  hasRestoredWallet,
  isDiskSpaceError,
  reportStorageWriteError,
  resetDiskSpaceErrorSessionStateForTesting,
} from './index';

const clock = stopClock();

beforeEach(() => {
  vi.spyOn(AppLogger, 'log').mockReturnValue();
  vi.spyOn(AppLogger, 'error').mockReturnValue();
});
afterEach(() => vi.restoreAllMocks());

it.each([
  { stored: 'text', fallback: 'older', found: 'text' },
  { stored: '', fallback: 'older', found: 'older' },
  { stored: undefined, fallback: '', found: undefined },
  { stored: new Error('the disk fails'), fallback: 'older', found: 'older' },
  { stored: new Error('the disk fails'), fallback: undefined, found: undefined },
  { stored: 'never', fallback: 'older', found: 'older' },
  { stored: undefined, fallback: 'never', found: 'Failed async storage storage fetch.' },
])('finds $found where the file has $stored and the older storage $fallback', async ({ stored, fallback, found }) => {
  const answer = async (text: string | Error | undefined) => {
    if (text instanceof Error) throw text;
    return text === 'never' ? new Promise<undefined>(() => undefined) : text;
  };
  vi.spyOn(fileStorage, 'read').mockImplementation(() => answer(stored));
  const { getItem } = createStorage({ readFallback: () => answer(fallback) });
  const item = getItem('persist:root').catch((error: Error) => error.message);
  await clock.advance(3_000);
  expect(await item).toBe(found);
  expect(fileStorage.read).toHaveBeenCalledWith('persist-root');
});

it('writes only the last of several quick changes', async () => {
  const write = vi.spyOn(fileStorage, 'write').mockResolvedValue();
  const persist = createPersistController();
  for (let count = 1; count <= 10; count++) {
    persist({ count }, 'TokensController');
    await clock.advance(100);
  }
  expect(write).not.toHaveBeenCalled();
  await clock.advance(100);
  expect(write.mock.calls).toEqual([['persist-TokensController', '{"count":10}']]);
});

it('writes during a long series of changes too', async () => {
  const write = vi.spyOn(fileStorage, 'write').mockResolvedValue();
  const persist = createPersistController();
  for (let count = 1; count <= 45; count++) {
    persist({ count }, 'KeyringController');
    await clock.advance(100);
  }
  expect(write.mock.calls.map(([, text]) => text)).toEqual(['{"count":20}', '{"count":40}']);
});

it('reports at a flush whether the state is on disk, and retries a failed write', async () => {
  const write = vi.spyOn(fileStorage, 'write').mockRejectedValue(new Error('the disk fails'));
  const persist = createPersistController();
  persist({ count: 1 }, 'TokensController');
  await clock.advance(200);
  await expect(persist.flush()).rejects.toThrow('the disk fails');
  write.mockResolvedValue();
  await persist.flush();
  expect(write).toHaveBeenCalledTimes(3);
  expect(write).toHaveBeenLastCalledWith('persist-TokensController', '{"count":1}');

  persist({ count: 1n }, 'TokensController');
  await expect(persist.flush()).rejects.toThrow('BigInt');
  persist.retire();
  persist({ count: 2 }, 'TokensController');
  await clock.advance(200);
  expect(write).toHaveBeenCalledTimes(3);
});

it('never overwrites a newer state with one whose write had failed', async () => {
  let fail = (_error: Error) => {};
  const slowFailure = new Promise<void>((_, reject) => {
    fail = reject;
  });
  const write = vi.spyOn(fileStorage, 'write').mockResolvedValue().mockReturnValueOnce(slowFailure);
  const persist = createPersistController();
  for (const vault of ['without the new key', 'with the new key']) {
    persist({ vault }, 'KeyringController');
    await clock.advance(200);
  }
  fail(new Error('the disk fails'));
  await clock.advance(200);
  await persist.flush();
  expect(write).toHaveBeenLastCalledWith('persist-KeyringController', '{"vault":"with the new key"}');
});

it('reports a full disk once, and every other error each time', () => {
  resetDiskSpaceErrorSessionStateForTesting();
  const store = createStore();
  ReduxService.store = store;
  const context = { message: 'Failed to set item for persist:X', key: 'persist:X', source: 'persist_storage' };
  for (const message of ['ENOSPC: No space left on device', 'nsposixerrordomain code=28', 'out of space', 'denied']) {
    reportStorageWriteError(new Error(message), context);
  }
  expect(store.getState().alert).toMatchObject({ isVisible: true, content: 'storage-full-alert' });
  expect(vi.mocked(AppLogger.error).mock.calls).toEqual([
    [
      expect.any(Error),
      {
        message: 'Device storage full — persist writes failing',
        tags: { error_category: 'disk_full', storage_source: 'persist_storage' },
        extras: { key: context.key, message: context.message },
      },
    ],
    [new Error('denied'), context.message],
  ]);
  expect(isDiskSpaceError('NSCocoaErrorDomain Code=640')).toBe(true);
});

const withAccounts = (accounts: unknown) => ({
  backgroundState: { KeyringController: { vault: '' }, AccountsController: { internalAccounts: { accounts } } },
});

it.each([
  { engineState: { backgroundState: { KeyringController: { vault: 'v' } } }, expected: true },
  { engineState: withAccounts({ id: {} }), expected: true },
  { engineState: withAccounts([{}]), expected: false },
  { engineState: withAccounts({}), expected: false },
  { engineState: null, expected: false },
])('finds a wallet in $engineState: $expected', ({ engineState, expected }) => {
  expect(hasRestoredWallet(engineState)).toBe(expected);
});
