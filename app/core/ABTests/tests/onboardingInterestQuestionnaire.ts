/*
 * Sets up the test that shows or hides the interest questionnaire, with its readable names for
 * reports and the two question events that carry its group.
 */
import { EVENT_NAME } from '~/core/Analytics';
import type { ABTestAnalyticsMapping, ABTestExposureOptions } from '../types';

export const ONBOARDING_INTEREST_QUESTIONNAIRE_AB_KEY = 'tradeTO880AbtestOnboardingInterestQuestion';

export const OnboardingInterestQuestionnaireVariant = { Control: 'control', Treatment: 'treatment' } as const;

/**
 * The keys must equal the values of `OnboardingInterestQuestionnaireVariant`, because the
 * analytics mapping takes its valid groups from there and not from this table.
 */
export const ONBOARDING_INTEREST_QUESTIONNAIRE_VARIANTS = {
  control: { showQuestionnaire: false },
  treatment: { showQuestionnaire: true },
} as const;

export const ONBOARDING_INTEREST_QUESTIONNAIRE_AB_TEST_EXPOSURE_OPTIONS: ABTestExposureOptions = {
  experimentName: 'Onboarding Interest Questionnaire',
  variationNames: { control: 'No questionnaire', treatment: 'Show questionnaire' },
};

/**
 * No property requirements here: both events qualify whatever their properties are.
 */
export const ONBOARDING_INTEREST_QUESTIONNAIRE_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: ONBOARDING_INTEREST_QUESTIONNAIRE_AB_KEY,
  validVariants: Object.values(OnboardingInterestQuestionnaireVariant),
  eventNames: [EVENT_NAME.ONBOARDING_QUESTION_VIEWED, EVENT_NAME.ONBOARDING_QUESTION_SUBMITTED],
};
