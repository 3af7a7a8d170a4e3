/*
 * Runs the same expectations against the phone's and the browser's form of the file storage, then
 * tests an interrupted write on the phone's form alone. The phone's form works on the fake file
 * system, whose switches let the tests provoke failures. Settings are reset before each test, but
 * the fake's folder keeps its files.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { simulatedPhone } from '~/platform/simulated-phone';
import { killNextWrite, namesOnDisk } from './fakeFileSystem';
import * as browserForm from './index';
import * as phoneForm from './index.ts';

// Vitest hoists this above the imports, so the phone's form loads the fake. It is the same module
// instance as the one imported above, so `killNextWrite` affects the storage under test.
vi.mock('expo-file-system/legacy', () => import('./fakeFileSystem'));

beforeEach(() => simulatedPhone.restoreDefaults());

describe.each([
  { form: 'phone', fileStorage: phoneForm.fileStorage },
  { form: 'browser', fileStorage: browserForm.fileStorage },
])('file storage, $form form', ({ fileStorage }) => {
  it('keeps texts by name', async () => {
    // The phone's form passes this only before other tests have written to the shared folder.
    expect(await fileStorage.list()).toEqual([]);
    // Written in reverse order, so that the list below shows an order by name and not by time. The
    // empty text must later be read as '' and not as a missing file.
    await fileStorage.write('state.b', '');
    await fileStorage.write('state.a', 'é 🦊');
    await fileStorage.write('other', 'x');
    expect(await fileStorage.list('state.')).toEqual(['state.a', 'state.b']);
    expect(await fileStorage.read('state.a')).toBe('é 🦊');
    expect(await fileStorage.read('state.b')).toBe('');
    await fileStorage.remove('state.a');
    // Removing a file that is already gone must succeed.
    await fileStorage.remove('state.a');
    expect(await fileStorage.read('state.a')).toBeUndefined();
  });

  it('lets the last of several writes win', async () => {
    // All three writes start without waiting for each other, so the storage has to keep them in
    // the order of the calls.
    await Promise.all(['1', '2', '3'].map((text) => fileStorage.write('counter', text)));
    expect(await fileStorage.read('counter')).toBe('3');
  });

  it('distinguishes a failure from a missing file', async () => {
    await fileStorage.write('there', 'text');
    simulatedPhone.set({ isFileStorageFailing: true });
    await expect(fileStorage.read('there')).rejects.toMatchObject({ name: 'FileStorageError', code: 'failed' });
    await expect(fileStorage.write('there', 'new')).rejects.toMatchObject({ code: 'failed' });
    // Let the disk work again, or the next read would fail too. It shows that the refused write
    // left the old text in place.
    simulatedPhone.restoreDefaults();
    expect(await fileStorage.read('there')).toBe('text');
  });

  // The long name has 129 characters, one more than allowed. 'a%2Fb' would become a path with a
  // folder if it were decoded as a URI.
  it.each(['', '.', '..', '../x', 'a/b', 'a\\b', '.hidden', 'a%2Fb', 'a\n', 'x'.repeat(129)])(
    'refuses the name %j',
    async (name) => {
      const refused = { code: 'invalid-name' };
      await expect(fileStorage.read(name)).rejects.toMatchObject(refused);
      await expect(fileStorage.write(name, 'text')).rejects.toMatchObject(refused);
      await expect(fileStorage.remove(name)).rejects.toMatchObject(refused);
    },
  );
});

it('keeps the old text after an interrupted write, and removes its leftovers', async () => {
  const { fileStorage } = phoneForm;
  await fileStorage.write('vault', 'the old text');
  killNextWrite();
  await expect(fileStorage.write('vault', 'the new text')).rejects.toThrow();
  expect(await fileStorage.read('vault')).toBe('the old text');
  expect(await fileStorage.list('vault')).toEqual(['vault']);
  // The half-written text is in a file of its own with a leading dot, which `list` hides and which
  // never replaced 'vault'.
  expect(namesOnDisk()).toContain('.vault');
  await fileStorage.removeLeftovers();
  expect(namesOnDisk()).not.toContain('.vault');
  // Neither the interruption nor the cleaning may prevent later writes.
  await fileStorage.write('vault', 'the newest');
  expect(await fileStorage.read('vault')).toBe('the newest');
});
