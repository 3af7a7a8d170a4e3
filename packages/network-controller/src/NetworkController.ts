import { BaseController, createProjectLogger, withTimeLimit } from '@nembra/controller-host';
import {
  type Hex,
  isEqualJson,
  isHex,
  type NetworkConfiguration,
  type RpcEndpoint,
  RpcEndpointType,
  toEvmCaipChainId,
} from '@nembra/primitives';
import type { Draft } from 'immer';
import { isNodaraNetworkType, NetworkType } from './builtInNetworks';
import {
  type BlockTrackerOptions,
  classifyRetryReason,
  createNetworkClient,
  EthQuery,
  type ManagedNetworkClient,
  RpcEndpointError,
  type RpcServiceOptions,
} from './client';
import { getDefaultNetworkControllerState, type NodeAddresses } from './defaultState';
import { getEndpointChanges } from './endpointOperations';
import { correctInitialState, getDefaultNetworkClientId, validateInitialState } from './initialState';
import { getStatusOfFailure } from './networkStatus';
import { parseUrl } from './nodeProvider';
import { SelectedClientProxies } from './SelectedClientProxies';
import {
  type AddNetworkFields,
  type NetworkClient,
  type NetworkClientConfiguration,
  type NetworkClientId,
  NetworkClientType,
  type NetworkControllerMessenger,
  type NetworkControllerMethods,
  type NetworkMetadata,
  type NetworkState,
  NetworkStatus,
  type RpcFailoverMode,
  type SelectedNetworkClient,
  type UpdateNetworkFields,
} from './types';
import { validateNetworkFields } from './validateNetworkFields';

export type NetworkControllerOptions = NodeAddresses & {
  messenger: NetworkControllerMessenger;
  state?: Partial<NetworkState>;
  nodaraProjectId: string;
  /**
   * Further endpoints of the node provider's networks, by network name. Their URLs may contain keys, so they are
   * never stored.
   */
  failoverUrls?: Partial<Record<string, string[]>>;
  analyticsOptions?: {
    /** The share of failing endpoints that is reported, from 0 to 1. */
    sampleRate: number;
    /** Other endpoints are reported without their URL. */
    isPublicEndpointUrl(url: string): boolean;
  };
  getRpcServiceOptions?(endpointUrl: string): RpcServiceOptions;
  getBlockTrackerOptions?(endpointUrl: string): BlockTrackerOptions;
  captureException?(error: unknown): void;
  logger?: { warn(message: string, error: unknown): void };
};

const flags = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
// The URLs of custom endpoints may contain keys.
const privateFlags = { ...flags, includeInStateLogs: false, includeInDebugSnapshot: false };
const metadata = {
  selectedNetworkClientId: flags,
  networkConfigurationsByChainId: privateFlags,
  networksMetadata: flags,
};

const log = createProjectLogger('network-controller');

/** The longest time that a switch waits for a network that does not answer. */
const SWITCH_PATIENCE_MS = 3_000;

