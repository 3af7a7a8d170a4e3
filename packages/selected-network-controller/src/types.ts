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
  /** By origin, for every site that has a network of its own. */
  domains: Record<string, NetworkClientId>;
  /** That of the site with which the user is working. */
  activeDappNetwork: NetworkClientId | null;
};

export type SelectedNetworkControllerMethods = {
  /** The wallet's network for an origin without one of its own. */
  getNetworkClientIdForDomain(origin: string): NetworkClientId;
  /** Fails for an unknown network, and for an origin that holds no permission. */
  setNetworkClientIdForDomain(origin: string, networkClientId: NetworkClientId): void;
  setActiveDappNetwork(networkClientId: NetworkClientId | null): void;
  /** Keep it: it follows the origin to every later network. */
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

/** Its own names, and those of others that it uses. */
export type SelectedNetworkControllerMessenger = Messenger<
  'SelectedNetworkController',
  SelectedNetworkControllerActions | NetworkControllerActions | PermissionControllerActions,
  SelectedNetworkControllerEvents | NetworkControllerEvents | PermissionControllerEvents
>;

/** The providers of the sites that are open. */
export type DomainProviders = Map<string, Provider> & { cleanInactiveDomains(activeDomains: readonly string[]): void };
