import type { AddNetworkFields } from '@nembra/network-controller';
import { type NetworkConfiguration, RpcEndpointType } from '@nembra/primitives';
import { getDecimalChainId } from '~/util/networks';

export type FormEndpoint = AddNetworkFields['rpcEndpoints'][number];

/** A network's endpoints and explorers, each list with its default. */
export type NetworkUrls = Pick<
  AddNetworkFields,
  'rpcEndpoints' | 'defaultRpcEndpointIndex' | 'blockExplorerUrls' | 'defaultBlockExplorerUrlIndex'
>;

/** The chain id is kept as typed: decimal, or hex after "0x". */
export type NetworkForm = NetworkUrls & { name: string; chainId: string; symbol: string };

export const EMPTY_FORM: NetworkForm = {
  name: '',
  chainId: '',
  symbol: '',
  rpcEndpoints: [{ type: RpcEndpointType.Custom, url: '' }],
  defaultRpcEndpointIndex: 0,
  blockExplorerUrls: [],
};

export function toNetworkForm(network: NetworkConfiguration): NetworkForm {
  const { name, chainId, nativeCurrency } = network;
  return { ...urlsOf(network), name, chainId: getDecimalChainId(chainId), symbol: nativeCurrency };
}

export function urlsOf(urls: NetworkUrls): NetworkUrls {
  const { rpcEndpoints, defaultRpcEndpointIndex, blockExplorerUrls, defaultBlockExplorerUrlIndex } = urls;
  return { rpcEndpoints, defaultRpcEndpointIndex, blockExplorerUrls, defaultBlockExplorerUrlIndex };
}

export const defaultEndpointOf = (form: NetworkUrls) => form.rpcEndpoints[form.defaultRpcEndpointIndex] as FormEndpoint;
export const defaultExplorerOf = (form: NetworkUrls) => form.blockExplorerUrls[form.defaultBlockExplorerUrlIndex ?? -1];

/** The new endpoint becomes the default. */
export function appendRpcItemToFormState(form: NetworkForm, url: string, name: string): NetworkForm {
  const rpcEndpoints = [...form.rpcEndpoints, { type: RpcEndpointType.Custom, url, ...(name && { name }) }];
  return { ...form, rpcEndpoints, defaultRpcEndpointIndex: rpcEndpoints.length - 1 };
}

/** The new explorer becomes the default. */
export function appendBlockExplorerItemToFormState(form: NetworkForm, url: string): NetworkForm {
  const blockExplorerUrls = [...form.blockExplorerUrls, url];
  return { ...form, blockExplorerUrls, defaultBlockExplorerUrlIndex: blockExplorerUrls.length - 1 };
}

/** `index` must not be the default endpoint, which stays the default. */
export function withoutEndpoint(form: NetworkForm, index: number): NetworkForm {
  const rpcEndpoints = form.rpcEndpoints.filter((_, other) => other !== index);
  return { ...form, rpcEndpoints, defaultRpcEndpointIndex: rpcEndpoints.indexOf(defaultEndpointOf(form)) };
}

/** `index` must not be the default explorer, which stays the default. */
export function withoutExplorer(form: NetworkForm, index: number): NetworkForm {
  const blockExplorerUrls = form.blockExplorerUrls.filter((_, other) => other !== index);
  const defaultIndex = blockExplorerUrls.indexOf(defaultExplorerOf(form) ?? '');
  return { ...form, blockExplorerUrls, defaultBlockExplorerUrlIndex: defaultIndex < 0 ? undefined : defaultIndex };
}
