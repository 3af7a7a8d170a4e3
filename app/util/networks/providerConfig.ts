/*
 * Flattens a network configuration and one of its RPC endpoints into a small record, finds a
 * display name for such a record, and merges EVM and non-EVM configurations into one map. The
 * naming relies on how the record was built: a nickname is set for custom endpoints alone, so
 * other records are named by chain id or type. The merge stands apart from both, and nothing here
 * keeps state.
 */
import {
  type CaipChainId,
  CHAIN_IDS,
  type Hex,
  type NetworkConfiguration,
  type RpcEndpoint,
  RpcEndpointType,
  toEvmCaipChainId,
} from '@nembra/primitives';
import { RPC } from '~/constants/network';
import { getNetworkByType, NetworkList } from './NetworkList';

/** The compact description of a network. */
export type ProviderConfig = {
  chainId: Hex;
  ticker: string;
  rpcPrefs: { blockExplorerUrl?: string };
  /** A built-in network type, or `rpc`. */
  type: string;
  // Set for custom endpoints only.
  id?: string;
  nickname?: string;
  rpcUrl?: string;
};

export function createProviderConfig(configuration: NetworkConfiguration, endpoint: RpcEndpoint): ProviderConfig {
  const { chainId, name, nativeCurrency, blockExplorerUrls, defaultBlockExplorerUrlIndex = 0 } = configuration;
  // An empty list or an index outside it gives undefined, and the record then gets an empty
  // `rpcPrefs`.
  const blockExplorerUrl = blockExplorerUrls[defaultBlockExplorerUrlIndex];
  const isCustom = endpoint.type === RpcEndpointType.Custom;
  return {
    chainId,
    ticker: nativeCurrency,
    rpcPrefs: blockExplorerUrl ? { blockExplorerUrl } : {},
    type: isCustom ? RPC : endpoint.networkClientId,
    ...(isCustom && { id: endpoint.networkClientId, nickname: name, rpcUrl: endpoint.url }),
  };
}

export function getNetworkNameFromProviderConfig({
  nickname,
  chainId,
  type,
}: Pick<ProviderConfig, 'nickname' | 'chainId' | 'type'>): string {
  // The nickname goes first, so a custom endpoint on Ethereum shows the configuration's own name
  // and not the fixed one below.
  if (nickname) return nickname;
  if (chainId === CHAIN_IDS.MAINNET) return 'Ethereum Main Network';
  if (chainId === CHAIN_IDS.TIVRA_MAINNET) return 'Tivra Main Network';
  return (getNetworkByType(type) ?? NetworkList[RPC]).name;
}

/** All networks by CAIP-2 chain id, EVM networks first. */
export function getNetworkConfigurationsByCaipChainId<Evm extends object, NonEvm extends object = never>(
  evmConfigurations: Readonly<Record<Hex, Evm>>,
  nonEvmConfigurations: Readonly<Record<CaipChainId, NonEvm>> = {},
): Record<CaipChainId, (Evm | NonEvm) & { caipChainId: CaipChainId }> {
  const entries: [CaipChainId, Evm | NonEvm][] = [
    ...Object.entries(evmConfigurations).map(([chainId, configuration]): [CaipChainId, Evm] => [
      toEvmCaipChainId(chainId as Hex),
      configuration,
    ]),
    ...(Object.entries(nonEvmConfigurations) as [CaipChainId, NonEvm][]),
  ];
  // The id is written after the spread and so wins over a field of the same name. Each
  // configuration is copied, which leaves the arguments unchanged.
  return Object.fromEntries(
    entries.map(([caipChainId, configuration]) => [caipChainId, { ...configuration, caipChainId }]),
  );
}
