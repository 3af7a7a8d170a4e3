import {
  Caip25CaveatType,
  type Caip25CaveatValue,
  Caip25EndowmentPermissionName,
  getPermittedEthChainIds,
} from '@nembra/caip25';
import { isMoxelId } from '@nembra/moxel-utils';
import type { Hex, NetworkConfiguration } from '@nembra/primitives';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { AnalyticsEventBuilder, type AnalyticsProperties, analytics as tracker } from '~/util/analytics';
import { getDecimalChainId, POPULAR_NETWORK_CHAIN_IDS } from '~/util/networks';
import type { ChainHooks } from '../types';

export type SwitchRequest = {
  origin: string;
  chainId: Hex;
  networkClientId: string;
  nativeCurrency?: string;
  rpcUrl?: string;
  analytics?: AnalyticsProperties;
  /** True only if the user has just accepted this very network for the origin. */
  autoApprove?: boolean;
  hooks: ChainHooks & { fromNetworkConfiguration?: NetworkConfiguration };
};

/**
 * Switches one origin to another network; other origins are not affected. Asks the user first if the origin may not
 * use the chain yet.
 */
export async function switchToNetwork({
  origin,
  chainId,
  networkClientId,
  nativeCurrency = 'ETH',
  rpcUrl,
  analytics,
  autoApprove = false,
  hooks,
}: SwitchRequest): Promise<void> {
  const caveat = hooks.getCaveat({ target: Caip25EndowmentPermissionName, caveatType: Caip25CaveatType });
  const permitted = caveat ? getPermittedEthChainIds(caveat.value as Caip25CaveatValue) : [];
  if (!permitted.includes(chainId)) {
    await hooks.requestPermittedChainsPermissionIncrementalForOrigin({
      chainId,
      autoApprove,
      metadata: rpcUrl === undefined ? {} : { rpcUrl },
    });
  }
  // The pending requests were made for the network that the origin is leaving. Those of a Moxel include its own dialogs,
  // in which the user may just have chosen the network.
  if (!isMoxelId(origin)) hooks.rejectApprovalRequestsForOrigin?.();
  EngineHolder.context.SelectedNetworkController.setNetworkClientIdForDomain(origin, networkClientId);
  const properties = {
    chain_id: getDecimalChainId(chainId),
    source: 'Custom Network API',
    symbol: nativeCurrency,
    ...(hooks.fromNetworkConfiguration && { from_network: hooks.fromNetworkConfiguration.chainId }),
    to_network: chainId,
    custom_network: !POPULAR_NETWORK_CHAIN_IDS.has(chainId),
    ...analytics,
  };
  tracker.trackEvent(
    AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.NETWORK_SWITCHED).addProperties(properties).build(),
  );
}
