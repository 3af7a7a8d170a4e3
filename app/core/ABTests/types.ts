import type { Json } from '@nembra/primitives';

/** Which events carry a test, and under which properties. */
export type ABTestAnalyticsMapping = {
  flagKey: string;
  validVariants: readonly string[];
  eventNames: readonly string[];
  /** By event name: the event counts only with these values. */
  eventPropertyRequirements?: Readonly<Record<string, Readonly<Record<string, Json>>>>;
};

/** How a test and its variants are called in reports. */
export type ABTestExposureOptions = {
  experimentName?: string;
  variationNames?: Readonly<Record<string, string>>;
  /** false: seeing the test is not reported. */
  trackExposure?: boolean;
};
