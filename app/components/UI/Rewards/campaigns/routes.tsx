import type { ScreenTable } from '~/util/navigation/createStack';

/** A line for each page of a campaign. They lie over the dashboard. */
export const CAMPAIGN_SCREENS: ScreenTable = {};
