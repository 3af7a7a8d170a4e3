import { Mutex, withTimeLimit } from '@nembra/controller-host';
import type { AuthenticationResponse } from '@nembra/passkey-controller';
import { SeedlessOnboardingControllerErrorMessage } from '@nembra/seedless-onboarding-controller';
import { EncryptorError, matchesChecksum } from '@nembra/vault-encryptor';
import { backupVault, lacksVaultBackup } from '~/core/BackupVault';
import { EngineHolder } from '~/core/Engine/holder';
import { flushPersistence, persistAfter, removeDamagedFiles } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import {
  SeedlessOnboardingControllerError,
  SeedlessOnboardingControllerErrorType,
} from '../SeedlessOnboardingControllerError';
import type { PasswordChange } from '../types';

/*
 * A wallet behind a social login has two vaults: the keyring vault, and a small backup vault with the keys of the
 * backup, which also holds the key of the keyring vault. A password change writes the backup vault first. A password
 * that opens it can therefore always open the keyrings, wherever the app was killed.
 *
 * Keyrings that the newest password cannot reach are restored from the backup. Again the backup vault is written
 * first, without a keyring key. Until the keyrings are restored, the newest password triggers the restore, and offline
 * their own old password still opens them.
 */

const LOCK_LIMIT_MS = 1000;

const passwordTurns = new Mutex();

/** Reads the controller's own state, because the store is updated a moment later. */
export function isSocialLogin(): boolean {
  // A task that was scheduled for an idle moment may run after the Engine has ended.
  return EngineHolder.isRunning && Boolean(EngineHolder.context.SeedlessOnboardingController.state.vault);
}

export function isWrongPassword(error: unknown): boolean {
  return error instanceof EncryptorError && error.code === 'wrong-password';
}

/**
 * Unlocks both vaults, or neither. Returns true if it finished an interrupted password change; `rebuild` restores the
 * keyrings where that needs it.
 */
export async function openSocialVaults(
  password: string,
  rebuild: (password: string) => Promise<void>,
): Promise<boolean> {
  const { KeyringController, SeedlessOnboardingController } = EngineHolder.context;
  try {
    await KeyringController.submitPassword(password);
  } catch (refusal) {
    // Damaged keyrings may not even look like a vault.
    if (!(refusal instanceof EncryptorError)) throw refusal;
    await finishPasswordChange(password, rebuild).catch(async (error) => {
      await lockVaults().catch(reportCleanUp);
      throw error;
    });
    return true;
  }
  try {
    await SeedlessOnboardingController.submitPassword(password);
    // Only the next password change on another device needs this key, so a failure does not stop the unlock.
    await syncKeyringEncryptionKey().catch(reportCleanUp);
  } catch (error) {
    // If the backup vault may be damaged or has no kept key, the newest password may not open these keyrings. Only the
    // key network can say that their own password is outdated.
    const isReplaced = (isWrongPassword(error) && hasUsableBackupVault()) || !(await repairBackupVault(password));
    if (!isReplaced) return false;
    await lockVaults().catch(reportCleanUp);
    throw new SeedlessOnboardingControllerError(SeedlessOnboardingControllerErrorType.PasswordRecentlyUpdated);
  }
  return false;
}

async function finishPasswordChange(password: string, rebuild: (password: string) => Promise<void>): Promise<void> {
  const { SeedlessOnboardingController } = EngineHolder.context;
  // An unlocked vault accepts any password, and nothing has checked this one so far.
  await SeedlessOnboardingController.verifyVaultPassword(password);
  await SeedlessOnboardingController.submitPassword(password);
  if (!(await openKeyringsWithKeptKey())) return rebuild(password);
  await changeKeyringPassword(password);
}

/**
 * Returns false if the kept key opens nothing: the keyrings are damaged, or a change on this device was interrupted
 * before their new key was stored.
 */
export async function openKeyringsWithKeptKey(): Promise<boolean> {
  const { KeyringController, SeedlessOnboardingController } = EngineHolder.context;
  const key = await SeedlessOnboardingController.loadKeyringEncryptionKey().catch(() => undefined);
  if (key === undefined) return false;
  try {
    await KeyringController.submitEncryptionKey(key);
    return true;
  } catch (error) {
    if (!(error instanceof EncryptorError)) throw error;
    // If the copy of damaged keyrings can't be read now, the next attempt may still open it.
    await lacksVaultBackup().catch(() => Promise.reject(error));
    return false;
  }
}

/** Whether it is certain that the password of the backup vault also opens the keyrings. */
function hasUsableBackupVault(): boolean {
  const { encryptedKeyringEncryptionKey, vault } = EngineHolder.context.SeedlessOnboardingController.state;
  return Boolean(encryptedKeyringEncryptionKey && vault && matchesChecksum(vault));
}

/**
 * Restores a damaged backup vault from the key network. The keyrings are open by then, so a failure does not block the
 * unlock. Returns false if the key network has another password.
 */
