import type { ReactElement, ReactNode } from 'react';
import type { ImageSourcePropType, StyleProp, ViewStyle } from 'react-native';
import type { AvatarAccountType } from '../Avatars/Avatar/types';
import type { ButtonProps } from '../Buttons/Button/types';
import type { IconColor, IconName } from '../Icons/Icon/types';

/** The kinds of elements at the start of a toast. */
export const ToastVariants = {
  Plain: 'Plain',
  Account: 'Account',
  Network: 'Network',
  App: 'App',
  Icon: 'Icon',
} as const;
export type ToastVariants = (typeof ToastVariants)[keyof typeof ToastVariants];

export const ButtonIconVariant = { Icon: 'Icon' } as const;
export type ButtonIconVariant = (typeof ButtonIconVariant)[keyof typeof ButtonIconVariant];

/** A part of the message. A label that is only a line break separates the title from the description. */
export type ToastLabel = { label: ReactNode; isBold?: boolean };

export type ToastOptions = {
  variant: ToastVariants;
  labelOptions: ToastLabel[];
  /** The toast stays until it is closed, swiped away or replaced. */
  hasNoTimeout?: boolean;
  closeButtonOptions?:
    | { variant: ButtonIconVariant; iconName: IconName; onPress: () => void; accessibilityLabel?: string }
    | {
        variant: ButtonProps['variant'];
        label: string;
        onPress: () => void;
        endIconName?: IconName;
        style?: StyleProp<ViewStyle>;
      };
  linkButtonOptions?: { label: string; onPress: () => void };
  descriptionOptions?: { description: ReactNode };
  /** Replaces the variant's element. */
  startAccessory?: ReactElement;
  hapticsType?: 'success' | 'error' | 'warning';
  accountAddress?: string;
  accountAvatarType?: AvatarAccountType;
  networkName?: string;
  networkImageSource?: ImageSourcePropType;
  appIconSource?: ImageSourcePropType;
  iconName?: IconName;
  iconColor?: IconColor | (string & {});
  /** "transparent" draws the icon without a disc. */
  backgroundColor?: string;
};

export type ToastRef = { showToast(options: ToastOptions): void; closeToast(): void };
