/**
 * Names the events of the money screens and of KUSD. Abbreviations stay in capitals in the
 * collected names, as in 'KUSD Conversion CTA Clicked'.
 */
export const moneyEvents = {
  KUSD_CONVERSION_CTA_CLICKED: 'KUSD Conversion CTA Clicked',
  KUSD_FULLSCREEN_ANNOUNCEMENT_BUTTON_CLICKED: 'KUSD Fullscreen Announcement Button Clicked',
  MONEY_HUB_VIEWED: 'Money Hub Viewed',
  MONEY_BUTTON_CLICKED: 'Money Button Clicked',
  MONEY_ONBOARDING_STEP: 'Money Onboarding Step',
  MONEY_SURFACE_CLICKED: 'Money Surface Clicked',
  MONEY_TAB_PRESSED: 'Money Tab Pressed',
  MONEY_TOKEN_BUTTON_CLICKED: 'Money Token Button Clicked',
  MONEY_TOOLTIP_CLICKED: 'Money Tooltip Clicked',
} as const;
