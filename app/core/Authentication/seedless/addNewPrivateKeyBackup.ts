import { EncAccountDataType, SecretType } from '@nembra/seedless-onboarding-controller';
import { hexToBytes } from '@noble/hashes/utils';
import { EngineHolder } from '~/core/Engine/holder';
import { runSeedlessOnboardingMigrations } from './migrations';

export async function addNewPrivateKeyBackup(
  privateKey: string,
  keyringId: string,
  createBackup = true,
): Promise<void> {
  const { SeedlessOnboardingController } = EngineHolder.context;
  const data = hexToBytes(privateKey.replace(/^0x/i, ''));
  if (createBackup) {
    await runSeedlessOnboardingMigrations();
    await SeedlessOnboardingController.addNewSecretData(data, EncAccountDataType.ImportedPrivateKey, { keyringId });
  } else {
    SeedlessOnboardingController.updateBackupMetadataState({ keyringId, data, type: SecretType.PrivateKey });
  }
}
