import { BottomSheet, BottomSheetHeader, type BottomSheetRef, Button, useTailwind } from '@nembra/design-system';
import { type ReactNode, useRef } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { Checkbox } from '~/component-library/components/Form/Checkbox';
import { strings } from '~/locales/i18n';
import { NetworkConnectMultiSelectorSelectorsIDs } from './testIds';

export type SelectorSheetProps = {
  title: string;
  selectAllLabel: string;
  selectAllTestID: string;
  count: number;
  selectedCount: number;
  onToggleAll: () => void;
  /** Whether an empty selection can be confirmed. */
  allowsNone?: boolean;
  onConfirm: () => void;
  confirmTestID: string;
  onClose: () => void;
  testID: string;
  children: ReactNode;
};

/** A long list for selecting several entries, shown over the sheet that opened it. Closing it changes nothing. */
export function SelectorSheet({
  title,
  selectAllLabel,
  selectAllTestID,
  count,
  selectedCount,
  onToggleAll,
  allowsNone = false,
  onConfirm,
  confirmTestID,
  onClose,
  testID,
  children,
}: SelectorSheetProps) {
  const tw = useTailwind();
  const { height } = useWindowDimensions();
  const sheet = useRef<BottomSheetRef>(null);
  const close = () => sheet.current?.onCloseBottomSheet();
  return (
    <BottomSheet ref={sheet} onClose={onClose} accessibilityLabel={title} testID={testID}>
      <View style={{ height: height * 0.99, flexShrink: 1 }}>
        <BottomSheetHeader
          onBack={close}
          backButtonProps={{ testID: NetworkConnectMultiSelectorSelectorsIDs.BACK_BUTTON }}
        >
          {title}
        </BottomSheetHeader>
        {count > 1 ? (
          <View style={tw('px-6 py-3')}>
            <Checkbox
              label={selectAllLabel}
              accessibilityLabel={selectAllLabel}
              isChecked={selectedCount === count}
              isIndeterminate={selectedCount > 0 && selectedCount < count}
              onPress={onToggleAll}
              testID={selectAllTestID}
            />
          </View>
        ) : null}
        <View style={tw('flex-1')}>{children}</View>
        <View style={tw('px-6 pt-4')}>
          <Button
            isFullWidth
            isDisabled={selectedCount === 0 && !allowsNone}
            onPress={() => {
              onConfirm();
              close();
            }}
            testID={confirmTestID}
          >
            {strings('permissions.update')}
          </Button>
        </View>
      </View>
    </BottomSheet>
  );
}
