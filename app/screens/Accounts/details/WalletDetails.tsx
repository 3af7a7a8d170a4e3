/*
 * Shows one wallet: its name, its total balance, a way to reveal its recovery phrase, its account
 * groups and the actions to add an account or remove the wallet. The route gives the walletId, and
 * the wallet's entropy id decides whether the phrase can be revealed and takes part in the rule
 * for removal. Each group is drawn by AccountItem, which reads its own avatar address and leads to
 * the group's details. Balances are hidden in privacy mode.
 */
import type { AccountWalletObject } from '@nembra/account-tree-controller';
import {
  ActionListItem,
  AvatarAccount,
  ListItem,
  Screen,
  SectionDivider,
  SensitiveText,
  Text,
  TextColor,
  TextVariant,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { getAvatarAccountVariant } from '~/component-library/components/Avatars/getAvatarAccountVariant';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { createRevealCredentialNavDetails } from '~/screens/RevealCredential';
import { selectIconSeedAddressByAccountGroupId, selectWalletById } from '~/selectors/accountTreeController';
import { selectPrimaryHDKeyring } from '~/selectors/keyringController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { selectAvatarAccountType } from '~/selectors/settings';
import { useFormatters } from '~/util/intl';
import { useParams } from '~/util/navigation/navUtils';
import { AccountGroupBalance } from '../list/AccountGroupBalance';
import { AccountListFooter } from '../list/AccountListFooter';
import { AccountListHeader } from '../list/AccountListHeader';
import { selectWalletWorth } from '../list/selectWalletWorth';
import { WalletDetailsIds as ids } from '../testIds';
import { DetailsRow } from './DetailsRow';

const { MULTICHAIN_ACCOUNTS } = RouteNames;

/** The accounts of one recovery phrase, or of another source of keys. */
export function WalletDetails() {
  const { goBack } = useNavigation();
  // An unknown id, or a wallet that has just been removed from the store, leaves the frame with
  // its back button and an empty body.
  const wallet = useSelector(selectWalletById)(useParams<{ walletId: string }>().walletId);
  return (
    <Screen testID={ids.WALLET_DETAILS_CONTAINER} onBack={goBack} backButtonProps={{ testID: ids.BACK_BUTTON }}>
      {wallet ? <BaseWalletDetails wallet={wallet} /> : null}
    </Screen>
  );
}

/**
 * Split from the screen so that its hooks can rely on a wallet. The groups come as a record keyed
 * by id, and the list below follows the order of that record.
 */
function BaseWalletDetails({ wallet: { id: walletId, metadata, groups } }: { wallet: AccountWalletObject }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { formatCurrencyWithMinThreshold } = useFormatters();
  // selectWalletWorth builds a new selector on each call. The memo keeps one per wallet, so any
  // result it caches isn't thrown away on every render. While there is no worth, a blank is
  // rendered in its place, which keeps the line's height and stops the rows below from jumping.
  const worth = useSelector(useMemo(() => selectWalletWorth(walletId), [walletId]));
  const isHidden = useSelector(selectPrivacyMode);
  // Undefined for a wallet without an entropy source. Such a wallet gets neither the phrase row
  // nor the removal action.
  const keyringId = metadata.entropy?.id;
  // The first phrase can only be removed by resetting the whole wallet.
  const isPrimary = useSelector(selectPrimaryHDKeyring)?.metadata.id === keyringId;

  // The removal action needs both conditions. With keyrings A (primary) and B, the wallet of B can
  // be removed and the wallet of A can't. The test for a keyringId also covers the case in which
  // both ids are undefined and would compare as equal.
  return (
    <>
      <Text testID={ids.WALLET_NAME} variant={TextVariant.PageHeading} accessibilityRole="header">
        {metadata.name}
      </Text>
      <SensitiveText
        testID={ids.WALLET_BALANCE}
        isHidden={isHidden}
        color={TextColor.TextAlternative}
        twClassName="pb-4 pt-2"
      >
        {worth ? formatCurrencyWithMinThreshold(worth.totalBalanceInUserCurrency, worth.userCurrency) : ' '}
      </SensitiveText>
      {keyringId ? (
        <DetailsRow
          testID={ids.REVEAL_SRP_BUTTON}
          label={strings('account_details.recovery_phrase')}
          onPress={() => navigate(...createRevealCredentialNavDetails({ keyringId }))}
        />
      ) : null}
      <AccountListHeader title={strings('multichain_accounts.accounts')} />
      <View testID={ids.ACCOUNTS_LIST}>
        {Object.values(groups).map(({ id, metadata: { name } }) => (
          <AccountItem key={id} groupId={id} name={name} />
        ))}
      </View>
      <AccountListFooter walletId={walletId} testID={ids.ADD_ACCOUNT_BUTTON} />
      {keyringId && !isPrimary ? (
        <>
          <SectionDivider />
          <ActionListItem
            testID={ids.REMOVE_WALLET_BUTTON}
            isDanger
            label={strings('multichain_accounts.delete_wallet.title')}
            onPress={() => navigate(MULTICHAIN_ACCOUNTS.DELETE_WALLET, { walletId })}
          />
        </>
      ) : null}
    </>
  );
}

/**
 * A component of its own because each item calls hooks, which isn't allowed inside the map
 * callback: the number of calls would change with the number of groups.
 */
function AccountItem({ groupId, name }: { groupId: string; name: string }) {
  const { navigate } = useNavigation<NavigationReference>();
  const address = useSelector(selectIconSeedAddressByAccountGroupId(groupId));
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  // The pop option makes navigate return to a group details screen that is already in the stack,
  // with the new groupId, instead of putting another on top. Moving back and forth between a
  // wallet and its accounts therefore doesn't pile up screens.
  return (
    <ListItem
      testID={ids.ACCOUNT_ITEM}
      variant="one-line"
      avatar={<AvatarAccount address={address} variant={variant} />}
      title={name}
      value={<AccountGroupBalance groupId={groupId} />}
      onPress={() => navigate(MULTICHAIN_ACCOUNTS.ACCOUNT_GROUP_DETAILS, { groupId }, { pop: true })}
    />
  );
}
