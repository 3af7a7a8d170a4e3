/*
 * Sets up the color test for the long and short buttons and adds its group to two perps events.
 */
import { EVENT_NAME } from '~/core/Analytics';
import type { ABTestAnalyticsMapping } from '../types';

export const PERPS_BUTTON_COLOR_AB_TEST_KEY = 'perpsTAT1937AbtestButtonColor';

export const ButtonColorVariant = { Control: 'control', Colors: 'colors' } as const;

/**
 * A new color set also needs an entry in `ButtonColorVariant`, which supplies the valid groups.
 */
export const BUTTON_COLOR_VARIANTS = {
  control: { long: 'white', short: 'white' },
  colors: { long: 'green', short: 'red' },
} as const;

export const BUTTON_COLOR_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: PERPS_BUTTON_COLOR_AB_TEST_KEY,
  validVariants: Object.values(ButtonColorVariant),
  eventNames: [EVENT_NAME.PERPS_SCREEN_VIEWED, EVENT_NAME.PERPS_UI_INTERACTION],
};
