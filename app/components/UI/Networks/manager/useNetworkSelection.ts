/*
 * Changes which networks the wallet shows and which one is active. Each selection first enables
 * the networks in the enablement controller, then stores a matching token filter, then calls
 * onDone, and last makes a network active, which may take a while. Choices among the popular
 * networks are also reported to analytics, whereas custom ones go straight to selectNetwork.
 */
import { type CaipChainId, CHAIN_IDS, getHexEvmChainId, isCaipChainId } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { onNonEvmNetworkChange, onSetRpcTarget } from '~/core/Networks';
import { strings } from '~/locales/i18n';
import { selectChainId, selectNetworkConfigurations } from '~/selectors/networkController';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { getDecimalChainId, POPULAR_NETWORK_CHAIN_IDS } from '~/util/networks';
import { reportFailedSwitch } from '../changeNetworks';
import { NetworkType, useUsableNetworks } from '../lists/useNetworksByNamespace';
import { enableAllNetworksFilter } from '../tokenNetworkFilter';

/**
 * Selects the networks that the wallet shows. `onDone` is called once the selection is stored, without waiting for a
 * network's answer.
 */
export function useNetworkSelection() {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const currentChainId = useSelector(selectChainId);
  const configurations: Record<string, { name: string } | undefined> = useSelector(selectNetworkConfigurations);
  const { networks, areAllNetworksSelected } = useUsableNetworks({ networkType: NetworkType.Popular });
  const allPopular = strings('networks.all_popular_networks');

  function reportSwitch(chainId: string, to: string | undefined): void {
    // Reads the values of the last render, so this still names the selection being left. If either
    // name is missing, no event is sent.
    const from = areAllNetworksSelected ? allPopular : configurations[currentChainId]?.name;
    if (!from || !to) return;
    const properties = { chain_id: getDecimalChainId(chainId), from_network: from, to_network: to };
    trackEvent(createEventBuilder(KestlyticsEvents.NETWORK_SWITCHED).addProperties(properties).build());
  }

  return {
    areAllNetworksSelected,
    selectCustomNetwork: selectNetwork,

    async selectPopularNetwork(caipChainId: CaipChainId, onDone: () => void): Promise<void> {
      if (isCaipChainId(caipChainId)) {
        const chainId = getHexEvmChainId(caipChainId) ?? caipChainId;
        // Leaving the selection of all networks counts as a switch even if the chosen chain was
        // already active. With just 0x1 shown, picking 0x1 again reports nothing.
        if (areAllNetworksSelected || chainId !== currentChainId) reportSwitch(chainId, configurations[chainId]?.name);
      } else {
        AppLogger.error(new Error(`Invalid CAIP chain ID: ${caipChainId}`));
      }
      await selectNetwork(caipChainId, onDone);
    },

    async selectAllPopularNetworks(onDone: () => void): Promise<void> {
      if (!areAllNetworksSelected) reportSwitch(currentChainId, allPopular);
      const { NetworkEnablementController, PreferencesController } = EngineHolder.context;
      NetworkEnablementController.enableAllPopularNetworks();
      // The filter is keyed by hex ID for EVM chains and by CAIP ID for others: eip155:137 becomes
      // 0x89.
      const byChainId = Object.fromEntries(networks.map(({ id }) => [getHexEvmChainId(id) ?? id, true]));
      PreferencesController.setTokenNetworkFilter(enableAllNetworksFilter(byChainId));
      onDone();
      // Users do not expect to pay on a network that is hidden.
      if (!POPULAR_NETWORK_CHAIN_IDS.has(currentChainId)) await makeActive(CHAIN_IDS.MAINNET).catch(reportFailedSwitch);
    },
  };
}

async function selectNetwork(caipChainId: CaipChainId, onDone: () => void): Promise<void> {
  try {
    const { NetworkEnablementController, PreferencesController } = EngineHolder.context;
    const chainId = getHexEvmChainId(caipChainId) ?? caipChainId;
    NetworkEnablementController.enableNetwork(chainId);
    PreferencesController.setTokenNetworkFilter({ [chainId]: true });
    // Runs before the await, so a slow endpoint does not hold the sheet open. If activation then
    // fails, the stored selection stays and the failure is reported.
    onDone();
    await makeActive(chainId);
  } catch (error) {
    reportFailedSwitch(error);
  }
}

/**
 * Accepts a hex or a CAIP chain ID. One without a hex form skips the lookup and takes the non-EVM
 * path.
 */
async function makeActive(chainId: string): Promise<void> {
  const hexChainId = getHexEvmChainId(chainId);
  const configuration =
    hexChainId && EngineHolder.context.NetworkController.getNetworkConfigurationByChainId(hexChainId);
  await (configuration ? onSetRpcTarget(configuration) : onNonEvmNetworkChange(chainId as CaipChainId));
}
