export {
  selectFeatureFlagThresholdGroups as getFeatureFlagThresholdGroupsFromState,
  selectRemoteFeatureFlags as getRemoteFeatureFlagsFromState,
} from '~/selectors/featureFlagController';
export {
  type ActiveABTestAssignment,
  createActiveABTestAssignment,
  mergeActiveAbTestAssignmentLists,
  normalizeActiveABTestAssignments,
  type ResolvedABTestAssignment,
  resolveABTestAssignment,
} from './assignments';
export { enrichWithABTests } from './enrichWithABTests';
export { AB_TEST_ANALYTICS_MAPPINGS } from './mappings';
export {
  HOMEPAGE_ACTION_BUTTONS_GRID_AB_KEY,
  HOMEPAGE_ACTION_BUTTONS_GRID_AB_TEST_ANALYTICS_MAPPING,
  HOMEPAGE_ACTION_BUTTONS_GRID_EXPOSURE_OPTIONS,
  HOMEPAGE_ACTION_BUTTONS_GRID_VARIANTS,
  HOMEPAGE_BALANCE_BREAKDOWN_AB_KEY,
  HOMEPAGE_BALANCE_BREAKDOWN_AB_TEST_ANALYTICS_MAPPING,
  HOMEPAGE_BALANCE_BREAKDOWN_EXPOSURE_OPTIONS,
  HOMEPAGE_BALANCE_BREAKDOWN_VARIANTS,
} from './tests/homepage';
export {
  ONBOARDING_INTEREST_QUESTIONNAIRE_AB_KEY,
  ONBOARDING_INTEREST_QUESTIONNAIRE_AB_TEST_ANALYTICS_MAPPING,
  ONBOARDING_INTEREST_QUESTIONNAIRE_AB_TEST_EXPOSURE_OPTIONS,
  ONBOARDING_INTEREST_QUESTIONNAIRE_VARIANTS,
  OnboardingInterestQuestionnaireVariant,
} from './tests/onboardingInterestQuestionnaire';
export {
  BUTTON_COLOR_AB_TEST_ANALYTICS_MAPPING,
  BUTTON_COLOR_VARIANTS,
  ButtonColorVariant,
  PERPS_BUTTON_COLOR_AB_TEST_KEY,
} from './tests/perpsButtonColor';
export {
  ASSET_VIEWED_PROPERTY,
  CHAIN_VALUE_ORDER_AB_KEY,
  CHAIN_VALUE_ORDER_AB_TEST_ANALYTICS_MAPPING,
  CHAIN_VALUE_ORDER_EXPOSURE_METADATA,
  CHAIN_VALUE_ORDER_VARIANTS,
  ChainValueOrderVariant,
  NUMPAD_QUICK_ACTIONS_AB_KEY,
  NUMPAD_QUICK_ACTIONS_AB_TEST_ANALYTICS_MAPPING,
  NUMPAD_QUICK_ACTIONS_NO_MAX_VARIANTS,
  NUMPAD_QUICK_ACTIONS_VARIANTS,
  NumpadQuickActionsVariant,
  SWAPS_AB_TEST_KEYS,
  SWAPS_CTA_BUTTON_COLOR_AB_KEY,
  SWAPS_CTA_BUTTON_COLOR_EXPOSURE_METADATA,
  SWAPS_CTA_BUTTON_COLOR_VARIANTS,
  SWAPS_HAPTICS_AB_KEY,
  SWAPS_HAPTICS_AB_TEST_ANALYTICS_MAPPING,
  SWAPS_HAPTICS_EXPOSURE_METADATA,
  SWAPS_HAPTICS_VARIANTS,
  SwapsCtaButtonColorVariant,
  SwapsHapticsVariant,
  TOKEN_SELECTOR_BALANCE_LAYOUT_AB_KEY,
  TOKEN_SELECTOR_BALANCE_LAYOUT_AB_TEST_ANALYTICS_MAPPING,
  TOKEN_SELECTOR_BALANCE_LAYOUT_VARIANTS,
  TokenSelectorBalanceLayoutVariant,
} from './tests/swaps';
export {
  TOP_TRADERS_BUY_ACTION_AB_KEY,
  TOP_TRADERS_BUY_ACTION_AB_TEST_ANALYTICS_MAPPING,
  TOP_TRADERS_BUY_ACTION_EXPOSURE_METADATA,
  TOP_TRADERS_BUY_ACTION_VARIANTS,
  TopTradersBuyActionVariant,
} from './tests/topTradersBuyAction';
export {
  noteTransactionAbTestAttribution,
  takeTransactionAbTestAttributionForTransaction,
  withPendingTransactionActiveAbTests,
} from './transactionAttribution';
export type * from './types';
