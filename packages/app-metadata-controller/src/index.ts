export {
  AppMetadataController,
  type AppMetadataControllerActions,
  type AppMetadataControllerEvents,
  type AppMetadataControllerMessenger,
  type AppMetadataControllerOptions,
  type AppMetadataControllerState,
  getDefaultAppMetadataControllerState,
} from './AppMetadataController';
