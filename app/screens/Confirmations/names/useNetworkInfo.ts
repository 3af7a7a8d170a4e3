import type { Hex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { getNetworkBadgeSource } from '~/util/assets';
import { getDecimalChainId } from '~/util/networks';

export function useNetworkInfo(chainId: Hex = '0x0') {
  const name = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, chainId)?.name);
  return {
    name: name ?? strings('confirm.unknown_network', { id: getDecimalChainId(chainId) }),
    src: getNetworkBadgeSource(chainId),
  };
}

export { getNetworkBadgeSource as NetworkBadgeSource };
