import type { AccountGroupObject } from '@nembra/account-tree-controller';
import {
  AvatarAccount,
  BottomSheet,
  BottomSheetHeader,
  type BottomSheetRef,
  FontWeight,
  Skeleton,
  Text,
  TextColor,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useIsFocused } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { Modal, useWindowDimensions, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectIconSeedAddressByAccountGroupId } from '~/selectors/accountTreeController';
import { selectAvatarAccountType } from '~/selectors/settings';
import { getAvatarAccountVariant } from '../list/getAvatarAccountVariant';
import { MultichainAccountSelectorList } from '../list/MultichainAccountSelectorList';
import { ACCOUNT_SELECTOR_TEST_IDS, AccountListBottomSheetSelectorsIDs } from '../testIds';

export { ACCOUNT_SELECTOR_TEST_IDS };

export type AccountSelectorProps = {
  label: string;
  selectedAccountGroup: AccountGroupObject | undefined;
  onSelectAccount: (accountGroup: AccountGroupObject) => void;
  chainId?: string;
};

/** A row that shows the chosen account and lets another one be chosen. */
export function AccountSelector({ label, selectedAccountGroup, onSelectAccount, chainId }: AccountSelectorProps) {
  const tw = useTailwind();
  const { height } = useWindowDimensions();
  const [isOpen, setIsOpen] = useState(false);
  // A modal is a window of its own: it would stay above the lock screen.
  const isFocused = useIsFocused();
  const sheet = useRef<BottomSheetRef>(null);
  const iconSeedAddress = useSelector(selectIconSeedAddressByAccountGroupId(selectedAccountGroup?.id));
  const avatarAccountType = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  const name = selectedAccountGroup?.metadata.name ?? '';

  return (
    <>
      <Touchable
        testID={ACCOUNT_SELECTOR_TEST_IDS.PILL}
        accessibilityLabel={`${label}: ${name}`}
        onPress={() => setIsOpen(true)}
        style={tw('flex-row items-center justify-between gap-4 rounded-lg px-2 py-3')}
        pressedStyle={tw('bg-muted')}
      >
        <Text color={TextColor.TextAlternative}>{label}</Text>
        <View style={tw('shrink flex-row items-center gap-2')}>
          <AvatarAccount address={iconSeedAddress} variant={avatarAccountType} size="md" />
          <Text fontWeight={FontWeight.Medium} numberOfLines={1} twClassName="shrink">
            {name}
          </Text>
        </View>
      </Touchable>
      <Modal
        transparent
        visible={isOpen && isFocused}
        onRequestClose={() => sheet.current?.onCloseBottomSheet()}
        testID={ACCOUNT_SELECTOR_TEST_IDS.MODAL}
      >
        <GestureHandlerRootView style={tw('flex-1')}>
          <BottomSheet ref={sheet} testID={ACCOUNT_SELECTOR_TEST_IDS.BOTTOM_SHEET} onClose={() => setIsOpen(false)}>
            <BottomSheetHeader onClose={() => sheet.current?.onCloseBottomSheet()}>{label}</BottomSheetHeader>
            <View style={{ height: height * 0.7 }} testID={AccountListBottomSheetSelectorsIDs.ACCOUNT_LIST_ID}>
              <MultichainAccountSelectorList
                selectedAccountGroups={selectedAccountGroup ? [selectedAccountGroup] : []}
                onSelectAccount={(accountGroup) => {
                  onSelectAccount(accountGroup);
                  sheet.current?.onCloseBottomSheet();
                }}
                chainId={chainId}
                hideMenu
              />
            </View>
          </BottomSheet>
        </GestureHandlerRootView>
      </Modal>
    </>
  );
}

/** Keeps the row's place while its screen loads. */
export function AccountSelectorSkeleton() {
  const tw = useTailwind();
  return (
    <View
      testID={ACCOUNT_SELECTOR_TEST_IDS.SKELETON}
      accessibilityLabel={strings('multichain_accounts.accounts')}
      style={tw('flex-row items-center justify-between px-2 py-3')}
    >
      <Skeleton height={18} width={60} />
      <View style={tw('flex-row items-center gap-2')}>
        <Skeleton height={32} width={32} twClassName="rounded-full" />
        <Skeleton height={18} width={120} />
      </View>
    </View>
  );
}
