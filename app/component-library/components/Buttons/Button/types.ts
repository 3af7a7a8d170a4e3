import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { IconName } from '../../Icons/Icon/types';

export const ButtonVariants = { Primary: 'Primary', Secondary: 'Secondary', Link: 'Link' } as const;
export type ButtonVariants = (typeof ButtonVariants)[keyof typeof ButtonVariants];

/** The minimum height in points, as a string. `Auto` is as high as the content. */
export const ButtonSize = { Auto: 'auto', Sm: '36', Md: '48', Lg: '56' } as const;
export type ButtonSize = (typeof ButtonSize)[keyof typeof ButtonSize];

/** `Auto` is as wide as the content, `Full` as wide as the parent. */
export const ButtonWidthTypes = { Auto: 'auto', Full: 'full' } as const;
export type ButtonWidthTypes = (typeof ButtonWidthTypes)[keyof typeof ButtonWidthTypes];

export type ButtonBaseProps = {
  label: ReactNode;
  onPress: () => void;
  size?: ButtonSize;
  /** A number is a width in points. */
  width?: ButtonWidthTypes | number;
  startIconName?: IconName;
  endIconName?: IconName;
  isDanger?: boolean;
  isDisabled?: boolean;
  /** For a button on a coloured background. */
  isInverse?: boolean;
  /** Shows a spinner while the action runs. */
  loading?: boolean;
  /** Describes the button if its label does not. */
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** Banners, sheet footers and dialogs also take their buttons in this form. */
export type ButtonProps = ButtonBaseProps & { variant: ButtonVariants };
