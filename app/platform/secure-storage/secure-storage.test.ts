/*
 * Holds both forms of secure storage to the same expectations: the phone form on a fake keychain,
 * the browser form on the simulated disk. Both get the owner's answers from the simulated phone.
 * The tests after the shared group cover what only the phone form does, such as recovering from a
 * destroyed key. The settings are reset before each test, but the fake keychain keeps its entries.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { isPhoneAsking } from '~/platform/phone-question';
import { simulatedPhone } from '~/platform/simulated-phone';
import { destroyProtectedKeys } from './fakeKeychain';
import * as browserForm from './index';
import * as phoneForm from './index.ts';

// Vitest moves this call above the imports, so the phone form already loads the fake.
vi.mock('react-native-keychain', () => import('./fakeKeychain'));

beforeEach(() => simulatedPhone.restoreDefaults());

describe.each([
  { form: 'phone', secureStorage: phoneForm.secureStorage },
  { form: 'browser', secureStorage: browserForm.secureStorage },
])('secure storage, $form form', ({ secureStorage }) => {
  it('keeps a secret until it is replaced or removed', async () => {
    expect(await secureStorage.read('vault-key')).toBeUndefined();
    await secureStorage.write('vault-key', 'first');
    // In the phone form this write goes to another entry than the first, so the next read also
    // shows that the newer one wins.
    await secureStorage.write('vault-key', 'second', { release: 'biometrics' });
    expect(await secureStorage.read('vault-key')).toBe('second');
    await secureStorage.remove('vault-key');
    expect(await secureStorage.has('vault-key')).toBe(false);
    expect(await secureStorage.read('vault-key')).toBeUndefined();
  });

  it.each([
    { settings: { owner: 'cancels' }, code: 'cancelled' },
    { settings: { owner: 'refuses' }, code: 'locked' },
    { settings: { secureStorageError: 'failed' }, code: 'failed' },
  ] as const)('does not release a secret when $settings, and still has it afterwards', async ({ settings, code }) => {
    await secureStorage.write('phrase', 'words', { release: 'biometrics-or-passcode' });
    // Change the settings only after the write, which asks the owner too.
    simulatedPhone.set(settings);
    await expect(secureStorage.read('phrase')).rejects.toMatchObject({ name: 'SecureStorageError', code });
    // With an owner who accepts again, the second read shows that the failed one removed nothing.
    simulatedPhone.restoreDefaults();
    expect(await secureStorage.read('phrase')).toBe('words');
  });

  it('keeps either the guarded or the unguarded copy of a secret, never both', async () => {
    await secureStorage.write('password', 'open');
    await secureStorage.write('password', 'guarded', { release: 'biometrics' });
    // An unguarded copy would be read without a question, so 'cancelled' proves that the guarded
    // one is used.
    simulatedPhone.set({ owner: 'cancels' });
    await expect(secureStorage.read('password')).rejects.toMatchObject({ code: 'cancelled' });
    // A write without protection asks nobody and succeeds although the owner still cancels. If the
    // guarded copy remained, the next read would be cancelled.
    await secureStorage.write('password', 'open again');
    expect(await secureStorage.read('password')).toBe('open again');
  });

  it('reads an unguarded secret without asking the user', async () => {
    await secureStorage.write('open', 'text');
    simulatedPhone.set({ owner: 'cancels' });
    expect(await secureStorage.read('open')).toBe('text');
  });

  it('stores nothing if the phone does not support the requested protection', async () => {
    simulatedPhone.set({ isBiometricsEnrolled: false, isPasscodeSet: false });
    expect(await secureStorage.getSupportedReleases()).toEqual(['none']);
    // The phone form rejects this by its list of supported releases, the browser form by the
    // answer to its question.
    const write = secureStorage.write('bare', 'words', { release: 'biometrics-or-passcode' });
    await expect(write).rejects.toMatchObject({ code: 'unsupported' });
    expect(await secureStorage.has('bare')).toBe(false);
  });
});

it('keeps the old secret when the user cancels its protection by fingerprint', async () => {
  const { secureStorage } = phoneForm;
  await secureStorage.write('remembered', 'old');
  simulatedPhone.set({ owner: 'cancels' });
  // The new secret would go to `remembered.guarded`, so cancelling leaves the entry `remembered`
  // and its key untouched.
  const write = secureStorage.write('remembered', 'new', { release: 'biometrics' });
  await expect(write).rejects.toMatchObject({ code: 'cancelled' });
  expect(await secureStorage.read('remembered')).toBe('old');
});

it('can store a secret again after the phone has destroyed its key', async () => {
  const { secureStorage } = phoneForm;
  await secureStorage.write('phrase', 'old', { release: 'passcode' });
  destroyProtectedKeys();
  await expect(secureStorage.read('phrase')).rejects.toMatchObject({ code: 'invalidated' });
  // The entry still exists with its dead key, so the first attempt fails as 'invalidated'. The
  // phone form then removes the entry and stores the secret again.
  await secureStorage.write('phrase', 'new', { release: 'passcode' });
  expect(await secureStorage.read('phrase')).toBe('new');
});

it('the prompt for a secret does not count as leaving the app', async () => {
  // The owner accepts only while the phone counts as asking. A write or read that did not announce
  // its prompt would be cancelled.
  const asked = vi
    .spyOn(simulatedPhone, 'askOwner')
    .mockImplementation(() => (isPhoneAsking() ? 'accepted' : 'cancelled'));
  await phoneForm.secureStorage.write('phrase', 'words', { release: 'passcode' });
  expect(await phoneForm.secureStorage.read('phrase')).toBe('words');
  // Once for the write and once for the read.
  expect(asked).toHaveBeenCalledTimes(2);
  expect(isPhoneAsking()).toBe(false);
});
