import { Mutex, withTimeLimit } from '@nembra/controller-host';
import type { AuthenticationResponse } from '@nembra/passkey-controller';
import { SeedlessOnboardingControllerErrorMessage } from '@nembra/seedless-onboarding-controller';
import { EncryptorError } from '@nembra/vault-encryptor';
import { backupVault } from '~/core/BackupVault';
import { EngineHolder } from '~/core/Engine/holder';
import { flushPersistence, removeDamagedFiles } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import {
  SeedlessOnboardingControllerError,
  SeedlessOnboardingControllerErrorType,
} from '../SeedlessOnboardingControllerError';

/*
 * A wallet behind a social login has two vaults: that of the keyrings, and a small one with the keys of the backup, which
 * also keeps the key of the first. When the password changes, the small one goes first. So whoever opens that one can
 * open the other, and wherever the app is ended, the newest password opens both.
 *
 * Keyrings that the newest password cannot reach are made anew from the backup. Again the small one goes first, without
 * a key. Until the others are there, the newest password makes them, and offline their own still opens the old ones.
 */

const LOCK_LIMIT_MS = 1000;

const passwordTurns = new Mutex();

/** By the controller's own state: the store learns of a change a moment later. */
export function isSocialLogin(): boolean {
  // What is asked for in an idle moment may come after the wallet's end.
  return EngineHolder.isRunning && Boolean(EngineHolder.context.SeedlessOnboardingController.state.vault);
}

export function isWrongPassword(error: unknown): boolean {
  return error instanceof EncryptorError && error.code === 'wrong-password';
}

/**
 * Opens both vaults, or none. A password change that was cut off between them is finished: true then. If that was to make
 * the keyrings anew, `rebuild` does.
 */
export async function openSocialVaults(
  password: string,
  rebuild: (password: string) => Promise<void>,
): Promise<boolean> {
  const { KeyringController, SeedlessOnboardingController } = EngineHolder.context;
  try {
    await KeyringController.submitPassword(password);
  } catch (refusal) {
    if (!isWrongPassword(refusal)) throw refusal;
    await finishPasswordChange(password, rebuild).catch(async (error) => {
      await lockVaults().catch(reportCleanUp);
      throw isWrongPassword(error) ? refusal : error;
    });
    return true;
  }
  try {
    await SeedlessOnboardingController.submitPassword(password);
    // The next change on another device needs it, but not this unlock.
    await syncKeyringEncryptionKey().catch(reportCleanUp);
  } catch (error) {
    // Without a kept key the newest password does not reach these keyrings: only the key network may refuse their own.
    const isReplaced = (isWrongPassword(error) && hasKeptKey()) || !(await repairBackupVault(password));
    if (!isReplaced) return false;
    await lockVaults().catch(reportCleanUp);
    throw new SeedlessOnboardingControllerError(SeedlessOnboardingControllerErrorType.PasswordRecentlyUpdated);
  }
  return false;
}

async function finishPasswordChange(password: string, rebuild: (password: string) => Promise<void>): Promise<void> {
  const { KeyringController, SeedlessOnboardingController } = EngineHolder.context;
  // An open vault would take any password, and nobody else has looked at this one.
  await SeedlessOnboardingController.verifyVaultPassword(password);
  await SeedlessOnboardingController.submitPassword(password);
  if (!hasKeptKey()) return rebuild(password);
  await KeyringController.submitEncryptionKey(await SeedlessOnboardingController.loadKeyringEncryptionKey());
  await changeKeyringPassword(password);
}

function hasKeptKey(): boolean {
  return Boolean(EngineHolder.context.SeedlessOnboardingController.state.encryptedKeyringEncryptionKey);
}

