import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { type ABTestExposureOptions, resolveABTestAssignment } from '~/core/ABTests';
import { EXPERIMENT_VIEWED } from '~/core/Analytics';
import { selectFeatureFlagThresholdGroups, selectRemoteFeatureFlags } from '~/selectors/featureFlagController';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';

const reported = new Set<string>();

/** The user's variant of an A/B test. Users who do not take part get the control variant. */
export function useABTest<Variants extends Record<'control', unknown> & Record<string, unknown>>(
  flagKey: string,
  variants: Variants,
  { experimentName, variationNames, trackExposure = true }: ABTestExposureOptions = {},
): { variant: Variants[keyof Variants]; variantName: keyof Variants & string; isActive: boolean } {
  const flags = useSelector(selectRemoteFeatureFlags);
  const thresholdGroups = useSelector(selectFeatureFlagThresholdGroups);
  const { variantName, isActive } = resolveABTestAssignment(flags, flagKey, Object.keys(variants), thresholdGroups);

  useEffect(() => {
    const exposure = `${flagKey}=${variantName}`;
    // Report each exposure only once.
    if (!isActive || !trackExposure || !analytics.isEnabled() || reported.has(exposure)) return;
    reported.add(exposure);
    const properties = {
      experiment_id: flagKey,
      experiment_name: experimentName ?? flagKey,
      variation_id: variantName,
      variation_name: variationNames?.[variantName] ?? variantName,
    };
    analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder(EXPERIMENT_VIEWED).addProperties(properties).build());
  }, [flagKey, variantName, isActive, trackExposure, experimentName, variationNames]);

  return { variant: variants[variantName] as Variants[keyof Variants], variantName, isActive };
}
