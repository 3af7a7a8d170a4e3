/*
 * Holds the props that the selectable rows share, with or without a checkbox.
 */
import type { ReactNode } from 'react';
import type { AccessibilityRole, StyleProp, ViewStyle } from 'react-native';

/**
 * The values are the flexbox `alignItems` settings themselves, so a row passes them on without a
 * lookup.
 */
export const VerticalAlignment = { Top: 'flex-start', Center: 'center', Bottom: 'flex-end' } as const;
export type VerticalAlignment = (typeof VerticalAlignment)[keyof typeof VerticalAlignment];

export type ListItemSelectProps = {
  /** Usually the columns of the row. */
  children: ReactNode;
  isSelected?: boolean;
  isDisabled?: boolean;
  onPress?: () => void;
  onLongPress?: () => void;
  /** The space between the columns, in points. */
  gap?: number;
  verticalAlignment?: VerticalAlignment;
  accessible?: boolean;
  accessibilityRole?: AccessibilityRole;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};
