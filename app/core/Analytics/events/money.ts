export const moneyEvents = {
  KUSD_CONVERSION_CTA_CLICKED: 'KUSD Conversion CTA Clicked',
  KUSD_FULLSCREEN_ANNOUNCEMENT_BUTTON_CLICKED: 'KUSD Fullscreen Announcement Button Clicked',
  MONEY_SURFACE_CLICKED: 'Money Surface Clicked',
} as const;
