import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export type BottomSheetProps = {
  children: ReactNode;
  /** True for a sheet that is a screen of its own, which closes with it. */
  shouldNavigateBack?: boolean;
  /** Called once for each close. */
  onClose?: (hasPendingAction?: boolean) => void;
  /** False for a sheet that only its own buttons may close. */
  isInteractable?: boolean;
  /** For content without a list of its own, which may be taller than the screen. */
  isScrollable?: boolean;
  /** What a screen reader calls the sheet. */
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

export type BottomSheetRef = {
  onOpenBottomSheet(callback?: () => void): void;
  /** Closes the sheet, then runs the callback once. */
  onCloseBottomSheet(callback?: () => void): void;
};
