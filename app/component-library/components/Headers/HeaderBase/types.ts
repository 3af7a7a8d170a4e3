/*
 * Defines the props of a header that can carry an accessory on either side of its title, and the
 * two variants it accepts.
 */
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export const HeaderBaseVariant = { Display: 'Display', Compact: 'Compact' } as const;
export type HeaderBaseVariant = (typeof HeaderBaseVariant)[keyof typeof HeaderBaseVariant];

export type HeaderBaseProps = {
  /** The title. */
  children?: ReactNode;
  variant?: HeaderBaseVariant;
  startAccessory?: ReactNode;
  endAccessory?: ReactNode;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};
