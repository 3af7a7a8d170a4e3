/*
 * Shows one account group, looked up in the store by the groupId route parameter, as an avatar and
 * heading followed by rows that lead to other screens. The outer component owns the frame and the
 * lookup, and GroupFacts reads the rest once a group exists. The first account of the group stands
 * for the whole group: its address is displayed, and AccountRows gets it to decide which key
 * actions to offer. That account is passed through useHeldAccount first, so the rows that need a
 * keyring disappear as soon as its keys do. Opening the address list is timed by a trace that the
 * list itself ends.
 */
import { type AccountGroupObject, getWalletIdFromAccountGroup } from '@nembra/account-tree-controller';
import {
  AvatarAccount,
  ButtonIcon,
  Screen,
  SectionDivider,
  Text,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { getAvatarAccountVariant } from '~/component-library/components/Avatars/getAvatarAccountVariant';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import {
  selectAccountGroupById,
  selectIconSeedAddressByAccountGroupId,
  selectInternalAccountsOfGroup,
  selectWalletById,
} from '~/selectors/accountTreeController';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { selectShowTestNetworks } from '~/selectors/preferencesController';
import { selectAvatarAccountType } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import { endTrace, TraceName, TraceOperation, trace } from '~/util/trace';
import { listGroupAddresses } from '../addresses/listGroupAddresses';
import { createAddressListNavigationDetails } from '../addresses/navigationDetails';
import { AddressListViewedSource } from '../analytics';
import { AccountDetailsIds as ids } from '../testIds';
import { AccountRows } from './AccountRows';
import { DetailsRow } from './DetailsRow';
import { useHeldAccount } from './useKeyringId';

const { MULTICHAIN_ACCOUNTS } = RouteNames;

/** The details of an account group: one name for its addresses on all networks. */
export function AccountGroupDetails() {
  const { navigate, goBack } = useNavigation<NavigationReference>();
  const { groupId } = useParams<{ groupId: string }>();
  // When no group matches the id, the frame with its back button still renders and the body stays
  // empty, so the user can leave the screen.
  const group = useSelector((state: RootState) => selectAccountGroupById(state, groupId));
  return (
    <Screen
      testID={ids.ACCOUNT_DETAILS_CONTAINER}
      onBack={goBack}
      backButtonProps={{ testID: ids.BACK_BUTTON }}
      headerEndAccessory={
        <ButtonIcon
          iconName="Info"
          accessibilityLabel={strings('multichain_accounts.intro.title')}
          onPress={() => navigate(MULTICHAIN_ACCOUNTS.INTRO)}
        />
      }
    >
      {group ? <GroupFacts group={group} /> : null}
    </Screen>
  );
}

/**
 * Kept apart from the screen so that its hooks run with a group that is known to exist. Hooks
 * can't be called conditionally, so they couldn't sit behind the check in the parent.
 */
function GroupFacts({ group }: { group: AccountGroupObject }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { id: groupId, metadata } = group;
  // This selector and the next one return a lookup function, which is then called with the id. An
  // id without a wallet gives a falsy result, and the wallet row below is left out.
  const wallet = useSelector(selectWalletById)(getWalletIdFromAccountGroup(groupId));
  const accounts = useSelector(selectInternalAccountsOfGroup)(groupId);
  // An empty group has no first account, so the id is undefined here and the hook accepts that.
  // The check for a keyring matters because AccountRows calls useKeyringId, which throws when it
  // finds no keyring for the account.
  const account = useHeldAccount(accounts[0]?.id);
  const networks = useSelector(selectNetworkConfigurationsByCaipChainId);
  // Passed to listGroupAddresses with the accounts and networks. The networks row displays the
  // length of that result, so its number counts listed addresses and not configured networks.
  const showsTestNetworks = useSelector(selectShowTestNetworks);
  const iconSeedAddress = useSelector(selectIconSeedAddressByAccountGroupId(groupId));
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));

  // Opens the address list and measures how long it takes to appear. The trace starts before the
  // navigation, and its end is handed over as onLoad for the list to call.
  function showAddresses(): void {
    const name = TraceName.ShowAccountAddressList;
    trace({ name, op: TraceOperation.AccountUi, tags: { screen: 'account.details' } });
    const onLoad = () => endTrace({ name });
    // A group named Savings gives the translated word for addresses followed by " / Savings".
    const title = `${strings('multichain_accounts.address_list.addresses')} / ${metadata.name}`;
    try {
      navigate(
        ...createAddressListNavigationDetails({
          groupId,
          title,
          source: AddressListViewedSource.ACCOUNT_DETAILS,
          onLoad,
        }),
      );
    } catch (error) {
      // If building the route or navigating throws, the list can't report that it loaded, so the
      // trace is ended here. The error is then passed on unchanged.
      onLoad();
      throw error;
    }
  }

  return (
    <>
      <View style={tw('flex-row items-center gap-4 pb-6')}>
        <AvatarAccount
          testID={ids.ACCOUNT_GROUP_DETAILS_AVATAR}
          address={iconSeedAddress}
          variant={variant}
          size="xl"
        />
        <Text variant={TextVariant.PageHeading} accessibilityRole="header" numberOfLines={4} twClassName="flex-1">
          {metadata.name}
        </Text>
      </View>
      <DetailsRow
        testID={ids.ACCOUNT_NAME_LINK}
        label={strings('account_details.name')}
        value={metadata.name}
        onPress={() => navigate(MULTICHAIN_ACCOUNTS.EDIT_ACCOUNT_NAME, { groupId })}
      />
      <DetailsRow
        testID={ids.NETWORKS_LINK}
        label={strings('networks.title')}
        value={String(listGroupAddresses({ accounts, networks, showsTestNetworks }).length)}
        onPress={showAddresses}
      />
      {account ? (
        <DetailsRow
          testID={ids.ACCOUNT_ADDRESS_LINK}
          label={strings('account_details.address')}
          value={renderShortAddress(account.address)}
          isAddress
          onPress={() => navigate(MULTICHAIN_ACCOUNTS.ACCOUNT_DETAILS, { accountId: account.id, groupId })}
        />
      ) : null}
      {wallet ? (
        <DetailsRow
          testID={ids.WALLET_NAME_LINK}
          label={strings('account_details.wallet')}
          value={wallet.metadata.name}
          onPress={() => navigate(MULTICHAIN_ACCOUNTS.WALLET_DETAILS, { walletId: wallet.id })}
        />
      ) : null}
      <SectionDivider />
      {account ? <AccountRows account={account} groupId={groupId} /> : null}
    </>
  );
}
