/*
 * Translates between the wallet's own permissions and networks and the chain lists that
 * WalletConnect sessions use. For a proposal, the chains it names are matched with the configured
 * networks and added to a permission. For a session, the permission stored under its channel is
 * turned into chains, methods, events and accounts. The lookups by CAIP chain ID pick a node's
 * client or check a switch of chain. Networks are read from the NetworkController at each call, so
 * a change of its state takes effect at once.
 */
import {
  type Caip25CaveatValue,
  getAccountNamespace,
  getAllScopesFromCaip25CaveatValue,
  setChainIdsInCaip25CaveatValue,
} from '@nembra/caip25';
import { type CaipChainId, type NetworkConfiguration, rpcErrors, toEvmCaipChainId } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { getPermittedAccounts, getPermittedCaipChainIds } from '~/core/Permissions';
import { findExistingNetwork } from '~/core/RPCMethods';

/** The methods that dapps send to the wallet. For reads they use their own nodes. */
export const EVM_APPROVED_METHODS: readonly string[] = Object.freeze([
  'eth_sendTransaction',
  'personal_sign',
  'eth_signTypedData',
  'eth_signTypedData_v3',
  'eth_signTypedData_v4',
  'eth_accounts',
  'eth_requestAccounts',
  'eth_chainId',
  'wallet_switchEthereumChain',
  'wallet_addEthereumChain',
  'wallet_watchAsset',
  'wallet_getPermissions',
  'wallet_requestPermissions',
  'wallet_revokePermissions',
  'wallet_getCapabilities',
  'wallet_sendCalls',
  'wallet_getCallsStatus',
]);

/** The events of every session. */
export const SESSION_EVENTS: readonly string[] = Object.freeze(['chainChanged', 'accountsChanged']);

export type SessionNamespaces = Record<
  string,
  { chains: string[]; methods: string[]; events: string[]; accounts: string[] }
>;

/**
 * Returns the accounts and networks that a session's permission allows. They are the same while the wallet is locked.
 */
export async function getScopedPermissions({ channelId }: { channelId: string }): Promise<SessionNamespaces> {
  // Only EVM chains are kept, because the result has a single `eip155` entry. Without such a chain
  // the result is an empty object, not an entry with empty lists.
  const chains = (await getPermittedCaipChainIds(channelId)).filter((chain) => chain.startsWith('eip155:'));
  if (chains.length === 0) return {};
  const addresses = getPermittedAccounts(channelId, { ignoreLock: true });
  if (!Array.isArray(addresses)) {
    throw rpcErrors.internal(
      'WalletConnect permissions are in an unexpected format: approved accounts must be an array.',
    );
  }
  // Each address is listed once per chain: `eip155:1` and `eip155:10` with two addresses give four
  // accounts, those of the first chain in front. The methods and events are copied, as the shared
  // lists are frozen.
  return {
    eip155: {
      chains,
      methods: [...EVM_APPROVED_METHODS],
      events: [...SESSION_EVENTS],
      accounts: chains.flatMap((chain) => addresses.map((address) => `${chain}:${address}`)),
    },
  };
}

type NamespaceNeeds = { chains?: string[]; methods?: string[]; events?: string[] };
export type SessionNeeds = {
  requiredNamespaces?: Record<string, NamespaceNeeds>;
  optionalNamespaces?: Record<string, NamespaceNeeds>;
};

/** Returns the chains of a proposal, including those that stand in place of a namespace ("eip155:1"). */
export function listProposedChains(needs: Record<string, NamespaceNeeds> | undefined): string[] {
  // A key with a colon is itself the chain, and its own `chains` are ignored. `{ 'eip155:1': {},
  // eip155: { chains: ['eip155:10'] } }` gives `['eip155:1', 'eip155:10']`. Duplicates are kept.
  return Object.entries(needs ?? {}).flatMap(([key, { chains = [] }]) => (key.includes(':') ? [key] : chains));
}

/** Returns the chains that a dapp requires, and those that are optional. */
export const listAllProposedChains = ({ requiredNamespaces, optionalNamespaces }: SessionNeeds): string[] => [
  ...listProposedChains(requiredNamespaces),
  ...listProposedChains(optionalNamespaces),
];

/**
 * Compares only the part of a key before the colon, so `eip155` and `eip155:1` both count as
 * `eip155`. The merge may overwrite values, but only the keys are read.
 */
export const doesProposalOrSessionIncludeNamespace = (
  { requiredNamespaces, optionalNamespaces }: SessionNeeds,
  namespace: string,
): boolean =>
  Object.keys({ ...requiredNamespaces, ...optionalNamespaces }).some((key) => key.split(':')[0] === namespace);

