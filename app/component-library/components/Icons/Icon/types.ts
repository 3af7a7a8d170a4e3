import { IconName as DrawnIconName } from '@nembra/design-system';
import type { StyleProp, ViewStyle } from 'react-native';

/** Width and height in points, as a string. */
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
  /** A semantic colour or any colour value. */
  color?: IconColor | (string & {});
  style?: StyleProp<ViewStyle>;
  testID?: string;
  /** Read by screen readers. They skip an icon without a label. */
  accessibilityLabel?: string;
};
