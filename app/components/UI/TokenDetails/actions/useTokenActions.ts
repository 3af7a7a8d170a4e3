import { formatChainIdToCaip } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createShareAddressQRNavigationDetails } from '~/screens/Accounts';
import { InitSendLocation, useSendNavigation } from '~/screens/Send';
import { selectSelectedAccountGroupId, selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { selectIsOffline } from '~/selectors/connectivityController';
import type { TokenRecord } from '~/util/assets';
import type { TokenButton, TokenPage } from '../tables';
import { TokenDetailsAction } from '../tracking';

/** Opens the flows that buy, sell, send or receive the token. */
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

export function useSendButton({ token, balance, track }: TokenPage): TokenButton {
  const { onSend } = useTokenActions({ token });
  const isOffline = useSelector(selectIsOffline);
  const canSend = Number(balance.amount) > 0 && !isOffline && !token.isStaked;
  const send = () => {
    track(TokenDetailsAction.Send);
    onSend();
  };
  return { label: strings('asset_overview.send_button'), iconName: 'Send', onPress: canSend ? send : undefined };
}

export function useReceiveButton({ token, network, track }: TokenPage): TokenButton {
  const { onReceive } = useTokenActions({ token });
  // An imported account exists only on one kind of chain.
  const hasAddress = Boolean(useSelector(selectSelectedInternalAccountByScope)(formatChainIdToCaip(token.chainId)));
  const receive = () => {
    track(TokenDetailsAction.Receive);
    onReceive();
  };
  return {
    label: strings('asset_overview.receive_button'),
    iconName: 'Received',
    onPress: network.isInWallet && hasAddress ? receive : undefined,
  };
}
