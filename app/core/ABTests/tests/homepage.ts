/*
 * Defines the homepage's A/B tests as data: a flag key, what each variant shows, the labels for
 * exposure and the events that can carry the group. The flag key ties the parts of a test
 * together, and the variant names must agree between them. Two tests also have a function that
 * turns a resolved variant into the assignments for a trade.
 */
import { EVENT_NAME } from '~/core/Analytics';
import { type ActiveABTestAssignment, createActiveABTestAssignment } from '../assignments';
import type { ABTestAnalyticsMapping, ABTestExposureOptions } from '../types';

export const HOMEPAGE_ACTION_BUTTONS_GRID_AB_KEY = 'homeAbtestActionButtonsGrid';

/**
 * Keep the key `control` in each variants object: `resolveABTestAssignment` returns that name when
 * the flag is missing or unknown.
 */
export const HOMEPAGE_ACTION_BUTTONS_GRID_VARIANTS = {
  control: { rowOrder: 'row1Top' },
  treatment: { rowOrder: 'row2Top' },
} as const;

/**
 * The labels are keyed by variant name and are not derived from the variants object, so a new
 * variant needs its label added here by hand.
 */
export const HOMEPAGE_ACTION_BUTTONS_GRID_EXPOSURE_OPTIONS: ABTestExposureOptions = {
  experimentName: 'Homepage action buttons grid',
  variationNames: { control: 'Funds on top', treatment: 'Trading on top' },
};

/**
 * Taking `validVariants` from the variants object means that a variant added there is accepted
 * here as well. The requirement limits the test to clicks whose `location` is exactly 'home'; the
 * same event from another place does not match.
 */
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

/**
 * There is no property requirement, so a match depends on the event's name alone.
 */
export const HOMEPAGE_BALANCE_BREAKDOWN_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: HOMEPAGE_BALANCE_BREAKDOWN_AB_KEY,
  validVariants: Object.keys(HOMEPAGE_BALANCE_BREAKDOWN_VARIANTS),
  eventNames: [EVENT_NAME.HOME_VIEWED],
};

/** The assignments that a trade is credited to while the test is active. */
const attributionOf =
  (flagKey: string) =>
  (isActive: boolean, variantName: string): ActiveABTestAssignment[] =>
    isActive ? [createActiveABTestAssignment(flagKey, variantName)] : [];

export const HOMEPAGE_PERPS_PILLS_EMPTY_AB_KEY = 'homeAbtestPerpsPillsEmpty';

export const HOMEPAGE_PERPS_PILLS_EMPTY_VARIANTS = {
  control: { showExplorePillsWhenEmpty: false },
  treatment: { showExplorePillsWhenEmpty: true },
} as const;

export const HOMEPAGE_PERPS_PILLS_EMPTY_AB_TEST_EXPOSURE_OPTIONS: ABTestExposureOptions = {
  experimentName: 'Homepage perps without positions',
  variationNames: { control: 'Market tiles', treatment: 'Movers as pills' },
};

/**
 * Covers the event of viewing the homepage; trades get their assignment from the function below
 * instead.
 */
export const HOMEPAGE_PERPS_PILLS_EMPTY_AB_TEST_HOME_VIEWED_MAPPING: ABTestAnalyticsMapping = {
  flagKey: HOMEPAGE_PERPS_PILLS_EMPTY_AB_KEY,
  validVariants: Object.keys(HOMEPAGE_PERPS_PILLS_EMPTY_VARIANTS),
  eventNames: [EVENT_NAME.HOME_VIEWED],
};

/**
 * For example, `(true, 'treatment')` gives one assignment with the pair
 * `homeAbtestPerpsPillsEmpty=treatment`, and `(false, 'control')` gives an empty list.
 */
export const getHomepagePerpsPillsEmptyTransactionActiveAbTests = attributionOf(HOMEPAGE_PERPS_PILLS_EMPTY_AB_KEY);

export const PREDICT_POSITIONS_EMPTY_STATE_AB_KEY = 'homeAbtestPredictPositionsEmpty';

export const PREDICT_POSITIONS_EMPTY_STATE_VARIANTS = {
  control: { layout: 'carousel' },
  treatment: { layout: 'list' },
} as const;

/**
 * Uses the same rule as the perps test: an active control group is credited too, and an inactive
 * test adds nothing.
 */
export const getPredictPositionsEmptyStateActiveAbTests = attributionOf(PREDICT_POSITIONS_EMPTY_STATE_AB_KEY);

export const HOMEPAGE_DISCOVERY_PILLS_AB_KEY = 'homeAbtestDiscoveryPills';

export const HOMEPAGE_DISCOVERY_PILLS_VARIANTS = {
  control: { iconStyle: 'gray' },
  treatment: { iconStyle: 'color' },
} as const;

export const HOMEPAGE_DISCOVERY_PILLS_EXPOSURE_OPTIONS: ABTestExposureOptions = {
  experimentName: 'Homepage discovery pills',
  variationNames: { control: 'Gray icons', treatment: 'Colour icons' },
};

/**
 * Narrower than the other mappings of this event: a view matches only if its `interaction_type` is
 * 'pill_tapped', so a plain view of the homepage does not carry this test.
 */
export const HOMEPAGE_DISCOVERY_PILLS_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: HOMEPAGE_DISCOVERY_PILLS_AB_KEY,
  validVariants: Object.keys(HOMEPAGE_DISCOVERY_PILLS_VARIANTS),
  eventNames: [EVENT_NAME.HOME_VIEWED],
  eventPropertyRequirements: { [EVENT_NAME.HOME_VIEWED]: { interaction_type: 'pill_tapped' } },
};
