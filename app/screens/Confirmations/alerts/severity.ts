/*
 * Maps an alert's severity to its look, once for banners and once as a set of colours and an icon.
 * Both functions test Danger, then Warning, and treat the rest as Info, so a new severity would
 * look like Info until it has a branch in each.
 */
import { BannerAlertSeverity, type IconColor, type IconName } from '@nembra/design-system';
import { Severity } from './types';

export function getBannerAlertSeverity(severity: Severity): BannerAlertSeverity {
  if (severity === Severity.Danger) return BannerAlertSeverity.Danger;
  return severity === Severity.Warning ? BannerAlertSeverity.Warning : BannerAlertSeverity.Info;
}

/** Colours are given as names of theme colours. */
export function getSeverityStyle(severity: Severity): { background: string; icon: IconColor; iconName: IconName } {
  if (severity === Severity.Danger) return { background: 'error-muted', icon: 'error-default', iconName: 'Danger' };
  if (severity === Severity.Warning)
    return { background: 'warning-muted', icon: 'warning-default', iconName: 'Danger' };
  return { background: 'background-default', icon: 'info-default', iconName: 'Info' };
}
