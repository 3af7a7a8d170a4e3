import type { StyleProp, ViewStyle } from 'react-native';
import { glyphs } from '../../icons/glyphs';

export type IconName = keyof typeof glyphs;
export const IconName = Object.fromEntries(Object.keys(glyphs).map((name) => [name, name])) as {
  [Name in IconName]: Name;
};

export const IconSize = { Xs: 'xs', Sm: 'sm', Md: 'md', Lg: 'lg', Xl: 'xl' } as const;
export type IconSize = (typeof IconSize)[keyof typeof IconSize];

/** Each value is a key of the theme's colours. */
export const IconColor = {
  IconDefault: 'icon-default',
  IconAlternative: 'icon-alternative',
  IconMuted: 'icon-muted',
  PrimaryDefault: 'primary-default',
  PrimaryInverse: 'primary-inverse',
  SuccessDefault: 'success-default',
  WarningDefault: 'warning-default',
  ErrorDefault: 'error-default',
  InfoDefault: 'info-default',
} as const;
export type IconColor = (typeof IconColor)[keyof typeof IconColor];

export type IconProps = {
  name: IconName;
  size?: IconSize;
  color?: IconColor;
  /** A text colour class such as "text-error-default" colours the icon too. */
  twClassName?: string;
  style?: StyleProp<ViewStyle & { color?: string }>;
  testID?: string;
  /** Read out by screen readers. Without it the icon is decoration and is skipped. */
  accessibilityLabel?: string;
};
