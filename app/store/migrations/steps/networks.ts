import {
  BlockExplorerUrl,
  BuiltInNetworkName,
  ChainId,
  getNodaraNetworkConfiguration,
  getStoredNodaraUrl,
  NetworksTicker,
} from '@nembra/network-controller';
import { isHex, isRecord, isSameHex, type NetworkConfiguration, RpcEndpointType } from '@nembra/primitives';
import { buildSettings, FAILOVER_URLS } from '~/platform/build-settings';
import { recordAt, recordsOf, report, type StepContext, type Stored } from './defineMigration';

/** A network in the former format, in which a chain had a single endpoint. */
type StoredNetwork = {
  type: RpcEndpointType;
  /** The id of the network and of its client. */
  id: string;
  chainId: string;
  ticker: string;
  nickname: string;
  rpcUrl: string;
  rpcPrefs?: { blockExplorerUrl?: string };
};

const { Mainnet, Sepolia, TivraSepolia, TivraMainnet } = BuiltInNetworkName;
const BUILT_IN_NODARA_NETWORKS = [
  [Mainnet, 'Ethereum Mainnet'],
  [Sepolia, 'Sepolia'],
  [TivraSepolia, 'Tivra Sepolia'],
  [TivraMainnet, 'Tivra Mainnet'],
] as const;

/** Puts the networks that the node provider served before those that the user had added. */
export function addBuiltInNodaraNetworks(networks: StoredNetwork[]): StoredNetwork[] {
  const builtIn = BUILT_IN_NODARA_NETWORKS.map(
    ([id, nickname]): StoredNetwork => ({
      type: RpcEndpointType.Nodara,
      id,
      chainId: ChainId[id],
      ticker: NetworksTicker[id],
      nickname,
      rpcUrl: getNodaraNetworkConfiguration(id, buildSettings.nodeUrlForm).rpcEndpoints[0]!.url,
      rpcPrefs: { blockExplorerUrl: BlockExplorerUrl[id] },
    }),
  );
  return [...builtIn, ...networks];
}

/** Groups the networks by chain, the format of all later versions. */
export function groupNetworksByChain({ bg }: StepContext): void {
  const controller = recordAt(bg, 'NetworkController');
  if (!controller || isRecord(controller.networkConfigurationsByChainId)) return;
  const byChainId: Record<string, NetworkConfiguration> = {};
  for (const network of addBuiltInNodaraNetworks(readAddedNetworks(controller))) {
    const { type, id, chainId, ticker, nickname, rpcUrl, rpcPrefs } = network;
    if (!isHex(chainId)) continue;
    byChainId[chainId] ??= {
      chainId,
      name: nickname,
      nativeCurrency: ticker,
      rpcEndpoints: [],
      defaultRpcEndpointIndex: 0,
      blockExplorerUrls: [],
    };
    const configuration = byChainId[chainId];
    const twin = configuration.rpcEndpoints.find(({ url }) => url === rpcUrl);
    const isSelected = controller.selectedNetworkClientId === id;
    // Merge two entries with the same endpoint.
    if (twin && isSelected) controller.selectedNetworkClientId = twin.networkClientId;
    if (!twin) configuration.rpcEndpoints.push({ type, url: rpcUrl, networkClientId: id, name: nickname });
    if (isSelected) {
      configuration.defaultRpcEndpointIndex = configuration.rpcEndpoints.findIndex(({ url }) => url === rpcUrl);
    }
    const explorer = rpcPrefs?.blockExplorerUrl;
    if (explorer && !configuration.blockExplorerUrls.includes(explorer)) configuration.blockExplorerUrls.push(explorer);
    if (configuration.blockExplorerUrls.length > 0) configuration.defaultBlockExplorerUrlIndex = 0;
  }
  controller.networkConfigurationsByChainId = byChainId;
  delete controller.networkConfigurations;
}

/** Selects an existing network client: that of the former provider, else that of Ethereum. */
export function selectNetworkClient({ bg }: StepContext): void {
  const controller = recordAt(bg, 'NetworkController');
  if (!controller) return;
  const clients = listClients(controller);
  const provider = recordAt(controller, 'providerConfig');
  const wanted = provider ? findClientOfProvider(clients, provider) : undefined;
  const present = clients.find(({ id }) => id === controller.selectedNetworkClientId);
  controller.selectedNetworkClientId = (wanted ?? present)?.id ?? Mainnet;
}

