import { EngineHolder } from '~/core/Engine/holder';
import { waitForKeychainUnlocked } from '~/core/RemoteConnections';
import { AppLogger } from '~/util/logger';

/**
 * Undoes an import that has failed. Nothing can be removed from a wallet that was locked meanwhile, so that waits for
 * the unlock, and the caller does not wait for it. Never rejects.
 */
export async function undoImport(undo: () => Promise<unknown>): Promise<void> {
  const { KeyringController: keyringController } = EngineHolder.context;
  const wasUnlocked = keyringController.isUnlocked();
  const undone = waitForKeychainUnlocked({ keyringController, context: 'undoImport' })
    .then(undo)
    .catch((error) => AppLogger.error(error, 'An import that has failed could not be undone'));
  if (wasUnlocked) await undone;
}
