import type { AccountGroupObject } from '@nembra/account-tree-controller';
import { BottomSheet, BottomSheetHeader, type BottomSheetRef, useTailwind } from '@nembra/design-system';
import { useIsFocused } from '@react-navigation/native';
import { useRef } from 'react';
import { Modal, useWindowDimensions, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { MultichainAccountSelectorList } from '../list/MultichainAccountSelectorList';
import { AccountListBottomSheetSelectorsIDs, ACCOUNT_SELECTOR_TEST_IDS as ids } from '../testIds';

export type AccountPickerSheetProps = {
  label: string;
  selectedAccountGroup: AccountGroupObject | undefined;
  onSelectAccount: (accountGroup: AccountGroupObject) => void;
  chainId?: string;
  onClose: () => void;
};

/** Lets the user pick an account in a sheet, without changing the wallet's selected account. */
export function AccountPickerSheet({
  label,
  selectedAccountGroup,
  onSelectAccount,
  chainId,
  onClose,
}: AccountPickerSheetProps) {
  const tw = useTailwind();
  const { height } = useWindowDimensions();
  const sheet = useRef<BottomSheetRef>(null);
  const close = () => sheet.current?.onCloseBottomSheet();
  // A modal has its own window, which would stay above the lock screen.
  const isFocused = useIsFocused();
  return (
    <Modal transparent visible={isFocused} onRequestClose={close} testID={ids.MODAL}>
      <GestureHandlerRootView style={tw('flex-1')}>
        <BottomSheet ref={sheet} testID={ids.BOTTOM_SHEET} onClose={onClose}>
          <BottomSheetHeader onClose={close}>{label}</BottomSheetHeader>
          <View
            style={{ height: height * 0.7, flexShrink: 1 }}
            testID={AccountListBottomSheetSelectorsIDs.ACCOUNT_LIST_ID}
          >
            <MultichainAccountSelectorList
              selectedAccountGroups={selectedAccountGroup ? [selectedAccountGroup] : []}
              onSelectAccount={(accountGroup) => {
                onSelectAccount(accountGroup);
                close();
              }}
              chainId={chainId}
              hideMenu
            />
          </View>
        </BottomSheet>
      </GestureHandlerRootView>
    </Modal>
  );
}
