import { mayOpen } from '@nembra/vault-encryptor';
import { lacksVaultBackup } from '~/core/BackupVault';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';

/** Explains what helps if the keys are damaged and have no copy. Undefined if a password may still open the wallet. */
export async function describeLostKeys(): Promise<string | undefined> {
  const { KeyringController, SeedlessOnboardingController } = EngineHolder.state;
  // The password of a social login restores the keys.
  const vaults = [KeyringController.vault, SeedlessOnboardingController.vault];
  if (vaults.some((vault) => vault && mayOpen(vault))) return undefined;
  if (!(await lacksVaultBackup().catch(() => false))) return undefined;
  const isSocial = SeedlessOnboardingController.vault !== undefined;
  return strings(isSocial ? 'startup.lost_description_social' : 'startup.lost_description');
}