type Client = Pick<StoredNetwork, 'id' | 'chainId' | 'rpcUrl'>;

function listClients(controller: Stored): Client[] {
  const { networkConfigurationsByChainId: byChainId } = controller;
  if (!isRecord(byChainId)) return addBuiltInNodaraNetworks(readAddedNetworks(controller));
  return recordsOf(byChainId).flatMap(([chainId, { rpcEndpoints }]) =>
    recordsOf(rpcEndpoints).map(([, { networkClientId, url }]) => ({
      id: String(networkClientId),
      chainId,
      rpcUrl: String(url),
    })),
  );
}

function findClientOfProvider(clients: Client[], provider: Stored): Client | undefined {
  const onChain = clients.filter(({ chainId }) => isSameHex(chainId, String(provider.chainId)));
  return (
    clients.find(({ id }) => id === provider.type || id === provider.id) ??
    onChain.find(({ rpcUrl }) => rpcUrl === provider.rpcUrl || rpcUrl === provider.rpcTarget) ??
    onChain[0]
  );
}

function readAddedNetworks({ networkConfigurations }: Stored): StoredNetwork[] {
  return recordsOf(networkConfigurations).flatMap(([id, { chainId, ticker, nickname, rpcUrl, rpcPrefs }]) => {
    if (typeof chainId !== 'string' || typeof rpcUrl !== 'string') return [];
    const explorer = isRecord(rpcPrefs) ? rpcPrefs.blockExplorerUrl : undefined;
    const symbol = typeof ticker === 'string' && ticker !== '' ? ticker : 'ETH';
    return {
      type: RpcEndpointType.Custom,
      id,
      chainId,
      ticker: symbol,
      nickname: typeof nickname === 'string' && nickname !== '' ? nickname : symbol,
      rpcUrl,
      ...(typeof explorer === 'string' && { rpcPrefs: { blockExplorerUrl: explorer } }),
    };
  });
}

type NewNetwork = Pick<NetworkConfiguration, 'chainId' | 'name' | 'nativeCurrency'> & {
  blockExplorerUrl: string;
  /** The node provider's name for the network, which is also the id of its client. */
  client: string;
};

/**
 * Gives existing wallets a network that has become a built-in one. A wallet to which the user had added it keeps its
 * own. Pass literal values, because those in the tables of networks may change later.
 */
export function addNewNetwork({ bg }: StepContext, { blockExplorerUrl, client, ...network }: NewNetwork): void {
  const networks = recordAt(bg, 'NetworkController', 'networkConfigurationsByChainId');
  if (!networks || networks[network.chainId]) return;
  const url = getStoredNodaraUrl(buildSettings.nodeUrlForm, client);
  networks[network.chainId] = {
    ...network,
    blockExplorerUrls: [blockExplorerUrl],
    defaultBlockExplorerUrlIndex: 0,
    rpcEndpoints: [{ type: RpcEndpointType.Nodara, url, networkClientId: client }],
    defaultRpcEndpointIndex: 0,
  } satisfies NetworkConfiguration;
}

/** Adds the build's failover URL to a built-in network's default endpoint. Repeated calls change nothing more. */
export function addFailoverUrlToNetworkConfiguration(
  root: unknown,
  chainId: string,
  version: number,
  networkName: string,
  setting: keyof typeof FAILOVER_URLS,
): unknown {
  const url = FAILOVER_URLS[setting];
  const configuration = recordAt(
    root,
    'engine',
    'backgroundState',
    'NetworkController',
    'networkConfigurationsByChainId',
    chainId,
  );
  // Skip networks that the user has removed.
  if (!url || !configuration) return root;
  const endpoint = recordsOf(configuration.rpcEndpoints).find(([, { type }]) => type === RpcEndpointType.Nodara)?.[1];
  if (!endpoint) return root;
  const { failoverUrls = [] } = endpoint;
  if (!Array.isArray(failoverUrls))
    report(`Migration ${version}: Invalid ${networkName} failover URLs: '${typeof failoverUrls}'`);
  else if (!failoverUrls.includes(url)) endpoint.failoverUrls = [...failoverUrls, url];
  return root;
}
