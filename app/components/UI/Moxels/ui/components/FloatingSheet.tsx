import { BottomSheet, BottomSheetHeader, type BottomSheetRef, useTailwind } from '@nembra/design-system';
import { type ReactNode, useRef } from 'react';
import { Modal, useWindowDimensions } from 'react-native';
import { GestureHandlerRootView, ScrollView } from 'react-native-gesture-handler';
import { useSelector } from 'react-redux';
import { selectIsUnlocked } from '~/selectors/keyringController';

/** A sheet that opens above any parent: a page, another sheet, or part of a confirmation. */
export function FloatingSheet({
  title,
  onClose,
  children,
}: {
  title: string;
  onClose: () => void;
  children: (close: () => void) => ReactNode;
}) {
  const tw = useTailwind();
  const { height } = useWindowDimensions();
  const sheet = useRef<BottomSheetRef>(null);
  const close = () => sheet.current?.onCloseBottomSheet();
  // A modal is a separate window and would stay visible above the lock screen.
  const isUnlocked = useSelector(selectIsUnlocked);
  return (
    <Modal transparent visible={isUnlocked} onRequestClose={close}>
      <GestureHandlerRootView style={tw('flex-1')}>
        <BottomSheet ref={sheet} onClose={onClose} accessibilityLabel={title}>
          <BottomSheetHeader onClose={close}>{title}</BottomSheetHeader>
          <ScrollView style={{ minHeight: 200, maxHeight: height * 0.7 }} contentContainerStyle={tw('pb-4')}>
            {children(close)}
          </ScrollView>
        </BottomSheet>
      </GestureHandlerRootView>
    </Modal>
  );
}