/** Keeps the wallet's networks and their clients. */
export class NetworkController
  extends BaseController<'NetworkController', NetworkState, NetworkControllerMessenger>
  implements NetworkControllerMethods
{
  readonly #options: NetworkControllerOptions;
  readonly #clients: Record<NetworkClientType, Map<NetworkClientId, ManagedNetworkClient>> = {
    [NetworkClientType.Nodara]: new Map(),
    [NetworkClientType.Custom]: new Map(),
  };
  #index: { source?: unknown; configurations: Map<NetworkClientId, NetworkConfiguration> } = {
    configurations: new Map(),
  };
  #areClientsMade = false;
  #rpcFailoverMode: RpcFailoverMode = 'disabled';
  #selected: SelectedClientProxies | undefined;
  #ethQuery: EthQuery | undefined;
  /** Counts the selections, so that a late answer for an earlier one can be ignored. */
  #selectionCount = 0;

  /** Throws for an unusable stored state. */
  constructor(options: NetworkControllerOptions) {
    const { messenger, captureException } = options;
    const state = { ...getDefaultNetworkControllerState(options), ...options.state };
    validateInitialState(state);
    super({ name: 'NetworkController', metadata, messenger, state: correctInitialState(state, captureException) });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, [
      'init',
      'getNetworkClientById',
      'findNetworkClientIdByChainId',
      'getNetworkConfigurationByChainId',
      'getNetworkConfigurationByNetworkClientId',
      'getNetworkClientRegistry',
      'addNetwork',
      'updateNetwork',
      'removeNetwork',
      'setActiveNetwork',
      'setProviderType',
      'lookupNetwork',
      'getEIP1559Compatibility',
      'getSelectedNetworkClient',
      'getProviderAndBlockTracker',
      'getEthQuery',
    ]);
    messenger.subscribe('RemoteFeatureFlagController:stateChange', ({ remoteFeatureFlags }) =>
      this.#setRpcFailoverMode(getRpcFailoverMode(remoteFeatureFlags)),
    );
    messenger.subscribe('ConnectivityController:stateChange', () => this.#lookUpFailed());
  }

  init(): void {
    // If the flag controller is created later, its first event delivers the flags.
    if (this.messenger.canCall('RemoteFeatureFlagController:getState')) {
      const { remoteFeatureFlags } = this.messenger.call('RemoteFeatureFlagController:getState');
      this.#setRpcFailoverMode(getRpcFailoverMode(remoteFeatureFlags));
    }
    this.#applySelection(this.state.selectedNetworkClientId);
  }

  getNetworkClientById(networkClientId: NetworkClientId): NetworkClient {
    if (!networkClientId) throw new Error('No network client ID was provided.');
    const client = this.#findClient(networkClientId);
    if (!client) throw new Error(`No network client was found with ID "${networkClientId}".`);
    return client;
  }

  findNetworkClientIdByChainId(chainId: Hex): NetworkClientId {
    const configuration = this.getNetworkConfigurationByChainId(chainId);
    if (!configuration) throw new Error(`No network is configured for chain '${chainId}'`);
    return getDefaultNetworkClientId(configuration);
  }

  getNetworkConfigurationByChainId(chainId: Hex): NetworkConfiguration | undefined {
    return this.state.networkConfigurationsByChainId[chainId];
  }

  getNetworkConfigurationByNetworkClientId(networkClientId: NetworkClientId): NetworkConfiguration | undefined {
    const { networkConfigurationsByChainId: source } = this.state;
    if (this.#index.source !== source) this.#index = { source, configurations: indexByClientId(source) };
    return this.#index.configurations.get(networkClientId);
  }

  getNetworkClientRegistry(): Record<NetworkClientId, NetworkClient> {
    this.#ensureClients();
    return Object.fromEntries(Object.values(this.#clients).flatMap((clients) => [...clients]));
  }

  addNetwork(fields: AddNetworkFields): NetworkConfiguration {
    this.#ensureClients();
    validateNetworkFields(fields, this.state);
    const changes = getEndpointChanges(fields);
    this.#registerClients(changes.added, fields.chainId);
    this.update((state) => {
      storeConfiguration(state, { ...fields, rpcEndpoints: changes.endpoints });
    });
    const configuration = this.#requireConfiguration(fields.chainId);
    this.messenger.publish('NetworkController:networkAdded', configuration);
    return configuration;
  }

  async updateNetwork(
    chainId: Hex,
    fields: UpdateNetworkFields,
    { replacementSelectedRpcEndpointIndex }: { replacementSelectedRpcEndpointIndex?: number } = {},
  ): Promise<NetworkConfiguration> {
    this.#ensureClients();
    const previous = this.#requireConfiguration(chainId);
    validateNetworkFields(fields, this.state, chainId);
    const changes = getEndpointChanges(fields, previous);
    const configuration = { ...fields, rpcEndpoints: changes.endpoints };
    const isSelectionLost = changes.removed.some(
      ({ networkClientId }) => networkClientId === this.state.selectedNetworkClientId,
    );
    const replacement = isSelectionLost
      ? (changes.endpoints[replacementSelectedRpcEndpointIndex ?? -1]?.networkClientId ??
        getDefaultNetworkClientId(configuration))
      : undefined;

    // Listeners may still use the client that is selected now.
    if (replacement !== undefined) this.messenger.publish('NetworkController:networkWillChange', this.state);
    const removedClients = this.#unregisterClients(changes.removed);
    this.#registerClients(changes.added, fields.chainId);
    const store = (state: Draft<NetworkState>): undefined => {
      deleteMetadata(state, changes.removed);
      storeConfiguration(state, configuration, chainId);
    };
    if (replacement === undefined) this.update(store);
    else this.#switchTo(replacement, store);
    // The removed clients are no longer used from here on.
    for (const client of removedClients) client.destroy();
    // Not awaited: saving a network must not wait for its node.
    if (replacement !== undefined) void this.lookupNetwork();
    return this.#requireConfiguration(fields.chainId);
  }

  removeNetwork(chainId: Hex): void {
    const configuration = this.#requireConfiguration(chainId);
    const { rpcEndpoints } = configuration;
    if (rpcEndpoints.some(({ networkClientId }) => networkClientId === this.state.selectedNetworkClientId)) {
      throw new Error('Cannot remove the currently selected network');
    }
    this.#ensureClients();
    for (const client of this.#unregisterClients(rpcEndpoints)) client.destroy();
    this.update((state) => {
      delete state.networkConfigurationsByChainId[chainId];
      deleteMetadata(state, rpcEndpoints);
    });
    this.messenger.publish('NetworkController:networkRemoved', configuration);
  }

  async setActiveNetwork(networkClientId: NetworkClientId): Promise<void> {
    this.getNetworkClientById(networkClientId);
    this.messenger.publish('NetworkController:networkWillChange', this.state);
    this.#switchTo(networkClientId);
    await withTimeLimit(this.lookupNetwork(), SWITCH_PATIENCE_MS, () => undefined);
  }

  async setProviderType(type: string): Promise<void> {
    if (type === NetworkType.rpc) {
      throw new Error('NetworkController - cannot call "setProviderType" with type "rpc". Use "setActiveNetwork"');
    }
    if (!isNodaraNetworkType(type)) throw new Error(`Unknown Nodara provider type "${type}".`);
    await this.setActiveNetwork(type);
  }

  async lookupNetwork(networkClientId?: NetworkClientId): Promise<void> {
    if (!networkClientId && !this.#ethQuery) return;
    const id = networkClientId ?? this.state.selectedNetworkClientId;
    const client = this.#findClient(id);
    if (!client) return;
    const selectionCount = this.#selectionCount;
    const { networkStatus, isEIP1559Compatible } = await this.#determineMetadata(client);
    const isOvertaken = !networkClientId && selectionCount !== this.#selectionCount;
    // A network that was removed or changed meanwhile has no client or another one.
    if (isOvertaken || this.#findClient(id) !== client) return;
    // Offline, a failed request says nothing about the node.
    if (networkStatus !== NetworkStatus.Available && this.#isOffline()) return;

    this.update((state) => {
      const entry = ensureMetadata(state, id);
      entry.status = networkStatus;
      if (isEIP1559Compatible === undefined) delete entry.EIPS[1559];
      else entry.EIPS[1559] = isEIP1559Compatible;
    });
    if (networkClientId) return;
    const isNodara = client.configuration.type === NetworkClientType.Nodara;
    if (!isNodara || networkStatus === NetworkStatus.Available) {
      this.messenger.publish('NetworkController:nodaraIsUnblocked');
    } else if (networkStatus === NetworkStatus.Blocked) {
      this.messenger.publish('NetworkController:nodaraIsBlocked');
    }
  }

  async getEIP1559Compatibility(networkClientId?: NetworkClientId): Promise<boolean | undefined> {
    if (!networkClientId && !this.#ethQuery) return false;
    const id = networkClientId ?? this.state.selectedNetworkClientId;
    const client = this.getNetworkClientById(id);
    const known = this.state.networksMetadata[id]?.EIPS[1559];
    if (known !== undefined) return known;

    const isCompatible = await determineEIP1559Compatibility(client);
    // Stored for the requested network, whichever is selected by now.
    if (isCompatible !== undefined && this.#findClient(id) === client) {
      this.update((state) => {
        ensureMetadata(state, id).EIPS[1559] = isCompatible;
      });
    }
    return isCompatible;
  }

  getSelectedNetworkClient(): SelectedNetworkClient | undefined {
    return this.#selected && { provider: this.#selected.provider, blockTracker: this.#selected.blockTracker };
  }

  getProviderAndBlockTracker(): Partial<SelectedNetworkClient> {
    return this.getSelectedNetworkClient() ?? {};
  }

  getEthQuery(): EthQuery | undefined {
    return this.#ethQuery;
  }

  override destroy(): void {
    super.destroy();
    for (const clients of Object.values(this.#clients)) {
      for (const client of clients.values()) client.destroy();
      clients.clear();
    }
  }

  #switchTo(networkClientId: NetworkClientId, change?: (state: Draft<NetworkState>) => void): void {
    this.#applySelection(networkClientId, change);
    this.messenger.publish('NetworkController:networkDidChange', this.state);
  }

  #applySelection(networkClientId: NetworkClientId, change?: (state: Draft<NetworkState>) => void): void {
    const client = this.getNetworkClientById(networkClientId);
    this.#selectionCount += 1;
    this.update((state) => {
      state.selectedNetworkClientId = networkClientId;
      change?.(state);
      ensureMetadata(state, networkClientId);
    });
    this.#selected ??= new SelectedClientProxies(client);
    this.#selected.pointAt(client);
    this.#ethQuery = new EthQuery(this.#selected.provider);
  }

  async #determineMetadata(
    client: NetworkClient,
  ): Promise<{ networkStatus: NetworkStatus; isEIP1559Compatible?: boolean }> {
    try {
      const isEIP1559Compatible = await determineEIP1559Compatibility(client);
      return { networkStatus: NetworkStatus.Available, isEIP1559Compatible };
    } catch (error) {
      log('NetworkController: lookupNetwork: ', error);
      const warn = (message: string, reason: unknown) => this.#options.logger?.warn(message, reason);
      return { networkStatus: getStatusOfFailure(error, client.configuration.type, warn) };
    }
  }

  #setRpcFailoverMode(mode: RpcFailoverMode): void {
    if (mode === this.#rpcFailoverMode) return;
    this.#ensureClients();
    for (const clients of Object.values(this.#clients)) {
      for (const client of clients.values()) {
        if (client.configuration.failoverRpcUrls?.length) client.setRpcFailoverMode(mode);
      }
    }
    this.#rpcFailoverMode = mode;
  }

  #ensureClients(): void {
    if (this.#areClientsMade) return;
    this.#areClientsMade = true;
    for (const { chainId, rpcEndpoints } of Object.values(this.state.networkConfigurationsByChainId)) {
      this.#registerClients(rpcEndpoints, chainId);
    }
  }

  #findClient(networkClientId: NetworkClientId): ManagedNetworkClient | undefined {
    this.#ensureClients();
    const { nodara, custom } = this.#clients;
    return nodara.get(networkClientId) ?? custom.get(networkClientId);
  }

  #registerClients(endpoints: readonly RpcEndpoint[], chainId: Hex): void {
    for (const endpoint of endpoints) {
      const configuration = this.#getClientConfiguration(endpoint, chainId);
      const client = createNetworkClient({
        configuration,
        nodeUrlForm: this.#options.nodeUrlForm,
        rpcFailoverMode: this.#rpcFailoverMode,
        getBlockTrackerOptions: this.#options.getBlockTrackerOptions,
        getRpcServiceOptions: (url) => ({
          isOffline: () => this.#isOffline(),
          ...this.#options.getRpcServiceOptions?.(url),
        }),
        onAvailabilityChange: () => {
          // Delayed, so that the request that has noticed the change is answered first.
          setTimeout(() => this.#lookUpAgain(endpoint.networkClientId));
        },
        onEndpointUnavailable: (url, error) => this.#reportUnavailableEndpoint(url, chainId, error),
      });
      this.#clients[configuration.type].set(endpoint.networkClientId, client);
    }
  }

  /**
   * Checks failed networks again: the phone reports a lost connection late, and until then failures are attributed to
   * the nodes.
   */
  #lookUpFailed(): void {
    if (this.#isOffline()) return;
    for (const [networkClientId, { status }] of Object.entries(this.state.networksMetadata)) {
      if (status !== NetworkStatus.Available) void this.#lookUpAgain(networkClientId);
    }
  }

  #lookUpAgain(networkClientId: NetworkClientId): Promise<void> {
    return this.lookupNetwork(networkClientId === this.state.selectedNetworkClientId ? undefined : networkClientId);
  }

  #unregisterClients(endpoints: readonly RpcEndpoint[]): NetworkClient[] {
    return endpoints.map(({ networkClientId }) => {
      const client = this.getNetworkClientById(networkClientId);
      this.#clients[client.configuration.type].delete(networkClientId);
      return client;
    });
  }

  #getClientConfiguration(endpoint: RpcEndpoint, chainId: Hex): NetworkClientConfiguration {
    const { type, url, networkClientId, failoverUrls = [] } = endpoint;
    if (type === RpcEndpointType.Custom) {
      return { type: NetworkClientType.Custom, chainId, rpcUrl: url, failoverRpcUrls: failoverUrls };
    }
    return {
      type: NetworkClientType.Nodara,
      chainId,
      network: networkClientId,
      nodaraProjectId: this.#options.nodaraProjectId,
      failoverRpcUrls: failoverUrls.length > 0 ? failoverUrls : (this.#options.failoverUrls?.[networkClientId] ?? []),
    };
  }

  #requireConfiguration(chainId: Hex): NetworkConfiguration {
    const configuration = this.getNetworkConfigurationByChainId(chainId);
    if (!configuration) throw new Error(`Cannot find network configuration for chain '${chainId}'`);
    return configuration;
  }

  #isOffline(): boolean {
    return (
      this.messenger.canCall('ConnectivityController:getState') &&
      this.messenger.call('ConnectivityController:getState').connectivityStatus === 'offline'
    );
  }

  #reportUnavailableEndpoint(url: string, chainId: Hex, error: unknown): void {
    const { analyticsOptions } = this.#options;
    if (!analyticsOptions || Math.random() >= analyticsOptions.sampleRate) return;
    if (!this.messenger.canCall('AnalyticsController:trackEvent')) return;
    if (!this.messenger.call('AnalyticsController:getState').optedIn) return;
    this.messenger.call('AnalyticsController:trackEvent', {
      name: 'RPC Service Unavailable',
      properties: {
        chain_id_caip: toEvmCaipChainId(chainId),
        rpc_domain: analyticsOptions.isPublicEndpointUrl(url) ? parseUrl(url)?.host : 'custom',
        retry_reason: error instanceof RpcEndpointError ? error.reason : classifyRetryReason(error),
      },
      sensitiveProperties: {},
      saveDataRecording: true,
      hasProperties: true,
    });
  }
}

