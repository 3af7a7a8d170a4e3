import type { ReactNode } from 'react';
import type { IconName, IconProps } from '../Icon/types';
import type { TextProps } from '../Text/types';
import type { TouchableProps } from '../Touchable/Touchable';

export const ButtonBaseSize = { Sm: 'sm', Md: 'md', Lg: 'lg' } as const;
export type ButtonBaseSize = (typeof ButtonBaseSize)[keyof typeof ButtonBaseSize];
export const ButtonSize = ButtonBaseSize;
export type ButtonSize = ButtonBaseSize;

export const ButtonVariant = { Primary: 'primary', Secondary: 'secondary', Tertiary: 'tertiary' } as const;
export type ButtonVariant = (typeof ButtonVariant)[keyof typeof ButtonVariant];

export type ButtonColors = {
  fill: string;
  fillPressed: string;
  label: string;
  labelPressed?: string;
};

export type ButtonBaseProps = Omit<TouchableProps, 'children' | 'pressedStyle' | 'drawnSize'> & {
  children?: ReactNode;
  size?: ButtonBaseSize;
  colors?: ButtonColors;
  /** Shows a spinner and disables the button. */
  isLoading?: boolean;
  isFullWidth?: boolean;
  startIconName?: IconName;
  endIconName?: IconName;
  startAccessory?: ReactNode;
  endAccessory?: ReactNode;
  iconProps?: Partial<IconProps>;
  textProps?: Partial<TextProps>;
  twClassName?: string;
};

export type ButtonProps = Omit<ButtonBaseProps, 'colors'> & {
  variant?: ButtonVariant;
  /** For actions that cannot be undone. */
  isDanger?: boolean;
};
