import { parseVault } from '@nembra/vault-encryptor';
import { VAULT_ERROR } from '~/constants/error';
import { messageOf } from '~/core/Authentication';
import { getVaultFromBackup, parseVaultValue, trackVaultCorruption } from '~/core/BackupVault';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/**
 * Whether a rejected password is correct but the vault is damaged: one changed character makes it unreadable. The
 * backup proves this if it is a copy of the same vault. A backup with an older password must not be restored.
 */
export async function isRefusedByDamage(password: string): Promise<boolean> {
  const { vault } = EngineHolder.context.KeyringController.state;
  const backup = await getVaultFromBackup();
  if (!vault || !backup.success || backup.vault === vault || !isCopy(backup.vault, vault)) return false;
  return (await parseVaultValue(password, backup.vault)) !== undefined;
}

function isCopy(text: string, vaultText: string): boolean {
  try {
    const [copy, vault] = [parseVault(text), parseVault(vaultText)];
    // The damage may be in either field.
    return copy.salt === vault.salt || copy.cipher === vault.cipher;
  } catch {
    return false;
  }
}

/** Whether a damaged vault has a backup that this password opens. */
export async function checkVaultBackup(password: string): Promise<boolean> {
  trackVaultCorruption(VAULT_ERROR, {
    error_type: 'vault_corruption_handling',
    context: 'vault_corruption_recovery_attempt',
    oauth_login: false,
  });
  try {
    const backup = await getVaultFromBackup();
    if (!backup.success) throw new Error(`Login/ handleVaultCorruption: ${backup.error}`);
    if (!(await parseVaultValue(password, backup.vault))) {
      throw new Error('Login/ handleVaultCorruption: Invalid Password');
    }
    return true;
  } catch (error) {
    trackVaultCorruption(messageOf(error), {
      error_type: 'vault_corruption_handling_failed',
      context: 'vault_corruption_recovery_failed',
      oauth_login: false,
    });
    AppLogger.error(error, 'The vault could not be recovered');
    return false;
  }
}
