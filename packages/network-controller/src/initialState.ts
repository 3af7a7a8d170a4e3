/*
 * Checks, corrects and repairs the stored networks, and holds the small lookups that this needs.
 * Repair works on data of unknown shape and drops or replaces what it cannot use, while validation
 * throws. Correction relies on what validation checks: there is at least one network, and each
 * default index refers to an endpoint. Client ids link the parts of the state, so all three steps
 * compare them across every network and not only within one.
 */
import { type Hex, isHex, type NetworkConfiguration, RpcEndpointType } from '@nembra/primitives';
import * as v from 'valibot';
import type { NetworkClientId, NetworkState } from './types';

type Configurations = NetworkState['networkConfigurationsByChainId'];

/** Throws at the first error that makes a state unusable. */
export function validateInitialState({ networkConfigurationsByChainId }: NetworkState): void {
  const entries = Object.entries(networkConfigurationsByChainId);
  if (entries.length === 0) {
    throw new Error('NetworkController state is invalid: `networkConfigurationsByChainId` cannot be empty');
  }
  for (const [key, configuration] of entries) {
    const { name, chainId } = configuration;
    // A network is looked up by its key, so a different chain id inside would give callers another
    // chain than they asked for.
    if (key !== chainId) {
      throw invalid(
        `Network configuration '${name}' is filed under '${key}' which does not match its \`chainId\` of '${chainId}'`,
      );
    }
    if (!hasValidBlockExplorerIndex(configuration)) {
      throw invalid(
        `Network configuration '${name}' has a \`defaultBlockExplorerUrlIndex\` that does not refer to an entry in \`blockExplorerUrls\``,
      );
    }
    if (!configuration.rpcEndpoints[configuration.defaultRpcEndpointIndex]) {
      throw invalid(
        `Network configuration '${name}' has a \`defaultRpcEndpointIndex\` that does not refer to an entry in \`rpcEndpoints\``,
      );
    }
  }
  // The metadata is stored by client id alone, so two endpoints with one id would share a status,
  // even on different chains.
  const ids = getAvailableNetworkClientIds(getNetworkConfigurations(networkConfigurationsByChainId));
  // Checked before the duplicates, since two endpoints without an id would otherwise be reported
  // as having the same one.
  if (ids.some((id) => !id)) throw invalid('Every RPC endpoint must have a `networkClientId`');
  if (new Set(ids).size !== ids.length) {
    throw invalid('Every RPC endpoint across all network configurations must have a unique `networkClientId`');
  }
}

/** Corrects invalid references in an otherwise valid state. */
export function correctInitialState(state: NetworkState, captureException?: (error: Error) => void): NetworkState {
  const configurations = getNetworkConfigurations(state.networkConfigurationsByChainId);
  const ids = new Set(getAvailableNetworkClientIds(configurations));
  let { selectedNetworkClientId } = state;
  if (!ids.has(selectedNetworkClientId)) {
    // The cast needs at least one network, which validateInitialState ensures. The list is sorted,
    // so the same state gives the same choice whatever the order of its keys.
    const [first] = configurations as [NetworkConfiguration];
    selectedNetworkClientId = getDefaultNetworkClientId(first);
    captureException?.(
      new Error(
        `\`selectedNetworkClientId\` '${state.selectedNetworkClientId}' does not refer to an RPC endpoint within a network configuration; correcting to '${selectedNetworkClientId}'`,
      ),
    );
  }
  const metadata = Object.entries(state.networksMetadata);
  // Metadata of an id without an endpoint would otherwise stay in the state after its network is
  // gone.
  const validMetadata = metadata.filter(([id]) => ids.has(id));
  if (validMetadata.length < metadata.length) {
    captureException?.(new Error('`networksMetadata` had invalid network client IDs, which have been removed'));
  }
  return { ...state, selectedNetworkClientId, networksMetadata: Object.fromEntries(validMetadata) };
}

const RpcEndpointSchema = v.looseObject({
  type: v.enum(RpcEndpointType),
  url: v.string(),
  networkClientId: v.pipe(v.string(), v.minLength(1)),
});
/**
 * The endpoints and both indexes are left unchecked here. One bad endpoint or index would
 * otherwise cost the user the whole network, though it can be repaired alone.
 */
const ConfigurationSchema = v.looseObject({
  chainId: v.custom<Hex>(isHex),
  name: v.string(),
  nativeCurrency: v.string(),
  blockExplorerUrls: v.array(v.string()),
  defaultBlockExplorerUrlIndex: v.optional(v.unknown()),
  rpcEndpoints: v.array(v.unknown()),
  defaultRpcEndpointIndex: v.unknown(),
});

