import { BottomSheet as DrawnSheet } from '@nembra/design-system';
import { NavigationContext } from '@react-navigation/native';
import { type Ref, useContext, useRef } from 'react';
import { View } from 'react-native';
import { AppLogger } from '~/util/logger';
import { useGoBackOnTop } from '../useGoBackOnTop';
import type { BottomSheetProps, BottomSheetRef } from './types';

/** A bottom sheet. By default it is its own screen, which is left when the sheet has closed. */
export function BottomSheet({
  ref,
  children,
  shouldNavigateBack = true,
  style,
  ...props
}: BottomSheetProps & { ref?: Ref<BottomSheetRef> }) {
  const navigation = useContext(NavigationContext);
  const hasNavigatedBack = useRef(false);

  const goBack = () => {
    if (hasNavigatedBack.current) {
      AppLogger.log('[BottomSheet] navigation.goBack skipped (duplicate close)');
      return;
    }
    hasNavigatedBack.current = true;
    navigation?.goBack();
  };
  const goBackOnTop = useGoBackOnTop(shouldNavigateBack ? goBack : undefined);

  return (
    <DrawnSheet {...props} ref={ref} goBack={goBackOnTop}>
      {style ? <View style={[{ flexShrink: 1 }, style]}>{children}</View> : children}
    </DrawnSheet>
  );
}
