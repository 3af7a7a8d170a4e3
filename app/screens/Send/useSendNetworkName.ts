import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { useSendContext } from './SendContext';

export function useSendNetworkName(): string {
  const chainId = useSendContext().asset?.chainId;
  const name = useSelector((state: RootState) => chainId && selectNetworkConfigurationByChainId(state, chainId)?.name);
  return name || strings('network_information.unknown_network');
}
