export type { AnalyticsProperties, AnalyticsTrackingEvent } from '@nembra/analytics-controller';

/** An event before it is built; the category is its name. */
export type AnalyticsEventDefinition = { readonly category: string };

export type UserTraits = Record<string, string | number | boolean | string[] | undefined>;