function getRpcFailoverMode(remoteFeatureFlags: Record<string, unknown>): RpcFailoverMode {
  const flag = remoteFeatureFlags.walletFrameworkRpcFailoverEnabled;
  if (flag === 'forced') return 'forced';
  return flag === true ? 'enabled' : 'disabled';
}

async function determineEIP1559Compatibility({ provider }: NetworkClient): Promise<boolean | undefined> {
  const block = await provider.request({
    method: 'eth_getBlockByNumber',
    params: ['latest', false],
  });
  if (block === null) return undefined;
  // The result is stored, and a wrong one would give every later transaction the wrong type of fee.
  if (typeof block !== 'object') throw new Error("The node's newest block makes no sense");
  return isHex((block as { baseFeePerGas?: unknown }).baseFeePerGas);
}

function indexByClientId(
  configurationsByChainId: NetworkState['networkConfigurationsByChainId'],
): Map<NetworkClientId, NetworkConfiguration> {
  return new Map(
    Object.values(configurationsByChainId).flatMap((configuration) =>
      configuration.rpcEndpoints.map(({ networkClientId }) => [networkClientId, configuration] as const),
    ),
  );
}

function ensureMetadata(state: Draft<NetworkState>, networkClientId: NetworkClientId): Draft<NetworkMetadata> {
  state.networksMetadata[networkClientId] ??= { status: NetworkStatus.Unknown, EIPS: {} };
  return state.networksMetadata[networkClientId];
}

function deleteMetadata(state: Draft<NetworkState>, endpoints: readonly RpcEndpoint[]): void {
  for (const { networkClientId } of endpoints) delete state.networksMetadata[networkClientId];
}

function storeConfiguration(
  { networkConfigurationsByChainId: configurations }: Draft<NetworkState>,
  configuration: NetworkConfiguration,
  previousChainId: Hex = configuration.chainId,
): void {
  const { chainId } = configuration;
  const { lastUpdatedAt } = configurations[chainId] ?? {};
  if (previousChainId !== chainId) delete configurations[previousChainId];
  if (isEqualJson({ ...configuration, lastUpdatedAt }, configurations[chainId])) return;
  configurations[chainId] = { ...configuration, lastUpdatedAt: Date.now() };
}
