import { BannerAlert } from '../BannerAlert';
import { BannerTip } from '../BannerTip';
import { type BannerProps, BannerVariant } from '../types';

export { BannerAlertSeverity, BannerTipLogoType, BannerVariant } from '../types';

/** A note in a page: an alert or a tip. */
export function Banner({ variant, ...props }: BannerProps) {
  switch (variant) {
    case BannerVariant.Alert:
      return <BannerAlert {...props} />;
    case BannerVariant.Tip:
      return <BannerTip {...props} />;
    default:
      throw new Error('Invalid Banner Variant');
  }
}
