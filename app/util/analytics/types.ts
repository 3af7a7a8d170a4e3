export type { AnalyticsProperties, AnalyticsTrackingEvent } from '@nembra/analytics-controller';

/** An event before it is built; `category` becomes the event's name. */
export type AnalyticsEventDefinition = { readonly category: string };

export type UserTraits = Record<string, string | number | boolean | string[] | undefined>;
