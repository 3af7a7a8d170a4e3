/*
 * Builds the objects that read balances and prices and wires them to each other, so that those
 * needing the nodes or the default tokens get the same instances. The order of construction
 * matters, because later constructors receive objects built before them, from the nodes up to the
 * fallback around the rpc source. The caller gets everything back as one object, whose
 * listBalanceSources decides at each call which sources may be asked.
 */
import type { ApiPlatformClient } from '@nembra/api-platform-client';
import { DefaultTrackedAssets } from '../DefaultTrackedAssets';
import type { AssetsControllerMessenger } from '../messenger';
import { type ChainRegistry, NativeAssets } from '../NativeAssets';
import type { AssetsControllerState } from '../types';
import type { AbstractDataSource, OnActiveChainsUpdated } from './AbstractDataSource';
import { AccountsApiDataSource } from './AccountsApiDataSource';
import { ChainNodes } from './ChainNodes';
import { CustomAssetGraduationMiddleware } from './CustomAssetGraduationMiddleware';
import { MoxelDataSource, type MoxelDataSourceOptions } from './MoxelDataSource';
import { type GetOwnPriceUsd, PriceDataSource } from './PriceDataSource';
import { RpcDataSource } from './RpcDataSource';
import { RpcFallbackMiddleware } from './RpcFallbackMiddleware';
import { StakedBalanceDataSource } from './StakedBalanceDataSource';
import { TokenDirectory } from './TokenDirectory';

export type DataSourcesOptions = {
  messenger: AssetsControllerMessenger;
  apiClient: ApiPlatformClient;
  chainRegistry: ChainRegistry;
  /** JSON with the symbol, name and decimals of tokens that are listed even for accounts without them, by asset id. */
  defaultTrackedAssets?: string;
  /** Whether the user allows requests to other services than the nodes. */
  allowExternalServices(): boolean;
  tokenDetectionEnabled(): boolean;
  getOwnPriceUsd?: GetOwnPriceUsd;
  ensureMoxelsMayStart?: MoxelDataSourceOptions['ensureMoxelsMayStart'];
};

/**
 * Derived from the return value below, so a source added there is part of this type without a
 * second edit.
 */
export type DataSources = ReturnType<typeof createDataSources>;

export function createDataSources(
  options: DataSourcesOptions & {
    getAssetsState(): AssetsControllerState;
    onActiveChainsUpdated: OnActiveChainsUpdated;
    onAssetsUpdate: MoxelDataSourceOptions['onAssetsUpdate'];
  },
) {
  // Taken out of the options, so it is also called without them as its `this`. The caller must
  // pass a function that does not depend on that.
  const { apiClient, allowExternalServices } = options;
  const nodes = new ChainNodes(options.messenger);
  const nativeAssets = new NativeAssets({ apiClient, registry: options.chainRegistry });
  const defaults = new DefaultTrackedAssets(options.defaultTrackedAssets);
  const graduation = new CustomAssetGraduationMiddleware();
  const directory = new TokenDirectory({ apiClient, nodes, defaults, allowExternalServices });
  const accountsApi = new AccountsApiDataSource(options);
  // Detection needs both the detection setting and permission for external services. Both are
  // asked anew on each call, so a changed setting counts without building the sources again.
  const tokenDetectionEnabled = () => options.tokenDetectionEnabled() && allowExternalServices();
  // The spread must stay first: the narrower tokenDetectionEnabled then replaces the one from the
  // options, which does not look at external services.
  const rpc = new RpcDataSource({
    ...options,
    nodes,
    nativeAssets,
    defaults,
    graduation,
    directory,
    tokenDetectionEnabled,
  });
  const moxels = new MoxelDataSource(options);
  return {
    nodes,
    nativeAssets,
    defaults,
    graduation,
    directory,
    accountsApi,
    rpc,
    moxels,
    rpcFallback: new RpcFallbackMiddleware(rpc),
    staked: new StakedBalanceDataSource({ ...options, nodes }),
    prices: new PriceDataSource({
      ...options,
      fetchMoxelPrices: (assetIds, currency) => moxels.fetchPrices(assetIds, currency),
    }),
    allowExternalServices,
    /** The sources that may be used now. A chain is read from the first one that serves it. */
    listBalanceSources: (): AbstractDataSource[] => (allowExternalServices() ? [accountsApi, rpc, moxels] : [rpc]),
  };
}