async function repairBackupVault(password: string): Promise<boolean> {
  try {
    await EngineHolder.context.SeedlessOnboardingController.fetchAllSecretData(password);
    await syncKeyringEncryptionKey();
  } catch (error) {
    if (error instanceof Error && error.message === SeedlessOnboardingControllerErrorMessage.IncorrectPassword)
      return false;
    AppLogger.error(error, 'The vault of the social backup is damaged, and could not be had anew');
  }
  return true;
}

/** Locks the keyrings first, and the backup vault even if that fails. */
export async function lockVaults(): Promise<void> {
  const { KeyringController, SeedlessOnboardingController } = EngineHolder.context;
  try {
    // Also called when the keyrings seem locked: an unlock may be in progress, and this call is queued behind it.
    await KeyringController.setLocked();
  } finally {
    // This call is queued behind network requests that may hang. The login screen does not wait for them.
    if (isSocialLogin()) await withTimeLimit(SeedlessOnboardingController.setLocked(), LOCK_LIMIT_MS, () => undefined);
  }
}

/**
 * Encrypts the keyrings with the password, and removes every copy on this phone that another password opens. Resolves
 * once the keyrings are on disk: the next start needs this password, even if a copy could not be removed.
 */
export async function changeKeyringPassword(
  password: string,
  change = () => EngineHolder.context.KeyringController.changePassword(password),
): Promise<void> {
  const { KeyringController } = EngineHolder.context;
  await change();
  await flushPersistence('KeyringController');
  // Failures are only reported: the Engine repeats the backup at the next lock, and the next unlock stores the key.
  await backupVault(KeyringController.state).catch(reportCleanUp);
  await removeDamagedFiles().catch(reportCleanUp);
  if (isSocialLogin()) await syncKeyringEncryptionKey().catch(reportCleanUp);
}

/**
 * Stores the keyrings' key in the backup vault. Call it only after they are on disk, or the key of the keyrings on
 * disk would be lost.
 */
export async function syncKeyringEncryptionKey(): Promise<void> {
  const { KeyringController, SeedlessOnboardingController } = EngineHolder.context;
  const key = await KeyringController.exportEncryptionKey();
  const held = await SeedlessOnboardingController.loadKeyringEncryptionKey().catch(() => undefined);
  if (held === key) return;
  await SeedlessOnboardingController.storeKeyringEncryptionKey(key);
  await flushPersistence('SeedlessOnboardingController');
}

/** Changes the password of the open wallet. A second change waits for the first. */
export function changeVaultPassword({
  oldPassword,
  newPassword,
}: Pick<PasswordChange, 'oldPassword' | 'newPassword'>): Promise<void> {
  return passwordTurns.run(async () => {
    const { KeyringController, SeedlessOnboardingController } = EngineHolder.context;
    await KeyringController.verifyPassword(oldPassword);
    await assertLoginIsKnown();
    const isSocial = isSocialLogin();
    if (isSocial) {
      // This changes the password for all devices, completely or not at all. It cannot be undone.
      await SeedlessOnboardingController.changePassword(newPassword, oldPassword);
      await flushPersistence('SeedlessOnboardingController');
    }
    try {
      await changeKeyringPassword(newPassword);
    } catch (error) {
      // The user is told that the change failed and will use the old password.
      if (!isSocial) await changeKeyringPassword(oldPassword).catch(reportCleanUp);
      throw error;
    }
  });
}

/** Changes the password after a proof by the passkey, which then also opens the changed wallet. */
export function changeVaultPasswordWithPasskey(
  authenticationResponse: AuthenticationResponse,
  newPassword: string,
): Promise<void> {
  return passwordTurns.run(async () => {
    const { PasskeyController } = EngineHolder.context;
    await assertLoginIsKnown();
    // A social login has two vaults, and they would end up with different passwords.
    if (isSocialLogin()) throw new Error('The password of a social login is changed with the password');
    const changeBoth = async () => {
      const change = { authenticationResponse, newPassword };
      await PasskeyController.changePasswordWithPasskeyVerification(change).catch((error) => {
        // The new password is valid, and the passkey was removed.
        if (Object(error).code !== 'vault_key_renewal_failed') throw error;
        reportCleanUp(error);
      });
      // The passkey is stored before the vault, with both keys: if the app is killed, it opens either vault.
      await flushPersistence('PasskeyController').catch(reportCleanUp);
    };
    await changeKeyringPassword(newPassword, () => persistAfter(changeBoth, 'KeyringController'));
    // The passkey may drop the old key only once its new one is on disk.
    await flushPersistence('PasskeyController').then(() => PasskeyController.forgetReplacedVaultKey(), reportCleanUp);
  });
}

/**
 * Fails if the state of the backup could not be read at this start. A social login would then look like none, and only
 * one of its vaults would get the new password.
 */
async function assertLoginIsKnown(): Promise<void> {
  await flushPersistence('SeedlessOnboardingController');
}

export function reportCleanUp(error: unknown): void {
  AppLogger.error(error, 'A clean-up has failed');
}
