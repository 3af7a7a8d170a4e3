import {
  AvatarAccount,
  Button,
  CopyButton,
  FontFamily,
  ListItem,
  Screen,
  Text,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { renderShortAddress, toFormattedAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { clipboard } from '~/platform/clipboard';
import {
  AddressListViewedSource,
  createAccountSelectorNavDetails,
  createAddressListNavigationDetails,
  getAvatarAccountVariant,
  PickerAccount,
} from '~/screens/Accounts';
import { MenuButton } from '~/screens/Menu';
import {
  selectSelectedAccountGroup,
  selectSelectedAccountGroupInternalAccounts,
} from '~/selectors/accountTreeController';
import { selectAvatarAccountType } from '~/selectors/settings';

/** The selected account and its addresses. */
export function WalletView() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const accountGroup = useSelector(selectSelectedAccountGroup);
  const accounts = useSelector(selectSelectedAccountGroupInternalAccounts);
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  const addresses = [...new Set(accounts.map(({ address }) => toFormattedAddress(address)))];
  if (!accountGroup) return <Screen testID="wallet-screen" />;
  const { name } = accountGroup.metadata;

  return (
    <Screen
      testID="wallet-screen"
      header={
        <View style={tw('h-14 flex-row items-center gap-3 px-6')}>
          <AvatarAccount address={addresses[0] ?? ''} variant={variant} size="md" />
          <PickerAccount
            accountName={name}
            onPress={() => navigate(...createAccountSelectorNavDetails())}
            testID="account-picker"
            style={tw('shrink')}
          />
          <View style={tw('flex-1')} />
          <MenuButton />
        </View>
      }
      footer={
        <Button
          variant="secondary"
          isFullWidth
          onPress={() =>
            navigate(
              ...createAddressListNavigationDetails({
                groupId: accountGroup.id,
                title: name,
                source: AddressListViewedSource.RECEIVE_BUTTON,
              }),
            )
          }
        >
          {strings('wallet.all_addresses')}
        </Button>
      }
    >
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header" twClassName="pb-4">
        {strings('wallet.your_address')}
      </Text>
      {addresses.map((address) => (
        <ListItem
          key={address}
          title={renderShortAddress(address)}
          titleProps={{ fontFamily: FontFamily.Mono }}
          accessibilityLabel={address}
          endAccessory={
            <CopyButton
              copyText={address}
              onCopy={clipboard.write}
              accessibilityLabel={strings('multichain_accounts.copy_address')}
            />
          }
        />
      ))}
    </Screen>
  );
}
