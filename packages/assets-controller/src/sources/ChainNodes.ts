import { type NetworkState, NetworkStatus } from '@nembra/network-controller';
import { type CaipChainId, entriesOf, toEvmCaipChainId } from '@nembra/primitives';
import { log } from '../log';
import type { AssetsControllerMessenger } from '../messenger';
import { createNodeReader, type NodeReader } from '../rpc/NodeReader';

export type ChainStatus = {
  chainId: CaipChainId;
  status: NetworkStatus;
  name: string;
  nativeCurrency: string;
  networkClientId: string;
};

/** The default node of every configured EVM network, with its last known status. */
export class ChainNodes {
  readonly #messenger: AssetsControllerMessenger;
  #statuses: Record<CaipChainId, ChainStatus> = {};

  constructor(messenger: AssetsControllerMessenger) {
    this.#messenger = messenger;
  }

  get statuses(): Readonly<Record<CaipChainId, ChainStatus>> {
    return this.#statuses;
  }

  /** Updates the list of nodes, and returns the chains whose node is not known to be down. */
  follow({ networkConfigurationsByChainId, networksMetadata }: NetworkState): CaipChainId[] {
    this.#statuses = {};
    for (const [hexChainId, configuration] of entriesOf(networkConfigurationsByChainId)) {
      const { name, nativeCurrency, rpcEndpoints, defaultRpcEndpointIndex } = configuration;
      const networkClientId = rpcEndpoints[defaultRpcEndpointIndex]?.networkClientId;
      if (networkClientId === undefined) continue;
      const chainId = toEvmCaipChainId(hexChainId);
      const status = networksMetadata[networkClientId]?.status ?? NetworkStatus.Unknown;
      this.#statuses[chainId] = { chainId, status, name, nativeCurrency, networkClientId };
    }
    const activeChains = Object.values(this.#statuses)
      .filter(isActive)
      .map(({ chainId }) => chainId);
    log('Network state updated', { configuredChains: Object.keys(this.#statuses), activeChains });
    return activeChains;
  }

  /** Checks failed nodes again. Nothing else does, so without this their balances would never be updated again. */
  async lookUpInactive(chainIds: readonly CaipChainId[]): Promise<void> {
    const inactive = chainIds.flatMap((chainId) => this.#statuses[chainId] ?? []).filter((status) => !isActive(status));
    await Promise.all(
      inactive.map(({ networkClientId }) => this.#messenger.call('NetworkController:lookupNetwork', networkClientId)),
    );
  }

  /**
   * With `atNewestBlock`, the network client's cache is skipped: it may answer for a block that is many seconds old.
   */
  async open(chainId: CaipChainId, { atNewestBlock = false } = {}): Promise<NodeReader> {
    const client = this.#getClient(chainId);
    if (!client) throw new Error(`No provider available for chain ${chainId}`);
    if (atNewestBlock) await client.blockTracker.checkForLatestBlock();
    return createNodeReader(client.provider);
  }

  #getClient(chainId: CaipChainId) {
    const status = this.#statuses[chainId];
    try {
      return status && this.#messenger.call('NetworkController:getNetworkClientById', status.networkClientId);
    } catch (error) {
      log('Failed to get provider for chain', { chainId, error });
      return undefined;
    }
  }
}

function isActive({ status }: ChainStatus): boolean {
  return status === NetworkStatus.Available || status === NetworkStatus.Unknown;
}
