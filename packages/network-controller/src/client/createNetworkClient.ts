import { getNodaraUrl, type NodeUrlForm } from '../nodeProvider';
import { type NetworkClient, type NetworkClientConfiguration, NetworkClientType, type RpcFailoverMode } from '../types';
import { createRpcServiceChain, type RpcServiceChainOptions } from './createRpcServiceChain';
import {
  createBlockCacheMiddleware,
  createBlockReferenceMiddleware,
  createBlockTrackerInspectorMiddleware,
  createChainIdMiddleware,
  createInflightCacheMiddleware,
  createNetworkAndChainIdMiddleware,
  createProvider,
  createRetryOnEmptyMiddleware,
  type Middleware,
} from './middleware';
import { type BlockTrackerOptions, PollingBlockTracker } from './PollingBlockTracker';

export type NetworkClientOptions = {
  configuration: NetworkClientConfiguration;
  nodeUrlForm: NodeUrlForm;
  rpcFailoverMode: RpcFailoverMode;
  getBlockTrackerOptions?(primaryEndpointUrl: string): BlockTrackerOptions;
} & Pick<RpcServiceChainOptions, 'getRpcServiceOptions' | 'onAvailabilityChange' | 'onEndpointUnavailable'>;

/**
 * A dapp may know a new block from elsewhere, and must not read the state before it. Reads within this time share one
 * block request.
 */
const PAGE_BLOCK_AGE_MS = 1_000;

/** A client whose endpoints can be changed while it is in use. */
export type ManagedNetworkClient = NetworkClient & { setRpcFailoverMode(mode: RpcFailoverMode): void };

/** Creates a client for one network. It sends nothing before the first request. */
export function createNetworkClient({
  configuration,
  getBlockTrackerOptions,
  ...options
}: NetworkClientOptions): ManagedNetworkClient {
  const primaryEndpointUrl = getPrimaryEndpointUrl(configuration, options.nodeUrlForm);
  const chain = createRpcServiceChain({
    ...options,
    primaryEndpointUrl,
    failoverRpcUrls: configuration.failoverRpcUrls,
  });
  const sendOut: Middleware = (request) => chain.request(request);

  // The tracker asks the node directly: the caches wait for the tracker, so going through them would be a deadlock.
  const bareProvider = createProvider([sendOut]);
  const blockTracker = new PollingBlockTracker({
    ...getBlockTrackerOptions?.(primaryEndpointUrl),
    provider: bareProvider,
  });

  const blockCache = createBlockCacheMiddleware(blockTracker);
  const inflightCache = createInflightCacheMiddleware();
  const inspector = createBlockTrackerInspectorMiddleware(blockTracker);
  // "latest" is replaced with a block number before the caches, since it changes with every block.
  const isNodara = configuration.type === NetworkClientType.Nodara;
  const answerChainId = isNodara ? createNetworkAndChainIdMiddleware : createChainIdMiddleware;
  const beforeReference = [answerChainId(configuration.chainId)];
  const afterReference = [
    blockCache,
    inflightCache,
    ...(isNodara ? [createRetryOnEmptyMiddleware(blockTracker, bareProvider)] : []),
    inspector,
    sendOut,
  ];
  const createReader = (age?: { maxAgeMs: number }) =>
    createProvider([...beforeReference, createBlockReferenceMiddleware(blockTracker, age), ...afterReference]);

  return {
    configuration,
    provider: createReader(),
    pageProvider: createReader({ maxAgeMs: PAGE_BLOCK_AGE_MS }),
    blockTracker,
    setRpcFailoverMode: chain.setRpcFailoverMode,
    destroy: () => blockTracker.destroy(),
  };
}

function getPrimaryEndpointUrl(configuration: NetworkClientConfiguration, nodeUrlForm: NodeUrlForm): string {
  if (configuration.type === NetworkClientType.Custom) return configuration.rpcUrl;
  return getNodaraUrl(nodeUrlForm, { network: configuration.network, projectId: configuration.nodaraProjectId });
}
