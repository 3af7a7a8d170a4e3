import { getChainById } from '@nembra/activity-formatting';
import { isCaipChainId } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { selectNonEvmNetworkConfigurationsByChainId } from '~/selectors/multichainNetworkController';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';

/** Also works for networks that the wallet does not have, because a payment link can name any. */
export function selectNameOfAnyNetwork(state: RootState, chainId: string | undefined): string {
  const other = isCaipChainId(chainId) && selectNonEvmNetworkConfigurationsByChainId(state)[chainId];
  if (other) return other.name;
  const name = chainId && (selectNetworkConfigurationByChainId(state, chainId) ?? getChainById(Number(chainId)))?.name;
  return name || strings('network_information.unknown_network');
}
