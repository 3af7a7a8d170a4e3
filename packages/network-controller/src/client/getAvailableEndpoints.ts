/*
 * Turns the failover mode into the list of endpoints that the service chain tries in order, worked
 * out anew for each request.
 */
import { isNodeProviderUrl, type NodeUrlForm } from '../nodeProvider';
import type { RpcFailoverMode } from '../types';

export type AvailableEndpoint = { url: string; isFailover: boolean };

/** The endpoints that a client may use, in the order of the attempts. */
export function getAvailableEndpoints({
  primaryEndpointUrl,
  failoverRpcUrls = [],
  rpcFailoverMode,
  nodeUrlForm,
}: {
  primaryEndpointUrl: string;
  failoverRpcUrls?: string[];
  rpcFailoverMode: RpcFailoverMode;
  nodeUrlForm: NodeUrlForm;
}): AvailableEndpoint[] {
  const primary = { url: primaryEndpointUrl, isFailover: false };
  const failovers = failoverRpcUrls.map((url) => ({ url, isFailover: true }));
  // Another primary keeps its failovers unused, even when the mode is "forced".
  if (!isNodeProviderUrl(primaryEndpointUrl, nodeUrlForm)) return [primary];
  // Without failovers, "forced" falls through to the primary, so the list is never empty.
  if (rpcFailoverMode === 'forced' && failovers.length > 0) return failovers;
  return rpcFailoverMode === 'enabled' ? [primary, ...failovers] : [primary];
}
