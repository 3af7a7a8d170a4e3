export {
  backupVault,
  clearAllVaultBackups,
  getVaultFromBackup,
  lacksVaultBackup,
  TEMP_VAULT_BACKUP_FAILED,
  VAULT_BACKUP_FAILED,
  VAULT_BACKUP_KEY,
  VAULT_BACKUP_TEMP_KEY,
  VAULT_FAILED_TO_GET_VAULT_FROM_BACKUP,
  type VaultBackup,
} from './backupVault';
export { parseVaultValue } from './parseVaultValue';
export { isVaultRelatedError, trackVaultCorruption } from './trackVaultCorruption';
