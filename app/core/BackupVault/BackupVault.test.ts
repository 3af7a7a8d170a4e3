/*
 * Checks the backup functions through the package's index, against the simulated phone's file
 * storage, which is cleared before each test. Two tests write copies directly and then damage,
 * remove or block them, to see which copy is read back. Another lets a started wallet make the
 * backup itself, and the last one looks at which messages are reported.
 */
import { mnemonicPhraseToBytes } from '@nembra/keyring-controller';
import { TEST_MNEMONIC } from '@nembra/test-kit';
import { beforeEach, expect, it, vi } from 'vitest';
import { encryptorFactory } from '~/core/Encryptor';
import { Engine } from '~/core/Engine';
import { fileStorage } from '~/platform/file-storage';
import { simulatedPhone } from '~/platform/simulated-phone';
import { clearPhone } from '~/test/clearPhone';
import { startWallet } from '~/test/startWallet';
import { analytics } from '~/util/analytics';
import { backupVault, clearAllVaultBackups, getVaultFromBackup, parseVaultValue, trackVaultCorruption } from './index';

beforeEach(clearPhone);

it('returns the latest vault, whichever write takes longest', async () => {
  // Taken before the spy replaces it, or the mock would call itself.
  const { write } = fileStorage;
  // The first write waits 20 ms, the second 10, and later ones 0. Without turns, 'first' would
  // reach the file last and win.
  let delay = 30;
  const slowWrite = vi.spyOn(fileStorage, 'write').mockImplementation(async (...args) => {
    delay -= 10;
    await new Promise((resolve) => setTimeout(resolve, Math.max(0, delay)));
    return write(...args);
  });
  await Promise.all(['first', 'second', 'third'].map((vault) => backupVault({ vault })));
  slowWrite.mockRestore();
  expect(await getVaultFromBackup()).toEqual({ success: true, vault: 'third' });

  // The older file now answers alone, so 'third' must have reached both.
  await fileStorage.remove('VAULT_BACKUP_TEMP');
  expect(await getVaultFromBackup()).toEqual({ success: true, vault: 'third' });
  simulatedPhone.set({ isFileStorageFailing: true });
  await expect(backupVault({ vault: 'fourth' })).rejects.toThrow('Failed to backup temporary vault');
  // Failed reads count as missing copies, so the result is a failure value and not a rejection.
  expect(await getVaultFromBackup()).toMatchObject({ success: false });
  simulatedPhone.set({ isFileStorageFailing: false });
  expect(await getVaultFromBackup()).toEqual({ success: true, vault: 'third' });
  await clearAllVaultBackups();
  expect(await getVaultFromBackup()).toMatchObject({ success: false, error: expect.any(String) });
});

it('skips a damaged copy', async () => {
  const vault = await encryptorFactory(1).encrypt('password', []);
  await backupVault({ vault });
  // This file is looked at first, so the cut copy would be returned if wholeness were not checked.
  await fileStorage.write('VAULT_BACKUP_TEMP', vault.slice(0, 40));
  expect(await getVaultFromBackup()).toEqual({ success: true, vault });
});

it('follows the running wallet, with the iterations that protect it, and opens from the backup alone', async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  const { stop } = await startWallet();
  const { KeyringController } = Engine.context;
  await KeyringController.createNewVaultAndRestore('old', mnemonicPhraseToBytes(TEST_MNEMONIC));
  await KeyringController.changePassword('new');
  // Nothing here calls `backupVault`: the wallet must have done so after the password change.
  const backup = await getVaultFromBackup();
  await stop();
  const vault = backup.success ? backup.vault : '';
  expect(JSON.parse(vault).keyMetadata).toEqual({ algorithm: 'PBKDF2', params: { iterations: 600_000 } });
  expect(await parseVaultValue('new', vault)).toBe(TEST_MNEMONIC);
  expect(await parseVaultValue('old', vault)).toBeUndefined();
  expect(await parseVaultValue('new', '["no vault"]')).toBeUndefined();
  // This one decrypts, but to an empty list, so there is no first keyring to read.
  expect(await parseVaultValue('new', await encryptorFactory(1).encrypt('new', []))).toBeUndefined();
});

it('reports a lost vault, and no other failure', () => {
  const trackEvent = vi.spyOn(analytics, 'trackEvent');
  trackVaultCorruption('Decrypt failed', { context: 'login' });
  expect(trackEvent).not.toHaveBeenCalled();
  // Capitals and the exclamation mark show that case and surrounding text do not matter.
  const message = 'Invalid Vault in KeyringController!';
  trackVaultCorruption(message, { context: 'login' });
  expect(trackEvent).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ properties: { error_message: message, context: 'login' } }),
  );
});
