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

export const IconName = {
  Activity: 'Activity',
  Add: 'Add',
  AddSquare: 'AddSquare',
  Arrow2Right: 'Arrow2Right',
  ArrowDown: 'ArrowDown',
  ArrowLeft: 'ArrowLeft',
  ArrowRight: 'ArrowRight',
  ArrowUp: 'ArrowUp',
  Chart: 'Chart',
  Check: 'Check',
  CheckBold: 'CheckBold',
  CircleX: 'CircleX',
  Clock: 'Clock',
  Close: 'Close',
  Confirmation: 'Confirmation',
  Copy: 'Copy',
  CopySuccess: 'CopySuccess',
  Danger: 'Danger',
  Edit: 'Edit',
  Error: 'Error',
  Explore: 'Explore',
  Global: 'Global',
  Hardware: 'Hardware',
  Home: 'Home',
  Info: 'Info',
  Kusd: 'Kusd',
  MinusBold: 'MinusBold',
  MoneyBag: 'MoneyBag',
  MoreVertical: 'MoreVertical',
  NembraTuzoOutline: 'NembraTuzoOutline',
  Search: 'Search',
  Send: 'Send',
  Setting: 'Setting',
  SwapVertical: 'SwapVertical',
  Trash: 'Trash',
  TrendUp: 'TrendUp',
  Trophy: 'Trophy',
  UserCheck: 'UserCheck',
  VerifiedFilled: 'VerifiedFilled',
  Wallet: 'Wallet',
  Warning: 'Warning',
} as const;
export type IconName = (typeof IconName)[keyof typeof IconName];

export type IconProps = {
  name: IconName;
  size?: IconSize;
  /** A semantic colour, or any other, which is drawn as it is. */
  color?: IconColor | (string & {});
  style?: StyleProp<ViewStyle>;
  testID?: string;
};
