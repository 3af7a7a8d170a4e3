import { getChainById } from '@nembra/activity-formatting';
import { strings } from '~/locales/i18n';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';

/** Also of a network that the wallet does not have: a payment link can name any. */
export function selectNetworkName(state: RootState, chainId: string | undefined): string {
  const name = chainId && (selectNetworkConfigurationByChainId(state, chainId) ?? getChainById(Number(chainId)))?.name;
  return name || strings('network_information.unknown_network');
}
