/** Keeps which version of the app runs now, and which ran before. */

export {
  AppMetadataController,
  type AppMetadataControllerActions,
  type AppMetadataControllerEvents,
  type AppMetadataControllerMessenger,
  type AppMetadataControllerOptions,
  type AppMetadataControllerState,
  getDefaultAppMetadataControllerState,
} from './AppMetadataController';
