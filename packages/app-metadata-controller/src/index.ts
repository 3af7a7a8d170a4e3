/** Keeps the app's current and previous version. */

export {
  AppMetadataController,
  type AppMetadataControllerActions,
  type AppMetadataControllerEvents,
  type AppMetadataControllerMessenger,
  type AppMetadataControllerOptions,
  type AppMetadataControllerState,
  getDefaultAppMetadataControllerState,
} from './AppMetadataController';
