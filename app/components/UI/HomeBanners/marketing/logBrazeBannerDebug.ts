import type { BannerRecord } from '~/core/Marketing';
import { isProduction } from '~/util/environment';
import { AppLogger } from '~/util/logger';
import { BANNER_PROPS, getRawStringProp } from './rawProps';

export function logBrazeBannerDebug(
  message: string,
  placementId: string,
  banner: BannerRecord | null,
  extra: object = {},
): void {
  if (isProduction()) return;
  AppLogger.log(`[BrazeBanner] ${message}`, {
    placementId,
    campaignName: getRawStringProp(banner, BANNER_PROPS.CAMPAIGN),
    variantName: getRawStringProp(banner, BANNER_PROPS.VARIANT),
    bannerPlacementId: banner?.placementId ?? null,
    isControl: banner?.isControl ?? null,
    isTestSend: banner?.isTestSend ?? null,
    hasBody: Boolean(getRawStringProp(banner, BANNER_PROPS.BODY)),
    ...extra,
  });
}
