import { mayOpen } from '@nembra/vault-encryptor';
import { lacksVaultBackup } from '~/core/BackupVault';
import { EngineHolder } from '~/core/Engine/holder';

/** Whether it is certain that no password opens the wallet, because its keys are damaged and have no copy. */
export async function areKeysLost(): Promise<boolean> {
  const { KeyringController, SeedlessOnboardingController } = EngineHolder.state;
  // The password of a social login restores the keys.
  const vaults = [KeyringController.vault, SeedlessOnboardingController.vault];
  if (vaults.some((vault) => vault && mayOpen(vault))) return false;
  return lacksVaultBackup().catch(() => false);
}
