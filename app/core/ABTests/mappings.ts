import { ONBOARDING_INTEREST_QUESTIONNAIRE_AB_TEST_ANALYTICS_MAPPING } from './tests/onboardingInterestQuestionnaire';
import { BUTTON_COLOR_AB_TEST_ANALYTICS_MAPPING } from './tests/perpsButtonColor';
import { TOP_TRADERS_BUY_ACTION_AB_TEST_ANALYTICS_MAPPING } from './tests/topTradersBuyAction';
import type { ABTestAnalyticsMapping } from './types';

/** One line for each test that events carry. */
export const AB_TEST_ANALYTICS_MAPPINGS: readonly ABTestAnalyticsMapping[] = [
  ONBOARDING_INTEREST_QUESTIONNAIRE_AB_TEST_ANALYTICS_MAPPING,
  TOP_TRADERS_BUY_ACTION_AB_TEST_ANALYTICS_MAPPING,
  BUTTON_COLOR_AB_TEST_ANALYTICS_MAPPING,
];
