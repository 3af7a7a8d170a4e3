/*
 * Builds the controller that keeps the app version and the migration version. Persisted state
 * supplies the earlier values, while the running app supplies the current ones, so the controller
 * can tell the two apart. The resulting state is logged once, right after construction.
 */
import {
  AppMetadataController,
  type AppMetadataControllerMessenger,
  type AppMetadataControllerState,
  getDefaultAppMetadataControllerState,
} from '@nembra/app-metadata-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { appInfo } from '~/platform/app-info';
import { version } from '~/store/migrations';
import { AppLogger } from '~/util/logger';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const appMetadataController: MessengerClient<AppMetadataController, AppMetadataControllerMessenger> = {
  getMessenger: getAppMetadataControllerMessenger,
  init: appMetadataControllerInit,
};

export function getAppMetadataControllerMessenger(parent: RootMessenger): AppMetadataControllerMessenger {
  return new Messenger({ namespace: 'AppMetadataController', parent });
}

export function appMetadataControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<AppMetadataControllerMessenger>) {
  // The default state is used only when nothing was persisted; the two current versions are passed
  // in either case.
  const controller = new AppMetadataController({
    state: persistedState.AppMetadataController ?? getDefaultAppMetadataControllerState(),
    messenger: controllerMessenger,
    currentAppVersion: appInfo.version,
    currentMigrationVersion: version,
  });
  // Logs the controller's state after its constructor has run, which may differ from the persisted
  // state passed in.
  logAppMetadataControllerCreation(controller.state);
  return { controller };
}

function logAppMetadataControllerCreation(state: AppMetadataControllerState): void {
  AppLogger.log('Creating AppMetadataController with provided initial state', state);
}
