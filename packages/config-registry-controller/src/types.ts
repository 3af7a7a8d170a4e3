import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { CaipChainId } from '@nembra/primitives';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';

export type NetworkFlags = {
  isFeatured?: boolean;
  isTestnet?: boolean;
  isActive?: boolean;
  isDeprecated?: boolean;
  isDefault?: boolean;
};
export type RegistryNetworkConfig = { chainId: CaipChainId; config: NetworkFlags };

export type ConfigRegistryControllerState = {
  configs: { networks: Record<string, RegistryNetworkConfig> };
  /** When the catalogue was fetched, in milliseconds; null before that. */
  lastFetched: number | null;
};

export type ConfigRegistryApiServiceActions = ActionsOf<
  'ConfigRegistryApiService',
  { fetchConfig(): Promise<RegistryNetworkConfig[]> }
>;
export type ConfigRegistryApiServiceMessenger = Messenger<'ConfigRegistryApiService', ConfigRegistryApiServiceActions>;

export type ConfigRegistryControllerActions = ControllerGetStateAction<
  'ConfigRegistryController',
  ConfigRegistryControllerState
>;
export type ConfigRegistryControllerEvents = ControllerStateChangeEvent<
  'ConfigRegistryController',
  ConfigRegistryControllerState
>;
export type ConfigRegistryControllerMessenger = Messenger<
  'ConfigRegistryController',
  | ConfigRegistryControllerActions
  | ConfigRegistryApiServiceActions
  | KeyringControllerActions
  | RemoteFeatureFlagControllerActions,
  ConfigRegistryControllerEvents | KeyringControllerEvents | RemoteFeatureFlagControllerEvents
>;
