import { EngineHolder } from '~/core/Engine/holder';
import { waitForKeychainUnlocked } from '~/core/RemoteConnections';
import { AppLogger } from '~/util/logger';

/**
 * Undoes an import that has failed. Nothing can be removed from a locked wallet, so if it is locked before `undo` has
 * finished, `undo` runs again after the unlock, and the caller does not wait for that. Never rejects.
 */
export async function undoImport(undo: () => Promise<unknown>): Promise<void> {
  const { KeyringController: keyringController } = EngineHolder.context;
  if (keyringController.isUnlocked()) {
    try {
      await undo();
      return;
    } catch (error) {
      AppLogger.error(error, 'An import that has failed could not be undone');
      if (keyringController.isUnlocked()) return;
    }
  }
  void waitForKeychainUnlocked({ keyringController, context: 'undoImport' }).then(() => undoImport(undo));
}
