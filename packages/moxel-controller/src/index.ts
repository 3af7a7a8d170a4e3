/** Installs, runs, updates and removes Moxels. */

export {
  CronjobController,
  type CronjobControllerMessenger,
  type CronjobControllerState,
  type CronjobStateManager,
} from './cronjobs/CronjobController';
export type { SandboxWebView } from './execution/createWebViewStream';
export {
  type ExecutionServiceMessenger,
  type ExecutionServiceOptions,
  WebViewExecutionService,
} from './execution/WebViewExecutionService';
export { detectMoxelLocation } from './locations/detectMoxelLocation';
export { getMoxelChecksum } from './locations/getMoxelChecksum';
export type { FetchedMoxel, LocationOptions, MoxelLocation } from './locations/types';
export { getLocalizedMoxelManifest, validateFetchedMoxel } from './locations/validateFetchedMoxel';
export { getDefaultMoxelControllerState, MoxelController, NEMBRA_ORIGIN } from './MoxelController';
export {
  MoxelRegistryController,
  type MoxelRegistryControllerMessenger,
  type MoxelRegistryControllerOptions,
  type MoxelRegistryControllerState,
} from './registry/MoxelRegistryController';
export type { MoxelControllerMessenger, MoxelControllerOptions, PreinstalledMoxel, StoredFiles } from './types';
