/*
 * Shows the menu of one account in a bottom sheet. The entries come from `ACCOUNT_GROUP_ACTIONS`,
 * filtered by whether they are offered for this account. A press closes the sheet and then runs
 * the entry's action with the account and the navigation.
 */
import { BottomSheet, BottomSheetHeader, type BottomSheetRef } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
// React Native's own ScrollView would lose its drag gesture to the sheet.
import { ScrollView } from 'react-native-gesture-handler';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectAccountGroupById } from '~/selectors/accountTreeController';
import type { RootState } from '~/store/types';
import { AccountAction } from './AccountAction';
import { ACCOUNT_GROUP_ACTIONS } from './accountActions';

export function MultichainAccountActions({ accountGroupId, onClose }: { accountGroupId: string; onClose: () => void }) {
  const navigation = useNavigation<NavigationReference>();
  // The header and the rows close the sheet through this ref and not by calling `onClose`
  // themselves, so the sheet can finish closing first.
  const sheet = useRef<BottomSheetRef>(null);
  // Read from the store by id, so a new name or a changed pin shows while the menu is open.
  const accountGroup = useSelector((state: RootState) => selectAccountGroupById(state, accountGroupId));
  // The id may match no account, for example after a removal. This return must stay below the
  // hooks, whose order may not change between renders.
  if (!accountGroup) return null;

  return (
    <BottomSheet ref={sheet} onClose={onClose} accessibilityLabel={accountGroup.metadata.name}>
      <BottomSheetHeader onClose={() => sheet.current?.onCloseBottomSheet()}>
        {accountGroup.metadata.name}
      </BottomSheetHeader>
      <ScrollView>
        {ACCOUNT_GROUP_ACTIONS.filter(({ isOffered }) => isOffered?.(accountGroup) ?? true).map(
          ({ testID, label, iconName, run }) => (
            <AccountAction
              key={testID}
              testID={testID}
              label={strings(label(accountGroup))}
              iconName={iconName}
              // The sheet closes first, so that it does not cover what the action changes or opens.
              onPress={() => sheet.current?.onCloseBottomSheet(() => run(accountGroup, navigation))}
              style={{ paddingVertical: 16, paddingHorizontal: 8 }}
            />
          ),
        )}
      </ScrollView>
    </BottomSheet>
  );
}
