import { useState } from 'react';
import { ConnectedAccountsSelectorsIDs } from '~/components/UI/PermissionsSummary/testIds';
import { strings } from '~/locales/i18n';
import { MultichainAccountSelectorList } from '~/screens/Accounts';
import { SelectorSheet } from './SelectorSheet';
import { ConnectAccountBottomSheetSelectorsIDs } from './testIds';
import { useConnectables } from './useConnectables';

type Props = {
  selectedIds: readonly string[];
  onConfirm: (groupIds: string[]) => void;
  onClose: () => void;
  allowsNone?: boolean;
};

export function AccountsSelector({ selectedIds, onConfirm, onClose, allowsNone }: Props) {
  const { groups } = useConnectables();
  const [chosenIds, setChosenIds] = useState(selectedIds);
  const chosen = groups.filter(({ id }) => chosenIds.includes(id));
  const toggle = (groupId: string) =>
    setChosenIds((ids) => (ids.includes(groupId) ? ids.filter((id) => id !== groupId) : [...ids, groupId]));
  return (
    <SelectorSheet
      title={strings('accounts.connect_multiple_accounts')}
      selectAllLabel={strings('accounts.select_all')}
      selectAllTestID={ConnectAccountBottomSheetSelectorsIDs.SELECT_ALL_BUTTON}
      count={groups.length}
      selectedCount={chosen.length}
      onToggleAll={() => setChosenIds(chosen.length === groups.length ? [] : groups.map(({ id }) => id))}
      allowsNone={allowsNone}
      onConfirm={() => onConfirm(chosen.map(({ id }) => id))}
      confirmTestID={ConnectAccountBottomSheetSelectorsIDs.SELECT_MULTI_BUTTON}
      onClose={onClose}
      testID={ConnectedAccountsSelectorsIDs.ACCOUNT_LIST_BOTTOM_SHEET}
    >
      <MultichainAccountSelectorList
        selectedAccountGroups={chosen}
        onSelectAccount={({ id }) => toggle(id)}
        showCheckbox
        showFooter={false}
        hideMenu
      />
    </SelectorSheet>
  );
}
