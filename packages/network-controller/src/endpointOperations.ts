import { type NetworkConfiguration, type RpcEndpoint, RpcEndpointType } from '@nembra/primitives';
import type { AddNetworkFields, NetworkClientId } from './types';

/** The changes to a network's endpoints. A changed endpoint is in both `added` and `removed`. */
export type EndpointChanges = {
  /** All endpoints that will be stored, in the given order. */
  endpoints: RpcEndpoint[];
  /** The endpoints that need a new client. */
  added: RpcEndpoint[];
  /** The old endpoints whose clients are destroyed. */
  removed: RpcEndpoint[];
};

/** Compares a network's endpoints with new ones, and gives every new custom endpoint an id. */
export function getEndpointChanges(fields: AddNetworkFields, previous?: NetworkConfiguration): EndpointChanges {
  const kept = new Set<RpcEndpoint>();
  const added: RpcEndpoint[] = [];
  const endpoints = fields.rpcEndpoints.map((endpoint) => {
    // Another chain id needs new clients, even for the same endpoints.
    const same =
      previous?.chainId === fields.chainId && previous.rpcEndpoints.find((old) => isServedAlike(old, endpoint));
    if (same && !kept.has(same)) {
      kept.add(same);
      return { ...endpoint, networkClientId: same.networkClientId };
    }
    const networkClientId =
      endpoint.type === RpcEndpointType.Nodara ? (endpoint.networkClientId as NetworkClientId) : crypto.randomUUID();
    const newEndpoint = { ...endpoint, networkClientId };
    added.push(newEndpoint);
    return newEndpoint;
  });
  return { endpoints, added, removed: previous?.rpcEndpoints.filter((endpoint) => !kept.has(endpoint)) ?? [] };
}

function isServedAlike(
  old: RpcEndpoint,
  { type, url, failoverUrls = [], networkClientId }: AddNetworkFields['rpcEndpoints'][number],
): boolean {
  if (networkClientId && networkClientId !== old.networkClientId) return false;
  return old.type === type && old.url === url && String(old.failoverUrls ?? []) === String(failoverUrls);
}
