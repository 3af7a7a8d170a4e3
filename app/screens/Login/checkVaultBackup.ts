/*
 * Reads the backup, tries the password on it and answers with a boolean; nothing is restored here.
 * The attempt and its failure are both tracked.
 */
import { VAULT_ERROR } from '~/constants/error';
import { messageOf } from '~/core/Authentication';
import { getVaultFromBackup, parseVaultValue, trackVaultCorruption } from '~/core/BackupVault';
import { AppLogger } from '~/util/logger';

/** Whether a damaged vault has a backup that this password opens. */
export async function checkVaultBackup(password: string): Promise<boolean> {
  trackVaultCorruption(VAULT_ERROR, {
    error_type: 'vault_corruption_handling',
    context: 'vault_corruption_recovery_attempt',
    oauth_login: false,
  });
  try {
    const backup = await getVaultFromBackup();
    // A missing backup and a password that does not fit are thrown, so that both share the
    // tracking and logging below and end as false.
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
