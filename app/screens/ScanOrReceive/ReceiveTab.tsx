import { Screen, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import {
  AddressSelector,
  createShareAddressQRNavigationDetails,
  listGroupAddresses,
  MultichainAddressRowsList,
} from '~/screens/Accounts';
import { TabSwitchRoom } from '~/screens/QRScanner';
import {
  selectAccountGroupById,
  selectInternalAccountsOfGroup,
  selectSelectedAccountGroupId,
} from '~/selectors/accountTreeController';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { selectShowTestNetworks } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';

/** The scanner's second tab: an account's addresses as QR codes, one for each network. */
export function ReceiveTab() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const [groupId, setGroupId] = useState(useSelector(selectSelectedAccountGroupId));
  const group = useSelector((state: RootState) => selectAccountGroupById(state, groupId));
  const accountsOf = useSelector(selectInternalAccountsOfGroup);
  const networks = useSelector(selectNetworkConfigurationsByCaipChainId);
  const showsTestNetworks = useSelector(selectShowTestNetworks);
  if (!group) return <Screen onClose={goBack} />;

  const showCode = ({ chainId }: { chainId: string }) => {
    // The QR code screen belongs to the navigator below the scanner.
    goBack();
    NavigationHolder.navigation?.navigate(...createShareAddressQRNavigationDetails({ groupId: group.id, chainId }));
  };

  return (
    <Screen onClose={goBack} isScrollable={false} hasGutter={false}>
      <TabSwitchRoom />
      <View style={tw('px-6 pb-6')}>
        <AddressSelector accountGroup={group} onSelectAccount={({ id }) => setGroupId(id)} />
      </View>
      <MultichainAddressRowsList
        addresses={listGroupAddresses({ accounts: accountsOf(group.id), networks, showsTestNetworks })}
        onShowQrCode={showCode}
      />
    </Screen>
  );
}
