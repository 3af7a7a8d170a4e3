/** Keeps the back end's catalogue of networks. */

export { ConfigRegistryApiService, type ConfigRegistryApiServiceOptions } from './ConfigRegistryApiService';
export {
  ConfigRegistryController,
  DEFAULT_POLLING_INTERVAL,
  getDefaultConfigRegistryControllerState,
} from './ConfigRegistryController';
export { filterNetworks, selectFeaturedNetworks, selectNetworks } from './selectors';
export type {
  ConfigRegistryApiServiceActions,
  ConfigRegistryApiServiceMessenger,
  ConfigRegistryControllerActions,
  ConfigRegistryControllerEvents,
  ConfigRegistryControllerMessenger,
  ConfigRegistryControllerState,
  NetworkFlags,
  RegistryNetworkConfig,
} from './types';
