/*
 * Draws the icon that belongs to a severity. The severity picks a name and a colour from one
 * table, and `Icon` draws the pair.
 */
import { Icon } from '../Icon/Icon';
import { IconColor, IconName, type IconProps } from '../Icon/types';

export const IconAlertSeverity = { Info: 'info', Success: 'success', Warning: 'warning', Danger: 'danger' } as const;
export type IconAlertSeverity = (typeof IconAlertSeverity)[keyof typeof IconAlertSeverity];

/**
 * The keys don't match the icon names: `warning` shows `IconName.Danger` and `danger` shows
 * `IconName.Error`. The `Record` type makes a new severity a type error until it has an entry
 * here.
 */
export const ICON_ALERT_SEVERITY_MAP: Record<IconAlertSeverity, { name: IconName; color: IconColor }> = {
  info: { name: IconName.Info, color: IconColor.PrimaryDefault },
  success: { name: IconName.Confirmation, color: IconColor.SuccessDefault },
  warning: { name: IconName.Danger, color: IconColor.WarningDefault },
  danger: { name: IconName.Error, color: IconColor.ErrorDefault },
};

export type IconAlertProps = Partial<IconProps> & { severity: IconAlertSeverity };

/** The icon of a severity, with a fixed name and colour. */
export function IconAlert({ severity, ...props }: IconAlertProps) {
  // The table's entry is spread last, so a `name` or `color` from the caller has no effect.
  return <Icon {...props} {...ICON_ALERT_SEVERITY_MAP[severity]} />;
}
IconAlert.displayName = 'IconAlert';
