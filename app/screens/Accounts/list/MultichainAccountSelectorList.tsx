import type { AccountGroupObject } from '@nembra/account-tree-controller';
import { Skeleton, Text, TextColor, useTailwind } from '@nembra/design-system';
import { areAddressesEqual, EthScope } from '@nembra/primitives';
import { useCallback, useMemo, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { getAvatarAccountVariant } from '~/component-library/components/Avatars/getAvatarAccountVariant';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { type ListRenderItem, RecycledList } from '~/component-library/components/List/RecycledList';
import { strings } from '~/locales/i18n';
import { selectInternalAccountsById } from '~/selectors/accountsController';
import { selectAccountWallets } from '~/selectors/accountTreeController';
import { selectAvatarAccountType } from '~/selectors/settings';
import {
  MULTICHAIN_ACCOUNT_SELECTOR_EMPTY_STATE_TESTID,
  MULTICHAIN_ACCOUNT_SELECTOR_LIST_TESTID,
  MULTICHAIN_ACCOUNT_SELECTOR_LOADING_TESTID,
  MULTICHAIN_ACCOUNT_SELECTOR_SEARCH_INPUT_TESTID,
} from '../testIds';
import { AccountListCell } from './AccountListCell';
import { AccountListFooter } from './AccountListFooter';
import { AccountListHeader } from './AccountListHeader';
import { type AccountSelectorListItem, buildAccountList, keyExtractor } from './buildAccountList';
import { ExternalAccountCell } from './ExternalAccountCell';

const ROWS_ABOVE_SELECTED = 4;
/** How many rows are visible without scrolling. */
const FIRST_ROWS = 6;

export type MultichainAccountSelectorListProps = {
  selectedAccountGroups: readonly Pick<AccountGroupObject, 'id'>[];
  onSelectAccount: (accountGroup: AccountGroupObject) => void;
  /** The chain whose address each row shows. */
  chainId?: string;
  showCheckbox?: boolean;
  showFooter?: boolean;
  hideMenu?: boolean;
  onOpenMenu?: (accountGroup: AccountGroupObject) => void;
  selectedExternalAddress?: string;
  /** With it, the user can also type and choose an address outside the wallet. */
  onSelectExternalAccount?: (address: string) => void;
  onAccountCreated?: (accountGroupId: string) => void;
};

/** A searchable list of all accounts of all wallets. It opens scrolled to the selected one. */
export function MultichainAccountSelectorList({
  selectedAccountGroups,
  onSelectAccount,
  chainId = EthScope.Mainnet,
  showCheckbox = false,
  showFooter = true,
  hideMenu = false,
  onOpenMenu,
  selectedExternalAddress,
  onSelectExternalAccount,
  onAccountCreated,
}: MultichainAccountSelectorListProps) {
  const tw = useTailwind();
  const wallets = useSelector(selectAccountWallets);
  const accountsById = useSelector(selectInternalAccountsById);
  const avatarAccountType = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  const [query, setQuery] = useState('');
  const selectedIds = useMemo(() => new Set(selectedAccountGroups.map(({ id }) => id)), [selectedAccountGroups]);
  const hiddenTitle = strings('multichain_accounts.hidden_accounts');
  const allowsExternalAddress = onSelectExternalAccount !== undefined;
  const items = useMemo(
    () => buildAccountList({ wallets, accountsById, query, hiddenTitle, allowsExternalAddress }),
    [wallets, accountsById, query, hiddenTitle, allowsExternalAddress],
  );
  const selectedIndex = items.findIndex(
    (item) => item.type === 'cell' && item.data.id === selectedAccountGroups[0]?.id,
  );

  const renderItem: ListRenderItem<AccountSelectorListItem> = useCallback(
    ({ item }) => {
      switch (item.type) {
        case 'header':
          return (
            <AccountListHeader
              title={item.data.title}
              walletId={item.data.walletId}
              isAboveMenus={!hideMenu && onOpenMenu !== undefined}
            />
          );
        case 'cell':
          return (
            <AccountListCell
              accountGroup={item.data}
              avatarAccountType={avatarAccountType}
              isSelected={selectedIds.has(item.data.id)}
              onSelectAccount={onSelectAccount}
              showCheckbox={showCheckbox}
              chainId={chainId}
              onOpenMenu={hideMenu ? undefined : onOpenMenu}
            />
          );
        case 'external':
          return (
            <ExternalAccountCell
              address={item.data.address}
              chainId={chainId}
              isSelected={areAddressesEqual(selectedExternalAddress, item.data.address)}
              isDisabled={!item.data.isValid}
              onPress={() => onSelectExternalAccount?.(item.data.address)}
            />
          );
        case 'footer':
          return showFooter ? (
            <AccountListFooter
              key={item.data.walletId}
              walletId={item.data.walletId}
              onAccountCreated={onAccountCreated}
            />
          ) : null;
        default:
          return null;
      }
    },
    [
      avatarAccountType,
      selectedIds,
      onSelectAccount,
      showCheckbox,
      chainId,
      hideMenu,
      onOpenMenu,
      selectedExternalAddress,
      onSelectExternalAccount,
      showFooter,
      onAccountCreated,
    ],
  );

  if (wallets.length === 0) return <AccountListSkeleton />;
  return (
    <View style={tw('flex-1')}>
      <SearchTextField
        value={query}
        onChangeText={setQuery}
        placeholder={strings('multichain_accounts.search')}
        testID={MULTICHAIN_ACCOUNT_SELECTOR_SEARCH_INPUT_TESTID}
        twClassName="mx-6"
      />
      {items.length === 0 ? (
        <Text
          color={TextColor.TextAlternative}
          testID={MULTICHAIN_ACCOUNT_SELECTOR_EMPTY_STATE_TESTID}
          twClassName="px-6 pt-8"
        >
          {strings('multichain_accounts.no_accounts')}
        </Text>
      ) : (
        <RecycledList
          // The new key scrolls search results to the top, wherever the full list was scrolled to.
          key={query}
          data={items}
          renderItem={renderItem}
          keyExtractor={keyExtractor}
          // Read only at the first draw, which centres the selected account.
          initialScrollIndex={query || selectedIndex < FIRST_ROWS ? 0 : selectedIndex - ROWS_ABOVE_SELECTED}
          getItemType={({ type }) => type}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={{ paddingHorizontal: 24, paddingBottom: 24 }}
          testID={MULTICHAIN_ACCOUNT_SELECTOR_LIST_TESTID}
        />
      )}
    </View>
  );
}

function AccountListSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-6 px-6 pt-6')} testID={MULTICHAIN_ACCOUNT_SELECTOR_LOADING_TESTID}>
      {[1, 2, 3].map((row) => (
        <Skeleton key={row} height={40} width="100%" />
      ))}
    </View>
  );
}
