import { IconName as DrawnIconName } from '@nembra/design-system';
import type { StyleProp, ViewStyle } from 'react-native';

/** The side in points, as text. */
export const IconSize = { Xss: '10', Xs: '12', Sm: '16', Md: '20', Lg: '24', Xl: '32' } as const;
export type IconSize = (typeof IconSize)[keyof typeof IconSize];

export const IconColor = {
  Default: 'Default',
  Inverse: 'Inverse',
  Alternative: 'Alternative',
  Muted: 'Muted',
  Primary: 'Primary',
  Success: 'Success',
  Error: 'Error',
  Warning: 'Warning',
  Info: 'Info',
} as const;
export type IconColor = (typeof IconColor)[keyof typeof IconColor];

export const IconName = DrawnIconName;
export type IconName = DrawnIconName;

export type IconProps = {
  name: IconName;
  size?: IconSize;
  /** A semantic colour, or any other, which is drawn as it is. */
  color?: IconColor | (string & {});
  style?: StyleProp<ViewStyle>;
  testID?: string;
  /** What a screen reader says. Without it the icon is decoration and is passed over. */
  accessibilityLabel?: string;
};
