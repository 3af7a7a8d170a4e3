import { backupVault } from '~/core/BackupVault';
import { AppLogger } from '~/util/logger';
import type { Engine } from '../Engine';

const KEYRING_STATE_CHANGE_EVENT = 'KeyringController:stateChange';

/** Copies every new vault to the vault backup. */
export function backUpVault(engine: Engine): void {
  const switches = engine.constructor as typeof Engine;
  let lastVault: string | undefined;
  engine.controllerMessenger.subscribe(KEYRING_STATE_CHANGE_EVENT, ({ vault }) => {
    if (!vault || vault === lastVault || switches.disableAutomaticVaultBackup) return;
    lastVault = vault;
    backupVault({ vault }).then(
      () => AppLogger.log('Engine', 'Vault back up successful'),
      (error) => {
        // The next change of the keyrings tries again.
        lastVault = undefined;
        AppLogger.error(error, 'Engine Vault backup failed');
      },
    );
  });
}
