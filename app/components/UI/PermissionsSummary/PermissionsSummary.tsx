import { Icon, IconColor, type IconName, IconSize, ListItem, useTailwind } from '@nembra/design-system';
import { type ReactNode, useState } from 'react';
import { type ImageSourcePropType, View } from 'react-native';
import { useSelector } from 'react-redux';
import {
  type AvatarAccountType,
  type AvatarProps,
  AvatarSize,
  AvatarVariant,
} from '~/component-library/components/Avatars/Avatar';
import { AvatarStack } from '~/component-library/components/Avatars/AvatarStack';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { strings } from '~/locales/i18n';
import { selectAvatarAccountType } from '~/selectors/settings';
import { AccountsConnectedList, type SummaryAccount } from './AccountsConnectedList';
import { describeAccounts, describeNetworks } from './labels';
import {
  ConnectedAccountsSelectorsIDs,
  PermissionSummaryBottomSheetSelectorsIDs as ids,
  PermissionsSummarySelectorsIDs as tabIds,
} from './testIds';

export type SummaryNetwork = { name: string; imageSource?: ImageSourcePropType };

export type PermissionsSummaryProps = {
  /** The site already has these permissions; otherwise it requests them. */
  isConnected?: boolean;
  accounts: SummaryAccount[];
  networkAvatars: SummaryNetwork[];
  onEditAccounts?: () => void;
  onEditNetworks?: () => void;
  /** The request only switches the network. */
  isNetworkSwitch?: boolean;
};

/** What a site can see and do, in two tabs: permissions and accounts. */
export function PermissionsSummary({ isNetworkSwitch = false, ...props }: PermissionsSummaryProps) {
  const tw = useTailwind();
  const [tab, setTab] = useState(1);
  if (isNetworkSwitch) return <NetworkCard {...props} />;
  return (
    <View testID={ids.CONTAINER}>
      <TabsBar
        tabs={[
          { key: 'accounts', label: strings('multichain_accounts.accounts'), testID: tabIds.ACCOUNTS_TAB },
          { key: 'permissions', label: strings('accounts.permissions'), testID: tabIds.PERMISSIONS_TAB },
        ]}
        activeIndex={tab}
        onTabPress={setTab}
        style={tw('-mx-6')}
      />
      {/* Keeps the height of the permissions tab, so that the buttons do not move. */}
      <View style={tw('min-h-58 pt-2')}>
        {tab === 0 ? (
          <AccountsConnectedList accounts={props.accounts} onEdit={props.onEditAccounts} />
        ) : (
          <>
            <AccountCard {...props} />
            <NetworkCard {...props} />
            <ListItem
              startAccessory={<RowIcon name="Lock" />}
              title={strings('permissions.cannot_move_money')}
              description={strings('permissions.cannot_move_money_description')}
              titleProps={{ numberOfLines: 3 }}
              descriptionProps={{ numberOfLines: 2 }}
            />
          </>
        )}
      </View>
    </View>
  );
}

function AccountCard({ accounts, isConnected = false, onEditAccounts }: PermissionsSummaryProps) {
  const type = useSelector(selectAvatarAccountType) as AvatarAccountType;
  return (
    <Card
      iconName="Wallet"
      title={strings('permissions.see_your_accounts')}
      label={describeAccounts(accounts, isConnected)}
      labelTestID={ids.ACCOUNT_PERMISSION_CONTAINER}
      avatars={accounts.map(({ address }) => ({ variant: AvatarVariant.Account, accountAddress: address, type }))}
      onPress={onEditAccounts}
      testID={ConnectedAccountsSelectorsIDs.NAVIGATE_TO_EDIT_ACCOUNTS_PERMISSIONS_BUTTON}
    />
  );
}

function NetworkCard({ networkAvatars, isConnected = false, onEditNetworks }: PermissionsSummaryProps) {
  return (
    <Card
      iconName="Hierarchy"
      title={strings('permissions.use_your_networks')}
      label={describeNetworks(networkAvatars, isConnected)}
      labelTestID={ids.NETWORK_PERMISSIONS_CONTAINER}
      avatars={networkAvatars.map((network) => ({ variant: AvatarVariant.Network, ...network }))}
      onPress={onEditNetworks}
      testID={ConnectedAccountsSelectorsIDs.NAVIGATE_TO_EDIT_NETWORKS_PERMISSIONS_BUTTON}
    />
  );
}

type CardProps = {
  iconName: IconName;
  title: string;
  label: string;
  labelTestID: string;
  avatars: AvatarProps[];
  onPress?: () => void;
  testID: string;
};

function Card({ iconName, title, label, labelTestID, avatars, onPress, testID }: CardProps): ReactNode {
  const tw = useTailwind();
  return (
    <ListItem
      testID={testID}
      onPress={onPress}
      accessibilityLabel={`${title}, ${label}`}
      startAccessory={<RowIcon name={iconName} />}
      title={title}
      titleProps={{ numberOfLines: 3 }}
      description={label}
      descriptionProps={{ testID: labelTestID, numberOfLines: 2 }}
      endAccessory={
        <View style={tw('flex-row items-center gap-4')}>
          <AvatarStack avatarPropsList={avatars} size={AvatarSize.Sm} maxStackedAvatars={3} />
          {onPress ? <Icon name="Edit" color={IconColor.PrimaryDefault} size={IconSize.Md} /> : null}
        </View>
      }
    />
  );
}

const RowIcon = ({ name }: { name: IconName }) => <Icon name={name} color={IconColor.IconAlternative} />;
