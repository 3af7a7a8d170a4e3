import { useSelector } from 'react-redux';
import type { HomepageSectionProps } from '~/components/UI/Homepage';
import { hasMarketing } from '~/core/Marketing';
import { useEmptyHome } from '~/hooks/useEmptyHome';
import { selectBrazeBannerHomeFlag, selectCarouselBannersFlag } from '~/selectors/featureFlagController/home';
import { selectShouldShowWalletHomeOnboardingSteps } from '~/selectors/onboarding';
import { ContentCarousel } from './carousel/ContentCarousel';
import { BrazeBanner } from './marketing/BrazeBanner';

export type GrowthBannerKind = 'braze' | 'carousel' | null;

export function useHomeGrowthBanner(): GrowthBannerKind {
  const hasBraze = useSelector(selectBrazeBannerHomeFlag);
  const hasCarousel = useSelector(selectCarouselBannersFlag);
  if (hasBraze) return 'braze';
  return hasCarousel ? 'carousel' : null;
}

/** Promotional banners on the home. Hidden while the wallet is empty or the first steps are not done. */
export function GrowthBannerSection(section: HomepageSectionProps) {
  const kind = useHomeGrowthBanner();
  const isEmpty = useEmptyHome() !== undefined;
  const isLed = useSelector(selectShouldShowWalletHomeOnboardingSteps);
  if (isLed || isEmpty) return null;
  if (kind === 'braze') return hasMarketing() ? <BrazeBanner section={section} /> : null;
  return kind === 'carousel' ? <ContentCarousel section={section} /> : null;
}
