import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { ButtonProps } from '../Buttons/Button/types';

export const BannerAlertSeverity = { Info: 'Info', Success: 'Success', Warning: 'Warning', Error: 'Error' } as const;
export type BannerAlertSeverity = (typeof BannerAlertSeverity)[keyof typeof BannerAlertSeverity];

export const BannerTipLogoType = { Chat: 'Chat', Greeting: 'Greeting' } as const;
export type BannerTipLogoType = (typeof BannerTipLogoType)[keyof typeof BannerTipLogoType];

export const BannerVariant = { Alert: 'Alert', Tip: 'Tip' } as const;
export type BannerVariant = (typeof BannerVariant)[keyof typeof BannerVariant];

export type BannerBaseProps = {
  startAccessory?: ReactNode;
  title?: ReactNode;
  description?: ReactNode;
  actionButtonProps?: ButtonProps;
  /** Shows a close button. */
  onClose?: () => void;
  /** Shown below the texts. */
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

export type BannerAlertProps = Omit<BannerBaseProps, 'startAccessory'> & { severity?: BannerAlertSeverity };
export type BannerTipProps = Omit<BannerBaseProps, 'startAccessory'> & { logoType?: BannerTipLogoType };

export type BannerProps =
  | ({ variant: typeof BannerVariant.Alert } & BannerAlertProps)
  | ({ variant: typeof BannerVariant.Tip } & BannerTipProps);
