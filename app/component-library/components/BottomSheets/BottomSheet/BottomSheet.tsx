import { BottomSheet as DrawnSheet } from '@nembra/design-system';
import { NavigationContext } from '@react-navigation/native';
import { type Ref, useContext, useRef } from 'react';
import { View } from 'react-native';
import { AppLogger } from '~/util/logger';
import type { BottomSheetProps, BottomSheetRef } from './types';

/** A sheet from below. As a rule it is a screen of its own, which is left when the sheet has closed. */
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
    // A screen that was opened over the sheet in the meantime must not be closed in its place.
    if (navigation?.isFocused()) navigation.goBack();
    else AppLogger.log('[BottomSheet] navigation.goBack skipped (screen not focused)');
  };

  return (
    <DrawnSheet {...props} ref={ref} goBack={shouldNavigateBack ? goBack : undefined}>
      {style ? <View style={[{ flexShrink: 1 }, style]}>{children}</View> : children}
    </DrawnSheet>
  );
}
