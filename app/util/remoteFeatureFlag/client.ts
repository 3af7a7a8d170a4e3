import { DistributionType, EnvironmentType } from '@nembra/remote-feature-flag-controller';

export const FEATURE_FLAGS_API = { DEFAULT_FETCH_INTERVAL: 15 * 60 * 1000 } as const;

/** If true, version gates return undefined, so that local values decide. */
export const isRemoteFeatureFlagOverrideActivated: boolean = false;

export function getFeatureFlagAppEnvironment(): EnvironmentType {
  return EnvironmentType.Production;
}

export function getFeatureFlagAppDistribution(): DistributionType {
  return DistributionType.Main;
}
