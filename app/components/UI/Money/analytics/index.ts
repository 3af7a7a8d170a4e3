export {
  BOTTOM_SHEET_NAMES,
  COMPONENT_NAMES,
  MONEY_BUTTON_INTENTS,
  MONEY_BUTTON_TYPES,
  MONEY_ONBOARDING_STEP_ACTIONS,
  MONEY_TOOLTIP_NAMES,
  MONEY_TOOLTIP_TYPES,
  MONEY_URLS,
  REDIRECT_TARGETS_TYPES,
  SCREEN_NAMES,
} from './constants';
export { resolveRedirectTargetType, resolveTrackingLabel } from './redirects';
export { useMoneyAnalytics } from './useMoneyAnalytics';
