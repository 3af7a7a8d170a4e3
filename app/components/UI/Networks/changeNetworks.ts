import type { UpdateNetworkFields } from '@nembra/network-controller';
import { CHAIN_IDS, type Hex, type NetworkConfiguration } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { onSetRpcTarget } from '~/core/Networks';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { removeItemFromChainIdList } from '~/util/metrics';
import { getGlobalChainId, isTestNet } from '~/util/networks';
import { getTokenNetworkFilterAfterNetworkDelete } from './tokenNetworkFilter';

export const MAIN_CHAIN_IDS: readonly string[] = [CHAIN_IDS.MAINNET, CHAIN_IDS.TIVRA_MAINNET, '0x8f'];

export const canDeleteNetwork = (chainId: Hex) => !MAIN_CHAIN_IDS.includes(chainId) && !isTestNet(chainId);

/** Makes a network the active one. If it was hidden, the wallet shows only this network. */
export async function activateNetwork(configuration: NetworkConfiguration): Promise<void> {
  const { NetworkEnablementController } = EngineHolder.context;
  if (!NetworkEnablementController.isNetworkEnabled(configuration.chainId)) {
    NetworkEnablementController.enableNetwork(configuration.chainId);
  }
  await onSetRpcTarget(configuration);
}

/**
 * Saves changes to a network. If it is active, the wallet moves to its new default endpoint without waiting for an
 * answer.
 */
export async function changeNetwork(chainId: Hex, changes: Partial<UpdateNetworkFields>): Promise<void> {
  const { NetworkController } = EngineHolder.context;
  const stored = NetworkController.getNetworkConfigurationByChainId(chainId);
  if (!stored) throw new Error(`No network is configured for chain '${chainId}'`);
  const changed = await NetworkController.updateNetwork(chainId, { ...stored, ...changes });
  const defaultId = NetworkController.findNetworkClientIdByChainId(chainId);
  if (getGlobalChainId() === chainId && NetworkController.state.selectedNetworkClientId !== defaultId) {
    onSetRpcTarget(changed).catch(reportFailedSwitch);
  }
}

/** Throws for the active network, and then changes nothing. */
export function removeNetwork(chainId: Hex): void {
  const { NetworkController, PreferencesController } = EngineHolder.context;
  NetworkController.removeNetwork(chainId);
  analytics.identify(removeItemFromChainIdList(chainId));
  const { tokenNetworkFilter } = PreferencesController.state;
  PreferencesController.setTokenNetworkFilter(
    getTokenNetworkFilterAfterNetworkDelete({ tokenNetworkFilter, chainId, selectedChainId: getGlobalChainId() }),
  );
}

export function reportFailedSwitch(error: unknown): void {
  AppLogger.error(error, 'The network could not be switched');
  showAlert({ title: strings('networks.switch_failed') });
}
