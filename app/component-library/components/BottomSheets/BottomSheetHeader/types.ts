import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export const BottomSheetHeaderVariant = { Display: 'Display', Compact: 'Compact' } as const;
export type BottomSheetHeaderVariant = (typeof BottomSheetHeaderVariant)[keyof typeof BottomSheetHeaderVariant];

export type BottomSheetHeaderProps = {
  /** The title. */
  children?: ReactNode;
  variant?: BottomSheetHeaderVariant;
  onBack?: () => void;
  onClose?: () => void;
  closeButtonProps?: { testID?: string };
  style?: StyleProp<ViewStyle>;
  testID?: string;
};
