import { EVENT_NAME } from '~/core/Analytics';
import type { ABTestAnalyticsMapping, ABTestExposureOptions } from '../types';

export const HOMEPAGE_ACTION_BUTTONS_GRID_AB_KEY = 'homeAbtestActionButtonsGrid';

export const HOMEPAGE_ACTION_BUTTONS_GRID_VARIANTS = {
  control: { rowOrder: 'row1Top' },
  treatment: { rowOrder: 'row2Top' },
} as const;

export const HOMEPAGE_ACTION_BUTTONS_GRID_EXPOSURE_OPTIONS: ABTestExposureOptions = {
  experimentName: 'Homepage action buttons grid',
  variationNames: { control: 'Funds on top', treatment: 'Trading on top' },
};

export const HOMEPAGE_ACTION_BUTTONS_GRID_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: HOMEPAGE_ACTION_BUTTONS_GRID_AB_KEY,
  validVariants: Object.keys(HOMEPAGE_ACTION_BUTTONS_GRID_VARIANTS),
  eventNames: [EVENT_NAME.ACTION_BUTTON_CLICKED],
  eventPropertyRequirements: { [EVENT_NAME.ACTION_BUTTON_CLICKED]: { location: 'home' } },
};

export const HOMEPAGE_BALANCE_BREAKDOWN_AB_KEY = 'homeAbtestBalanceBreakdown';

export const HOMEPAGE_BALANCE_BREAKDOWN_VARIANTS = {
  control: { showRows: false },
  treatment: { showRows: true },
} as const;

export const HOMEPAGE_BALANCE_BREAKDOWN_EXPOSURE_OPTIONS: ABTestExposureOptions = {
  experimentName: 'Homepage balance breakdown',
  variationNames: { control: 'Shares in one line', treatment: 'A row for each slice' },
};

export const HOMEPAGE_BALANCE_BREAKDOWN_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: HOMEPAGE_BALANCE_BREAKDOWN_AB_KEY,
  validVariants: Object.keys(HOMEPAGE_BALANCE_BREAKDOWN_VARIANTS),
  eventNames: [EVENT_NAME.HOME_VIEWED],
};
