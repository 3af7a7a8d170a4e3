import type { ApiPlatformClient } from '@nembra/api-platform-client';
import type { AssetsControllerMessenger } from '../messenger';
import { type ChainRegistry, NativeAssets } from '../NativeAssets';
import type { AssetsControllerState } from '../types';
import type { AbstractDataSource, OnActiveChainsUpdated } from './AbstractDataSource';
import { AccountsApiDataSource } from './AccountsApiDataSource';
import { ChainNodes } from './ChainNodes';
import { PriceDataSource } from './PriceDataSource';
import { RpcDataSource } from './RpcDataSource';
import { TokenDirectory } from './TokenDirectory';

export type DataSourcesOptions = {
  messenger: AssetsControllerMessenger;
  apiClient: ApiPlatformClient;
  chainRegistry: ChainRegistry;
  /** Reads staking positions, on its own chains and beside the other balances. */
  stakedBalanceSource?: AbstractDataSource;
  /** Whether the user lets the wallet talk to others than the nodes. */
  allowExternalServices(): boolean;
  tokenDetectionEnabled(): boolean;
};

export type DataSources = ReturnType<typeof createDataSources>;

export function createDataSources(
  options: DataSourcesOptions & {
    getAssetsState(): AssetsControllerState;
    onActiveChainsUpdated: OnActiveChainsUpdated;
  },
) {
  const { apiClient, allowExternalServices } = options;
  const nodes = new ChainNodes(options.messenger);
  const nativeAssets = new NativeAssets({ apiClient, registry: options.chainRegistry });
  const directory = new TokenDirectory({ apiClient, nodes, allowExternalServices });
  const accountsApi = new AccountsApiDataSource(options);
  const tokenDetectionEnabled = () => options.tokenDetectionEnabled() && allowExternalServices();
  const rpc = new RpcDataSource({ ...options, nodes, nativeAssets, directory, tokenDetectionEnabled });
  return {
    nodes,
    nativeAssets,
    directory,
    accountsApi,
    rpc,
    staked: options.stakedBalanceSource,
    prices: new PriceDataSource(options),
    allowExternalServices,
    /** Those that may be asked now. A chain is answered by the first that can. */
    listBalanceSources: (): AbstractDataSource[] => (allowExternalServices() ? [accountsApi, rpc] : [rpc]),
  };
}
