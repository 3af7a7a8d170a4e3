import { type NetworkConfiguration, toHex } from '@nembra/primitives';
import { networkSwitched, onboardNetworkAction } from '~/actions/networkOnboarded';
import { NODARA_PROJECT_ID } from '~/constants/network';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { toNetworkConfiguration } from '~/core/Networks';
import { ReduxService } from '~/core/redux/ReduxService';
import type { SafeChain } from '~/hooks/useSafeChains';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { addItemToChainIdList } from '~/util/metrics';
import { hostnameOf, isPrivateConnection, isPublicEndpointUrl } from '~/util/networks';
import { activateNetwork } from '../changeNetworks';
import type { NetworkToApprove } from './NetworkToApprove';

/** Stores the network. If the chain already exists, its endpoints stay and the proposed one is not added. */
export async function addNetworkWithoutSwitching(network: NetworkToApprove): Promise<NetworkConfiguration> {
  const { NetworkController } = EngineHolder.context;
  const { chainId, blockExplorerUrl } = network;
  const existing = NetworkController.getNetworkConfigurationByChainId(chainId);
  const traits = addItemToChainIdList(chainId);
  const stored = existing
    ? await NetworkController.updateNetwork(chainId, existing, {
        replacementSelectedRpcEndpointIndex: existing.defaultRpcEndpointIndex,
      })
    : NetworkController.addNetwork(toNetworkConfiguration({ ...network, rpcPrefs: { blockExplorerUrl } }));
  if (!existing) analytics.identify(traits);
  ReduxService.store.dispatch(onboardNetworkAction(chainId));
  return stored;
}

export async function switchToAddedNetwork(configuration: NetworkConfiguration, rpcUrl: string): Promise<void> {
  await activateNetwork(configuration);
  const url = new URL(rpcUrl);
  if (!isPrivateConnection(url.hostname)) url.protocol = 'https:';
  ReduxService.store.dispatch(networkSwitched({ networkUrl: url.href, networkStatus: true }));
}

export function trackPopularNetworkAdded({ chainId, ticker }: NetworkToApprove): void {
  const properties = { chain_id: chainId, source: 'Popular network list', symbol: ticker, rpc_url_index: 0 };
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.RPC_ADDED).addProperties(properties).build(),
  );
}

/** Tracks only chains on the public list, and of the endpoint only a public host name. */
export function trackCustomNetworkAdded(
  { chainId, rpcUrl }: Pick<NetworkToApprove, 'chainId' | 'rpcUrl'>,
  safeChains: readonly SafeChain[] | undefined,
): void {
  const safeChain = findSafeChain(safeChains, chainId);
  if (!safeChain) {
    AppLogger.log('Kestlytics - Unable to capture custom network');
    return;
  }
  const safeRPCUrl = isPublicEndpointUrl(rpcUrl, NODARA_PROJECT_ID) ? hostnameOf(rpcUrl) : undefined;
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.RPC_ADDED)
      .addProperties({
        chain_id: toHex(safeChain.chainId),
        source: { anonymous: true, value: 'Custom Network Added' },
        symbol: safeChain.nativeCurrency.symbol,
        rpc_url_index: 0,
      })
      .addSensitiveProperties({ rpcUrl: safeRPCUrl ?? 'custom' })
      .build(),
  );
}

export function findSafeChain(safeChains: readonly SafeChain[] | undefined, chainId: string | undefined) {
  return safeChains?.find((chain) => chain.chainId === Number(chainId));
}
