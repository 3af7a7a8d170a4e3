import { formatChainIdToCaip } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createShareAddressQRNavigationDetails } from '~/screens/Accounts';
import { InitSendLocation, useSendNavigation } from '~/screens/Send';
import { selectSelectedAccountGroupId } from '~/selectors/accountTreeController';
import type { TokenRecord } from '~/util/assets';

/** The ways from a token into the flows that move it. */
export function useTokenActions({ token }: { token: TokenRecord }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { navigateToSendPage } = useSendNavigation();
  const groupId = useSelector(selectSelectedAccountGroupId);
  return {
    onSend: () => navigateToSendPage({ location: InitSendLocation.AssetOverview, asset: token }),
    onReceive() {
      const chainId = formatChainIdToCaip(token.chainId);
      if (groupId) navigate(...createShareAddressQRNavigationDetails({ groupId, chainId }));
    },
  };
}
