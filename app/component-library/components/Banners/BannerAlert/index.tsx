import { BannerAlert as DrawnBanner, BannerAlertSeverity as DrawnSeverity } from '@nembra/design-system';
import { BannerAction } from '../BannerBase';
import { type BannerAlertProps, BannerAlertSeverity } from '../types';

export { BannerAlertSeverity };
export const BANNERALERT_TEST_ID = 'banneralert';
export const DEFAULT_BANNERALERT_SEVERITY = BannerAlertSeverity.Info;

const DRAWN_SEVERITY: Record<BannerAlertSeverity, DrawnSeverity> = {
  Info: DrawnSeverity.Info,
  Success: DrawnSeverity.Success,
  Warning: DrawnSeverity.Warning,
  Error: DrawnSeverity.Danger,
};

/** A banner whose icon and colour show its severity. */
export function BannerAlert({
  severity = DEFAULT_BANNERALERT_SEVERITY,
  actionButtonProps,
  children,
  testID = BANNERALERT_TEST_ID,
  ...props
}: BannerAlertProps) {
  return (
    <DrawnBanner {...props} severity={DRAWN_SEVERITY[severity]} testID={testID}>
      {children}
      <BannerAction {...actionButtonProps} />
    </DrawnBanner>
  );
}
