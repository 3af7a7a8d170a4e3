import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type {
  NetworkClientId,
  NetworkControllerActions,
  NetworkControllerEvents,
  Provider,
} from '@nembra/network-controller';
import type { PermissionControllerActions, PermissionControllerEvents } from '@nembra/permission-controller';

export type SelectedNetworkControllerState = {
  /** By origin, for every site with its own network. */
  domains: Record<string, NetworkClientId>;
  /** The network of the site that the user has open. */
  activeDappNetwork: NetworkClientId | null;
};

export type SelectedNetworkControllerMethods = {
  /** The wallet's network if the origin has none of its own. */
  getNetworkClientIdForDomain(origin: string): NetworkClientId;
  /** Throws for an unknown network, and for an origin without permissions. */
  setNetworkClientIdForDomain(origin: string, networkClientId: NetworkClientId): void;
  setActiveDappNetwork(networkClientId: NetworkClientId | null): void;
  /** The provider can be kept: it follows the origin to every later network. */
  getProviderForDomain(origin: string): Provider;
  clearState(): void;
};

export type SelectedNetworkControllerActions =
  | ControllerGetStateAction<'SelectedNetworkController', SelectedNetworkControllerState>
  | ActionsOf<'SelectedNetworkController', SelectedNetworkControllerMethods>;
export type SelectedNetworkControllerEvents = ControllerStateChangeEvent<
  'SelectedNetworkController',
  SelectedNetworkControllerState
>;

/** The controller's own actions and events, and those that it uses. */
export type SelectedNetworkControllerMessenger = Messenger<
  'SelectedNetworkController',
  SelectedNetworkControllerActions | NetworkControllerActions | PermissionControllerActions,
  SelectedNetworkControllerEvents | NetworkControllerEvents | PermissionControllerEvents
>;

/** The providers of the open sites. */
export type DomainProviders = Map<string, Provider> & { cleanInactiveDomains(activeDomains: readonly string[]): void };
