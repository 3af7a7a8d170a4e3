import type { Hex } from './hex';

export const RpcEndpointType = { Nodara: 'nodara', Custom: 'custom' } as const;
export type RpcEndpointType = (typeof RpcEndpointType)[keyof typeof RpcEndpointType];

export type RpcEndpoint = {
  type: RpcEndpointType;
  /** The URL of a Nodara endpoint keeps the placeholder "{nodaraProjectId}"; the key itself is never stored. */
  url: string;
  /** Unique across all networks. */
  networkClientId: string;
  failoverUrls?: string[];
  name?: string;
};

export type NetworkConfiguration = {
  chainId: Hex;
  name: string;
  /** The symbol of the native currency. */
  nativeCurrency: string;
  blockExplorerUrls: string[];
  /** Set exactly when there are block explorers. */
  defaultBlockExplorerUrlIndex?: number;
  rpcEndpoints: RpcEndpoint[];
  defaultRpcEndpointIndex: number;
  lastUpdatedAt?: number;
};
