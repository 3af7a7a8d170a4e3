import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { IconName } from '../../Icons/Icon/types';

export const ButtonVariants = { Primary: 'Primary', Secondary: 'Secondary', Link: 'Link' } as const;
export type ButtonVariants = (typeof ButtonVariants)[keyof typeof ButtonVariants];

/** The height in points, as text; `Auto` is as high as the content. */
export const ButtonSize = { Auto: 'auto', Sm: '32', Md: '40', Lg: '48' } as const;
export type ButtonSize = (typeof ButtonSize)[keyof typeof ButtonSize];

/** As wide as the content, or as the parent. */
export const ButtonWidthTypes = { Auto: 'auto', Full: 'full' } as const;
export type ButtonWidthTypes = (typeof ButtonWidthTypes)[keyof typeof ButtonWidthTypes];

/** Also the form in which banners, sheet footers and dialogs take their buttons. */
export type ButtonProps = {
  variant: ButtonVariants;
  label: ReactNode;
  onPress: () => void;
  size?: ButtonSize;
  /** Or a number of points. */
  width?: ButtonWidthTypes | number;
  startIconName?: IconName;
  endIconName?: IconName;
  isDanger?: boolean;
  isDisabled?: boolean;
  isInverse?: boolean;
  /** While the pressed action runs. */
  loading?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};
