import type { Json } from '@nembra/primitives';

/** Which events carry a test, and under which properties. */
export type ABTestAnalyticsMapping = {
  flagKey: string;
  validVariants: readonly string[];
  eventNames: readonly string[];
  /** By event name. The event carries the test only when its properties have these values. */
  eventPropertyRequirements?: Readonly<Record<string, Readonly<Record<string, Json>>>>;
};

/** The names of a test and its variants in reports. */
export type ABTestExposureOptions = {
  experimentName?: string;
  variationNames?: Readonly<Record<string, string>>;
  /** If false, no event reports that the user has seen the test. */
  trackExposure?: boolean;
};
