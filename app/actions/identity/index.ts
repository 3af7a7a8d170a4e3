import { toErrorMessage } from '@nembra/primitives';
import type { BackupAndSyncFeature } from '@nembra/profile-sync-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

// These functions never throw. They return an error text, or undefined after a success.

export const performSignIn = () => attempt(() => EngineHolder.context.AuthenticationController.performSignIn());

export const performSignOut = () => begin(() => EngineHolder.context.AuthenticationController.performSignOut());

export const requestProfilePairing = () =>
  begin(() => EngineHolder.context.AuthenticationController.requestProfilePairing());

export const setIsBackupAndSyncFeatureEnabled = (feature: BackupAndSyncFeature, enabled: boolean) =>
  attempt(() => EngineHolder.context.UserStorageController.setIsBackupAndSyncFeatureEnabled(feature, enabled));

export const syncContactsWithUserStorage = () =>
  attempt(() => EngineHolder.context.UserStorageController.syncContactsWithUserStorage());

export const syncAccountsWithUserStorage = () =>
  attempt(() => EngineHolder.context.AccountTreeController.syncWithUserStorage());

async function attempt(call: () => Promise<unknown>): Promise<string | undefined> {
  try {
    await call();
  } catch (error) {
    return toErrorMessage(error);
  }
}

function begin(call: () => Promise<unknown>): string | undefined {
  try {
    call().catch((error) => AppLogger.error(error, 'The back-end session could not be changed'));
  } catch (error) {
    return toErrorMessage(error);
  }
}
