import { useMemo } from 'react';
import {
  ONBOARDING_INTEREST_QUESTIONNAIRE_AB_KEY,
  ONBOARDING_INTEREST_QUESTIONNAIRE_AB_TEST_EXPOSURE_OPTIONS,
  ONBOARDING_INTEREST_QUESTIONNAIRE_VARIANTS,
} from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';

export function useOnboardingInterestQuestionnaireEligibility() {
  const { variant, variantName, isActive } = useABTest(
    ONBOARDING_INTEREST_QUESTIONNAIRE_AB_KEY,
    ONBOARDING_INTEREST_QUESTIONNAIRE_VARIANTS,
    ONBOARDING_INTEREST_QUESTIONNAIRE_AB_TEST_EXPOSURE_OPTIONS,
  );
  const { showQuestionnaire: shouldShowQuestionnaire } = variant;
  return useMemo(
    () => ({ shouldShowQuestionnaire, variantName, isActive }),
    [shouldShowQuestionnaire, variantName, isActive],
  );
}
