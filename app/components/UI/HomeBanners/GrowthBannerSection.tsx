import { useSelector } from 'react-redux';
import type { HomepageSectionProps } from '~/components/UI/Homepage';
import { hasMarketing } from '~/core/Marketing';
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

/** What the makers of the app would like people to see. It waits until the first steps are done. */
export function GrowthBannerSection(section: HomepageSectionProps) {
  const kind = useHomeGrowthBanner();
  const isLed = useSelector(selectShouldShowWalletHomeOnboardingSteps);
  if (isLed) return null;
  if (kind === 'braze') return hasMarketing() ? <BrazeBanner section={section} /> : null;
  return kind === 'carousel' ? <ContentCarousel section={section} /> : null;
}
