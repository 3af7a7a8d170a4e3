import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export type BottomSheetProps = {
  children: ReactNode;
  /** True for a sheet that is its own screen, which closes with it. */
  shouldNavigateBack?: boolean;
  /** Called once for each close. */
  onClose?: (hasPendingAction?: boolean) => void;
  /** False if only the sheet's buttons may close it. */
  isInteractable?: boolean;
  /** For content that may be taller than the screen and does not scroll itself. */
  isScrollable?: boolean;
  /** The sheet's name for screen readers. */
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

export type BottomSheetRef = {
  onOpenBottomSheet(callback?: () => void): void;
  /** Closes the sheet, then runs the callback once. */
  onCloseBottomSheet(callback?: () => void): void;
};
