import { type Hex, isSafeChainId, RpcEndpointType } from '@nembra/primitives';
import { ChainId, isNodaraNetworkType } from './builtInNetworks';
import { hasValidBlockExplorerIndex } from './initialState';
import { parseUrl } from './nodeProvider';
import type { AddNetworkFields, NetworkState } from './types';

/**
 * Throws at the first error in the fields of a network. For an update, `updatedChainId` is the chain that is
 * replaced.
 */
export function validateNetworkFields(fields: AddNetworkFields, state: NetworkState, updatedChainId?: Hex): void {
  const { chainId, rpcEndpoints, defaultRpcEndpointIndex, blockExplorerUrls } = fields;
  const action = updatedChainId ? 'update' : 'add';
  const refuse = (reason: string) => new Error(`Could not ${action} network: ${reason}`);

  if (!/^0x[1-9a-f][0-9a-f]*$/.test(chainId) || !isSafeChainId(chainId)) {
    throw refuse(`Invalid \`chainId\` '${chainId}' (must start with "0x" and not exceed the maximum)`);
  }
  const sameChain = state.networkConfigurationsByChainId[chainId];
  if (sameChain && chainId !== updatedChainId) {
    throw refuse(`Chain '${chainId}' is already configured as '${sameChain.name}'`);
  }
  if (blockExplorerUrls.some((url) => !isWebUrl(url))) {
    throw refuse('An entry in `blockExplorerUrls` is not a valid URL');
  }
  if (!hasValidBlockExplorerIndex(fields)) {
    throw refuse('`defaultBlockExplorerUrlIndex` must refer to an entry in `blockExplorerUrls`');
  }
  if (!rpcEndpoints[defaultRpcEndpointIndex]) {
    throw refuse('`defaultRpcEndpointIndex` must refer to an entry in `rpcEndpoints`');
  }
  const isWrongNodaraEndpoint = rpcEndpoints.some(
    ({ type, networkClientId = '' }) =>
      type === RpcEndpointType.Nodara &&
      !(isNodaraNetworkType(networkClientId) && ChainId[networkClientId] === chainId),
  );
  if (isWrongNodaraEndpoint) throw refuse(`The node provider's endpoint does not serve chain '${chainId}'`);
  // The URL may contain a key, so the message does not contain it.
  if (rpcEndpoints.some(({ url, failoverUrls = [] }) => ![url, ...failoverUrls].every(isWebUrl))) {
    throw refuse('An entry in `rpcEndpoints` has an invalid URL');
  }
  const urls = new Set(rpcEndpoints.map(({ url }) => url.toLowerCase()));
  if (urls.size !== rpcEndpoints.length) throw refuse('Each entry in `rpcEndpoints` must have a unique URL');
}

function isWebUrl(text: string): boolean {
  return /^https?:$/.test(parseUrl(text)?.protocol ?? '');
}
