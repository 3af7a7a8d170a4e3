import { Screen, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import {
  createShareAddressQRNavigationDetails,
  listGroupAddresses,
  MultichainAddressRowsList,
} from '~/screens/Accounts';
import {
  selectSelectedAccountGroup,
  selectSelectedAccountGroupInternalAccounts,
} from '~/selectors/accountTreeController';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { selectShowTestNetworks } from '~/selectors/preferencesController';
import { TabSwitchRoom } from './TabSwitch';

/** The scanner's other side: the selected account's own codes, one for each network. */
export function ReceiveTab() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const group = useSelector(selectSelectedAccountGroup);
  const accounts = useSelector(selectSelectedAccountGroupInternalAccounts);
  const networks = useSelector(selectNetworkConfigurationsByCaipChainId);
  const showsTestNetworks = useSelector(selectShowTestNetworks);
  if (!group) return <Screen onClose={goBack} />;

  const showCode = ({ chainId }: { chainId: string }) => {
    // The code's screen belongs to the navigator that lies below the scanner.
    goBack();
    NavigationHolder.navigation?.navigate(...createShareAddressQRNavigationDetails({ groupId: group.id, chainId }));
  };

  return (
    <Screen onClose={goBack} isScrollable={false} hasGutter={false}>
      <TabSwitchRoom />
      <View style={tw('px-6')}>
        <PageTitle title={group.metadata.name} />
      </View>
      <MultichainAddressRowsList
        addresses={listGroupAddresses({ accounts, networks, showsTestNetworks })}
        onShowQrCode={showCode}
      />
    </Screen>
  );
}
