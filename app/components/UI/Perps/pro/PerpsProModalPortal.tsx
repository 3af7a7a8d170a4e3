import { useTailwind } from '@nembra/design-system';
import { useIsFocused } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { Modal, type ModalProps } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';

export const PERPS_PRO_MODAL_GESTURE_ROOT_TEST_ID = 'perps-pro-modal-gesture-root';

/** Renders a sheet over the whole screen while mounted, even from a narrow column. */
export function PerpsProModalPortal({
  children,
  onRequestClose,
  animationType = 'none',
}: Pick<ModalProps, 'onRequestClose' | 'animationType'> & { children: ReactNode }) {
  const tw = useTailwind();
  // A modal is a separate window and would stay above the lock screen.
  const isFocused = useIsFocused();
  return (
    <Modal
      transparent
      statusBarTranslucent
      visible={isFocused}
      animationType={animationType}
      onRequestClose={onRequestClose}
    >
      <GestureHandlerRootView style={tw('flex-1')} testID={PERPS_PRO_MODAL_GESTURE_ROOT_TEST_ID}>
        {children}
      </GestureHandlerRootView>
    </Modal>
  );
}
