import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { useMessenger } from '~/contexts/messengers';
import { defineAllowedRouteCapabilities } from '~/core/Engine';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import {
  selectNetworkConnectionBannerNetwork,
  selectNetworkConnectionBannerStatus,
} from '~/selectors/networkConnectionBanner';
import { reportFailedSwitch } from '../changeNetworks';

const SWITCH_TO_NODARA = 'NetworkConnectionBannerController:switchToDefaultNodaraRpcEndpoint';

export const ALLOWED_CAPABILITIES = defineAllowedRouteCapabilities({ actions: [SWITCH_TO_NODARA] });

export function useNetworkConnectionBanner() {
  const { navigate } = useNavigation<NavigationReference>();
  const messenger = useMessenger();
  const status = useSelector(selectNetworkConnectionBannerStatus);
  const network = useSelector(selectNetworkConnectionBannerNetwork);
  return {
    status,
    network,
    updateRpc: () => navigate('AddNetwork', { chainId: network?.chainId }),
    switchToNodara: () => network && messenger.call(SWITCH_TO_NODARA, network.chainId).catch(reportFailedSwitch),
  };
}