/**
 * Repairs stored networks that the controller refuses: an invalid index becomes 0, a default network replaces one
 * that cannot be read, and any other unusable network is removed.
 */
export function repairNetworkConfigurations(stored: unknown, defaults: Configurations): Configurations {
  // Shared by all networks, so that an id is used once in the whole state. When two endpoints have
  // the same id, the first one read keeps it.
  const usedIds = new Set<NetworkClientId>();
  const entries = Object.entries(typeof stored === 'object' && stored ? stored : {});
  // Every stored network is read before any default is considered. A default could otherwise take
  // an id that a later stored network still uses.
  const readable = entries.map(([key, value]) => [key as Hex, repairConfiguration(key, value, usedIds)] as const);
  const repaired = readable.flatMap(([key, configuration]) => {
    const replacement = configuration ?? defaults[key];
    const isUsable =
      configuration ?? replacement?.rpcEndpoints.every((endpoint) => !usedIds.has(endpoint.networkClientId));
    return replacement && isUsable ? [[key, replacement] as const] : [];
  });
  // Input that is no object, or from which nothing could be saved, ends here with the defaults, so
  // the result is empty only if they are.
  return repaired.length > 0 ? Object.fromEntries(repaired) : defaults;
}

function repairConfiguration(
  key: string,
  value: unknown,
  usedIds: Set<NetworkClientId>,
): NetworkConfiguration | undefined {
  if (!v.is(ConfigurationSchema, value) || value.chainId !== key) return undefined;
  const rpcEndpoints = value.rpcEndpoints.filter((endpoint) => {
    if (!v.is(RpcEndpointSchema, endpoint) || usedIds.has(endpoint.networkClientId)) return false;
    usedIds.add(endpoint.networkClientId);
    return true;
  }) as NetworkConfiguration['rpcEndpoints'];
  // No id was added to the used ones in this case, so a default network with the same ids can
  // still take this place.
  if (rpcEndpoints.length === 0) return undefined;

  const defaultEndpoint = value.rpcEndpoints[value.defaultRpcEndpointIndex as number];
  // The filter keeps the same objects, so the default endpoint is found by identity at its new
  // position. With endpoints A, B and C and the index 2, removing B gives 1. If the default itself
  // was removed, indexOf gives -1, which becomes 0.
  const defaultRpcEndpointIndex = Math.max(0, rpcEndpoints.indexOf(defaultEndpoint as never));
  const { defaultBlockExplorerUrlIndex, ...rest } = value;
  const configuration = { ...rest, rpcEndpoints, defaultRpcEndpointIndex } as NetworkConfiguration;
  // The index was taken out above, because hasValidBlockExplorerIndex refuses a network that has
  // an index but no explorers.
  if (value.blockExplorerUrls.length === 0) return configuration;
  const index = defaultBlockExplorerUrlIndex as number;
  return { ...configuration, defaultBlockExplorerUrlIndex: value.blockExplorerUrls[index] === undefined ? 0 : index };
}

/** The configurations, sorted by their chain ids as strings. */
export function getNetworkConfigurations(configurationsByChainId: Configurations): NetworkConfiguration[] {
  // Object.values makes a new array, so sorting leaves the state as it is. As strings, '0x2105'
  // comes before '0x38', although its number is larger.
  return Object.values(configurationsByChainId).sort((left, right) => (left.chainId < right.chainId ? -1 : 1));
}

export function getAvailableNetworkClientIds(configurations: NetworkConfiguration[]): NetworkClientId[] {
  return configurations.flatMap(({ rpcEndpoints }) => rpcEndpoints.map(({ networkClientId }) => networkClientId));
}

export function getDefaultNetworkClientId({
  rpcEndpoints,
  defaultRpcEndpointIndex,
}: Pick<NetworkConfiguration, 'rpcEndpoints' | 'defaultRpcEndpointIndex'>): NetworkClientId {
  // The index was checked when the configuration was stored.
  return (rpcEndpoints[defaultRpcEndpointIndex] as NetworkConfiguration['rpcEndpoints'][number]).networkClientId;
}

/** The index must be set exactly when there are block explorers. */
export function hasValidBlockExplorerIndex({
  blockExplorerUrls,
  defaultBlockExplorerUrlIndex: index,
}: Pick<NetworkConfiguration, 'blockExplorerUrls' | 'defaultBlockExplorerUrlIndex'>): boolean {
  if (blockExplorerUrls.length === 0) return index === undefined;
  // Compared with undefined, since 0 is a valid index. One that is negative or too large finds no
  // URL and is refused.
  return index !== undefined && blockExplorerUrls[index] !== undefined;
}

function invalid(reason: string): Error {
  return new Error(`NetworkController state has invalid \`networkConfigurationsByChainId\`: ${reason}`);
}
