/*
 * Defines the sizes and props of an icon button, whose accessibility label is required because no
 * text names it.
 */
import type { StyleProp, ViewStyle } from 'react-native';
import type { IconColor, IconName } from '../../Icons/Icon/types';

/** Width and height in points, as a string. */
export const ButtonIconSizes = { Xs: '20', Sm: '24', Md: '32', Lg: '40' } as const;
export type ButtonIconSizes = (typeof ButtonIconSizes)[keyof typeof ButtonIconSizes];

export type ButtonIconProps = {
  iconName: IconName;
  /**
   * `string & {}` accepts any colour string while editors still suggest the `IconColor` names.
   */
  iconColor?: IconColor | (string & {});
  onPress?: () => void;
  onPressIn?: () => void;
  size?: ButtonIconSizes;
  isDisabled?: boolean;
  accessibilityLabel: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};
