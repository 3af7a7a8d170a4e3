/*
 * Fills a general banner with an icon, an icon colour and a background that match a severity.
 * Three tables keyed by severity supply them, so a new severity needs an entry in each.
 */
import { BoxBackgroundColor } from '../Box/types';
import { Icon } from '../Icon/Icon';
import { IconColor, IconName, type IconProps, IconSize } from '../Icon/types';
import { BannerBase, type BannerBaseProps } from './BannerBase';

export const BannerAlertSeverity = {
  Neutral: 'neutral',
  Info: 'info',
  Success: 'success',
  Warning: 'warning',
  Danger: 'danger',
} as const;
export type BannerAlertSeverity = (typeof BannerAlertSeverity)[keyof typeof BannerAlertSeverity];

/**
 * Neutral and info share an icon, as do warning and danger; within each pair only the colours
 * differ.
 */
export const MAP_BANNER_ALERT_SEVERITY_ICON_NAME: Record<BannerAlertSeverity, IconName> = {
  neutral: IconName.Info,
  info: IconName.Info,
  success: IconName.Confirmation,
  warning: IconName.Danger,
  danger: IconName.Danger,
};

export const MAP_BANNER_ALERT_SEVERITY_ICON_COLOR: Record<BannerAlertSeverity, IconColor> = {
  neutral: IconColor.IconDefault,
  info: IconColor.PrimaryDefault,
  success: IconColor.SuccessDefault,
  warning: IconColor.WarningDefault,
  danger: IconColor.ErrorDefault,
};

export const MAP_BANNER_ALERT_SEVERITY_BACKGROUND_COLOR: Record<BannerAlertSeverity, BoxBackgroundColor> = {
  neutral: BoxBackgroundColor.BackgroundSection,
  info: BoxBackgroundColor.PrimaryMuted,
  success: BoxBackgroundColor.SuccessMuted,
  warning: BoxBackgroundColor.WarningMuted,
  danger: BoxBackgroundColor.ErrorMuted,
};

export type BannerAlertProps = BannerBaseProps & { severity?: BannerAlertSeverity; iconProps?: Partial<IconProps> };

/** A banner whose icon and colour show its severity. */
export function BannerAlert({ severity = BannerAlertSeverity.Info, iconProps, ...props }: BannerAlertProps) {
  // Only warning and danger get the `alert` role, which assistive technology treats as important;
  // the other severities set no role.
  const isGrave = severity === BannerAlertSeverity.Danger || severity === BannerAlertSeverity.Warning;
  // The caller's props come last, so a `startAccessory`, `backgroundColor` or `accessibilityRole`
  // among them replaces the one derived from the severity. With its own `startAccessory`,
  // `iconProps` has no effect.
  return (
    <BannerBase
      accessibilityRole={isGrave ? 'alert' : undefined}
      startAccessory={
        <Icon
          name={MAP_BANNER_ALERT_SEVERITY_ICON_NAME[severity]}
          color={MAP_BANNER_ALERT_SEVERITY_ICON_COLOR[severity]}
          size={IconSize.Lg}
          {...iconProps}
        />
      }
      backgroundColor={MAP_BANNER_ALERT_SEVERITY_BACKGROUND_COLOR[severity]}
      {...props}
    />
  );
}