/** Adds the proposed chains that the wallet has to a permission, or the current one if there are none. */
export function enrichCaveatValueForEip155({
  proposal,
  caveatValue,
}: {
  proposal: SessionNeeds;
  caveatValue: Caip25CaveatValue;
}): Caip25CaveatValue {
  const { NetworkController } = EngineHolder.context;
  const { configuration } = NetworkController.getNetworkClientById(NetworkController.state.selectedNetworkClientId);
  return enrichCaveatValueForNamespace({
    proposal,
    caveatValue,
    namespace: 'eip155',
    supportedScopes: listSupportedScopes(),
    fallbackScope: toEvmCaipChainId(configuration.chainId),
  });
}

/**
 * Only adds to a permission: the scopes it already holds stay, even if the proposal does not name
 * them.
 */
export function enrichCaveatValueForNamespace({
  proposal,
  caveatValue,
  namespace,
  supportedScopes,
  fallbackScope,
}: {
  proposal: SessionNeeds;
  caveatValue: Caip25CaveatValue;
  namespace: string;
  supportedScopes: CaipChainId[];
  fallbackScope: CaipChainId;
}): Caip25CaveatValue {
  const proposed = listAllProposedChains(proposal);
  // Filtering the wallet's scopes instead of the proposed ones drops unknown chains and
  // duplicates. If the wallet has chains 1 and 137, and 137, 137 and 5 are proposed, one 137
  // remains.
  const chains = supportedScopes.filter((scope) => proposed.includes(scope));
  const held = getAllScopesFromCaip25CaveatValue(caveatValue);
  // The fallback needs both conditions: no proposed chain matched, and the permission has no scope
  // of this namespace yet. A permission that holds `eip155:1` is therefore not widened by a
  // proposal without a match.
  if (chains.length === 0 && !held.some((scope) => getAccountNamespace(scope) === namespace)) {
    chains.push(fallbackScope);
  }
  return setChainIdsInCaip25CaveatValue(caveatValue, [...new Set([...held, ...chains])]);
}

export const listSupportedScopes = (): CaipChainId[] =>
  Object.values(EngineHolder.context.NetworkController.state.networkConfigurationsByChainId).map(({ chainId }) =>
    toEvmCaipChainId(chainId),
  );

/** Returns the client of the node that the user has chosen for a chain. */
export function getNetworkClientIdForCaipChainId(caipChainId: string): string {
  const { chainId, rpcEndpoints, defaultRpcEndpointIndex } = findNetwork(caipChainId);
  if (rpcEndpoints.length === 0) throw new Error(`No RPC endpoints found for chain ID: ${chainId}`);
  // An index outside the list leads to the first endpoint. The list is not empty here, so the
  // final `{}` only satisfies the type checker.
  const { networkClientId } = rpcEndpoints[defaultRpcEndpointIndex] ?? rpcEndpoints[0] ?? {};
  if (!networkClientId) throw new Error(`No networkClientId found in RPC endpoint for chain ID: ${chainId}`);
  return networkClientId;
}

/**
 * A chain that the wallet does not have throws, so `allowed: false` always means a configured
 * network that the channel has no permission for.
 */
export async function hasPermissionsToSwitchChainRequest(caipChainId: string, channelId: string) {
  const hexChainIdString = findNetwork(caipChainId).chainId;
  const { networkConfigurationsByChainId } = EngineHolder.context.NetworkController.state;
  const existingNetwork = findExistingNetwork(hexChainIdString, networkConfigurationsByChainId);
  if (!existingNetwork) {
    throw rpcErrors.invalidParams('Invalid parameters: active chainId is different than the one provided.');
  }
  const permitted: string[] = await getPermittedCaipChainIds(channelId);
  return { allowed: permitted.includes(caipChainId), existingNetwork, hexChainIdString };
}

/**
 * Converts each configured chain ID to its CAIP form before comparing, so `eip155:137` finds the
 * network with `0x89`. Throws if there is none, and callers use the result without a check of
 * their own.
 */
function findNetwork(caipChainId: string): NetworkConfiguration {
  const { networkConfigurationsByChainId } = EngineHolder.context.NetworkController.state;
  const network = Object.values(networkConfigurationsByChainId).find(
    ({ chainId }) => toEvmCaipChainId(chainId) === caipChainId,
  );
  if (!network) throw new Error(`No network configuration found for CAIP chain ID: ${caipChainId}`);
  return network;
}
