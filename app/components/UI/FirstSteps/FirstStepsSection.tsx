import { useSelector } from 'react-redux';
import { type HomepageSectionProps, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { useEmptyHome } from '~/hooks/useEmptyHome';
import { selectShouldShowWalletHomeOnboardingSteps } from '~/selectors/onboarding';
import { WalletHomeOnboardingSteps } from './WalletHomeOnboardingSteps';

/** The first steps of a new wallet: all of its home while it holds nothing, and a card below its tokens afterwards. */
export function FirstStepsSection(section: HomepageSectionProps) {
  const isShown = useSelector(selectShouldShowWalletHomeOnboardingSteps);
  const isFirstPage = useEmptyHome() === 'first-step';
  return (
    <HomepageSectionWrapper
      {...section}
      enabled={isShown}
      // Its steps are reported one by one.
      viewed={false}
      isLoading={false}
      isEmpty={false}
      itemCount={1}
      analyticsName="onboarding_checklist"
    >
      {isShown ? <WalletHomeOnboardingSteps isFirstPage={isFirstPage} /> : null}
    </HomepageSectionWrapper>
  );
}
