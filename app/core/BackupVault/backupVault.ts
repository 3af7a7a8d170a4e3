import { Mutex } from '@nembra/controller-host';
import { isWholeVault } from '@nembra/vault-encryptor';
import { fileStorage } from '~/platform/file-storage';

export const VAULT_BACKUP_KEY = 'VAULT_BACKUP';
export const VAULT_BACKUP_TEMP_KEY = 'VAULT_BACKUP_TEMP';
export const TEMP_VAULT_BACKUP_FAILED = 'Failed to backup temporary vault';
export const VAULT_BACKUP_FAILED = 'Vault backup failed';
export const VAULT_FAILED_TO_GET_VAULT_FROM_BACKUP = 'getVaultFromBackup failed to retrieve vault';

export type VaultBackup = { success: true; vault: string } | { success: false; error: string };

const NEWEST_FIRST = [VAULT_BACKUP_TEMP_KEY, VAULT_BACKUP_KEY];
const turns = new Mutex();

/**
 * Keeps a copy of the encrypted vault apart from the controllers' states. If several calls overlap, the last vault is
 * kept.
 */
export function backupVault({ vault }: { vault?: string }): Promise<void> {
  return turns.run(async () => {
    if (!vault) throw new Error(VAULT_BACKUP_FAILED);
    // There are two copies, and the first is always the newest: if one file is damaged, the other is left.
    await write(VAULT_BACKUP_TEMP_KEY, vault, TEMP_VAULT_BACKUP_FAILED);
    await write(VAULT_BACKUP_KEY, vault, VAULT_BACKUP_FAILED);
  });
}

/** Returns the last vault that was backed up. A damaged copy is returned only if there is no other. */
export function getVaultFromBackup(): Promise<VaultBackup> {
  return turns.run(async () => {
    const read = (key: string) => fileStorage.read(key).catch(() => undefined);
    const copies = await Promise.all(NEWEST_FIRST.map(read));
    const vault = copies.find((copy) => copy && isWholeVault(copy)) ?? copies.find(Boolean);
    return vault ? { success: true, vault } : { success: false, error: VAULT_FAILED_TO_GET_VAULT_FROM_BACKUP };
  });
}

/** Whether it is certain that no undamaged copy exists. Fails if the disk cannot be read. */
export function lacksVaultBackup(): Promise<boolean> {
  return turns.run(async () => {
    const copies = await Promise.all(NEWEST_FIRST.map((key) => fileStorage.read(key)));
    return !copies.some((copy) => copy && isWholeVault(copy));
  });
}

export function clearAllVaultBackups(): Promise<void> {
  return turns.run(async () => {
    await fileStorage.remove(VAULT_BACKUP_KEY);
    await fileStorage.remove(VAULT_BACKUP_TEMP_KEY);
  });
}

async function write(key: string, vault: string, failure: string): Promise<void> {
  try {
    await fileStorage.write(key, vault);
  } catch (error) {
    throw new Error(failure, { cause: error });
  }
}