/**
 * Gets the damaged vault of the backup's keys anew. The keyrings are open by then, and nobody is kept out of them when it
 * fails. False: the key network has another password.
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

/** Locks the keyrings first, whatever happens to the rest. */
export async function lockVaults(): Promise<void> {
  const { KeyringController, SeedlessOnboardingController } = EngineHolder.context;
  try {
    // Also while it seems locked: an unlock may be under way, and this takes its turn behind it.
    await KeyringController.setLocked();
  } finally {
    // It takes its turn behind whatever speaks to a network that may be silent. The login screen does not wait for that.
    if (isSocialLogin()) await withTimeLimit(SeedlessOnboardingController.setLocked(), LOCK_LIMIT_MS, () => undefined);
  }
}

/**
 * Puts the keyrings under the password, and leaves no copy of them on this phone that another one opens. Resolves once the
 * keyrings are on disk: the next start opens with this password, whatever comes of the copies.
 */
export async function changeKeyringPassword(
  password: string,
  change = () => EngineHolder.context.KeyringController.changePassword(password),
): Promise<void> {
  const { KeyringController } = EngineHolder.context;
  await change();
  await flushPersistence('KeyringController');
  // The Engine repeats a failed backup at the next lock, and the next unlock hands over the key.
  await backupVault(KeyringController.state).catch(reportCleanUp);
  await removeDamagedFiles().catch(reportCleanUp);
  if (isSocialLogin()) await syncKeyringEncryptionKey().catch(reportCleanUp);
}

/** Hands the key of the keyrings to the backup's vault. Only after they are on disk: an older key must not be lost before. */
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
  onCommitted,
}: {
  oldPassword: string;
  newPassword: string;
  /** Runs when the old password is about to go. */
  onCommitted: () => Promise<void>;
}): Promise<void> {
  return passwordTurns.run(async () => {
    const { KeyringController, SeedlessOnboardingController } = EngineHolder.context;
    await KeyringController.verifyPassword(oldPassword);
    await assertLoginIsKnown();
    const isSocial = isSocialLogin();
    if (isSocial) {
      // Whole or not at all, for all devices. From here on there is no way back.
      await SeedlessOnboardingController.changePassword(newPassword, oldPassword);
      await flushPersistence('SeedlessOnboardingController');
    }
    await onCommitted();
    try {
      await changeKeyringPassword(newPassword);
    } catch (error) {
      // Whoever is told that it failed will type the old one.
      if (!isSocial) await changeKeyringPassword(oldPassword).catch(reportCleanUp);
      throw error;
    }
  });
}

/** The same for whoever proves with the passkey that they are the owner. It goes on to open the wallet. */
export function changeVaultPasswordWithPasskey({
  authenticationResponse,
  newPassword,
  onCommitted,
}: {
  authenticationResponse: AuthenticationResponse;
  newPassword: string;
  onCommitted: () => Promise<void>;
}): Promise<void> {
  return passwordTurns.run(async () => {
    const { PasskeyController } = EngineHolder.context;
    await assertLoginIsKnown();
    // Its two vaults would end under different passwords.
    if (isSocialLogin()) throw new Error('The password of a social login is changed with the password');
    await changeKeyringPassword(newPassword, async () => {
      const change = { authenticationResponse, newPassword, options: { onVerified: onCommitted } };
      await PasskeyController.changePasswordWithPasskeyVerification(change).catch((error) => {
        // The new password holds, and the passkey is forgotten.
        if (Object(error).code !== 'vault_key_renewal_failed') throw error;
        reportCleanUp(error);
      });
      // Before the vault, and with both keys: wherever the app is ended, the passkey opens what the disk has.
      await flushPersistence('PasskeyController').catch(reportCleanUp);
    });
    // Until the new key of the passkey is on disk, it must still know the old one.
    await flushPersistence('PasskeyController').then(() => PasskeyController.forgetReplacedVaultKey(), reportCleanUp);
  });
}

/**
 * Fails in a run that could not read the state of the backup. There a social login looks like none, and only one of its
 * vaults would get the new password.
 */
async function assertLoginIsKnown(): Promise<void> {
  await flushPersistence('SeedlessOnboardingController');
}

export function reportCleanUp(error: unknown): void {
  AppLogger.error(error, 'A clean-up has failed');
}
