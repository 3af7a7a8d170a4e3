import {
  Caip25CaveatType,
  type Caip25CaveatValue,
  Caip25EndowmentPermissionName,
  getPermittedEthChainIds,
} from '@nembra/caip25';
import { BaseController } from '@nembra/controller-host';
import type { NetworkClientId, NetworkState, Provider } from '@nembra/network-controller';
import type { PermissionControllerState, PermissionSubject } from '@nembra/permission-controller';
import { type Hex, ORIGIN_NEMBRA } from '@nembra/primitives';
import type {
  DomainProviders,
  SelectedNetworkControllerMessenger,
  SelectedNetworkControllerMethods,
  SelectedNetworkControllerState,
} from './types';

type Configurations = NetworkState['networkConfigurationsByChainId'];
type Subjects = PermissionControllerState['subjects'];

const flags = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true };
const metadata = { domains: flags, activeDappNetwork: flags };

export const getDefaultSelectedNetworkControllerState = (): SelectedNetworkControllerState => ({
  domains: {},
  activeDappNetwork: null,
});

/** Gives every connected site its own network, so that switching it affects neither other sites nor the wallet. */
export class SelectedNetworkController
  extends BaseController<
    'SelectedNetworkController',
    SelectedNetworkControllerState,
    SelectedNetworkControllerMessenger
  >
  implements SelectedNetworkControllerMethods
{
  readonly #providers: DomainProviders;

  constructor({
    messenger,
    state,
    domainProxyMap,
  }: {
    messenger: SelectedNetworkControllerMessenger;
    state?: Partial<SelectedNetworkControllerState>;
    domainProxyMap: DomainProviders;
  }) {
    super({
      name: 'SelectedNetworkController',
      metadata,
      messenger,
      state: { ...getDefaultSelectedNetworkControllerState(), ...state },
    });
    this.#providers = domainProxyMap;
    messenger.registerMethodActionHandlers(this, [
      'getNetworkClientIdForDomain',
      'setNetworkClientIdForDomain',
      'setActiveDappNetwork',
      'getProviderForDomain',
      'clearState',
    ]);
    messenger.subscribe(
      'NetworkController:stateChange',
      (configurations: Configurations, previous) => this.#followNetworks(configurations, previous),
      ({ networkConfigurationsByChainId }) => networkConfigurationsByChainId,
    );
    messenger.subscribe(
      'PermissionController:stateChange',
      (subjects: Subjects, previous) => this.#followPermissions(subjects, previous),
      ({ subjects }) => subjects,
    );
  }

  getNetworkClientIdForDomain(origin: string): NetworkClientId {
    const { domains } = this.state;
    const own = Object.hasOwn(domains, origin) ? domains[origin] : undefined;
    return own ?? this.#getNetworkState().selectedNetworkClientId;
  }

  setNetworkClientIdForDomain(origin: string, networkClientId: NetworkClientId): void {
    if (origin === ORIGIN_NEMBRA) throw new Error('The network of the wallet itself is selected elsewhere');
    if (!this.messenger.call('PermissionController:hasPermissions', origin)) {
      throw new Error('An origin without permissions has no network of its own');
    }
    this.messenger.call('NetworkController:getNetworkClientById', networkClientId);
    this.update((state) => {
      state.domains[origin] = networkClientId;
    });
  }

  setActiveDappNetwork(networkClientId: NetworkClientId | null): void {
    this.update((state) => {
      state.activeDappNetwork = networkClientId;
    });
  }

  getProviderForDomain(origin: string): Provider {
    const provider = this.#providers.get(origin) ?? this.#createProvider(origin);
    this.#providers.set(origin, provider);
    return provider;
  }

  clearState(): void {
    this.#providers.clear();
    this.update(getDefaultSelectedNetworkControllerState);
  }

  #createProvider(origin: string): Provider {
    return {
      request: (request) => {
        const networkClientId = this.getNetworkClientIdForDomain(origin);
        return this.messenger.call('NetworkController:getNetworkClientById', networkClientId).provider.request(request);
      },
    };
  }

  #getNetworkState(): NetworkState {
    return this.messenger.call('NetworkController:getState');
  }

  /**
   * Keeps each site on the default endpoint of its chain: the user may have left the earlier one because it no longer
   * answers. When its chain is removed, the site moves to the wallet's network.
   */
  #followNetworks(configurations: Configurations, previous: Configurations | undefined): void {
    const chainsNow = getChainByClientId(configurations);
    const chainsBefore = getChainByClientId(previous ?? {});
    const follow = (networkClientId: NetworkClientId) => {
      const chainId = chainsNow.get(networkClientId) ?? chainsBefore.get(networkClientId);
      return chainId && getDefaultClientId(configurations, chainId);
    };
    this.update((state) => {
      for (const [origin, networkClientId] of Object.entries(state.domains)) {
        state.domains[origin] = follow(networkClientId) ?? this.#getNetworkState().selectedNetworkClientId;
      }
      const active = state.activeDappNetwork;
      if (active) state.activeDappNetwork = follow(active) ?? null;
    });
  }

  /** Keeps each site on a chain that it has permission for. A disconnected site uses the wallet's network again. */
  #followPermissions(subjects: Subjects, previous: Subjects = {}): void {
    const { networkConfigurationsByChainId: configurations, selectedNetworkClientId } = this.#getNetworkState();
    const chains = getChainByClientId(configurations);
    this.update((state) => {
      for (const origin of Object.keys(state.domains)) {
        if (!Object.hasOwn(subjects, origin)) delete state.domains[origin];
      }
      for (const [origin, subject] of Object.entries(subjects)) {
        if (subject === previous[origin]) continue;
        const current = state.domains[origin] ?? selectedNetworkClientId;
        const permitted = getPermittedChains(subject);
        const chainId = chains.get(current);
        if (permitted.length === 0 || (chainId && permitted.includes(chainId))) {
          state.domains[origin] = current;
          continue;
        }
        const replacement = permitted.flatMap((chain) => getDefaultClientId(configurations, chain) ?? [])[0];
        state.domains[origin] = replacement ?? current;
      }
    });
    this.#providers.cleanInactiveDomains(Object.keys(subjects));
  }
}

function getPermittedChains({ permissions }: PermissionSubject): Hex[] {
  const caveats = permissions[Caip25EndowmentPermissionName]?.caveats;
  const value = caveats?.find(({ type }) => type === Caip25CaveatType)?.value;
  return value ? getPermittedEthChainIds(value as Caip25CaveatValue) : [];
}

function getChainByClientId(configurations: Configurations): Map<NetworkClientId, Hex> {
  return new Map(
    Object.values(configurations).flatMap(({ chainId, rpcEndpoints }) =>
      rpcEndpoints.map(({ networkClientId }) => [networkClientId, chainId]),
    ),
  );
}

function getDefaultClientId(configurations: Configurations, chainId: Hex): NetworkClientId | undefined {
  const configuration = configurations[chainId];
  return configuration?.rpcEndpoints[configuration.defaultRpcEndpointIndex]?.networkClientId;
}
