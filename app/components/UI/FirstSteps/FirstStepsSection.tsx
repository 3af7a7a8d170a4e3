import { useSelector } from 'react-redux';
import { type HomepageSectionProps, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { useEmptyHome } from '~/hooks/useEmptyHome';
import { useHoldings } from '~/hooks/useHoldings';
import { selectIsAtFirstOnboardingStep, selectShouldShowWalletHomeOnboardingSteps } from '~/selectors/onboarding';
import { WalletHomeOnboardingSteps } from './WalletHomeOnboardingSteps';

/**
 * The first steps of a new wallet: they fill the home while the wallet is empty, and are a card below the tokens
 * afterwards.
 */
export function FirstStepsSection(section: HomepageSectionProps) {
  const isLed = useSelector(selectShouldShowWalletHomeOnboardingSteps);
  const isAtFirst = useSelector(selectIsAtFirstOnboardingStep);
  // Until the balance is known, it is unclear whether the first step is already done.
  const isKnown = useHoldings().amounts === 'known';
  const isShown = isLed && (isKnown || !isAtFirst);
  const isFirstPage = useEmptyHome() === 'first-step';
  return (
    <HomepageSectionWrapper
      {...section}
      enabled={isShown}
      // Analytics reports each step instead.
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
