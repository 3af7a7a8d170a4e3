import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { IconName } from '../../Icons/Icon/types';

export const ButtonVariants = { Primary: 'Primary', Secondary: 'Secondary', Link: 'Link' } as const;
export type ButtonVariants = (typeof ButtonVariants)[keyof typeof ButtonVariants];

/** The least height in points, as text; `Auto` is as high as the content. */
export const ButtonSize = { Auto: 'auto', Sm: '36', Md: '48', Lg: '56' } as const;
export type ButtonSize = (typeof ButtonSize)[keyof typeof ButtonSize];

/** As wide as the content, or as the parent. */
export const ButtonWidthTypes = { Auto: 'auto', Full: 'full' } as const;
export type ButtonWidthTypes = (typeof ButtonWidthTypes)[keyof typeof ButtonWidthTypes];

export type ButtonBaseProps = {
  label: ReactNode;
  onPress: () => void;
  size?: ButtonSize;
  /** Or a number of points. */
  width?: ButtonWidthTypes | number;
  startIconName?: IconName;
  endIconName?: IconName;
  isDanger?: boolean;
  isDisabled?: boolean;
  /** For a button on a coloured ground. */
  isInverse?: boolean;
  /** While the pressed action runs. */
  loading?: boolean;
  /** What the button does, where its label does not say it. */
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** Also the form in which banners, sheet footers and dialogs take their buttons. */
export type ButtonProps = ButtonBaseProps & { variant: ButtonVariants };
