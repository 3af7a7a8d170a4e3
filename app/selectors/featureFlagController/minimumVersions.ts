import type { FeatureFlags } from '@nembra/remote-feature-flag-controller';

export type MinimumVersions = { appMinimumBuild: number; appleMinimumOS: number; androidMinimumAPIVersion: number };

export const FEATURE_FLAG_NAME = 'mobileMinimumVersions';

export const defaultValues: MinimumVersions = {
  appMinimumBuild: 1243,
  appleMinimumOS: 6,
  androidMinimumAPIVersion: 21,
};

/** The remote flag's versions if they are complete, else all default ones. */
export function selectMinimumVersionsFrom(flags: FeatureFlags): MinimumVersions {
  const delivered = flags[FEATURE_FLAG_NAME];
  const isComplete =
    typeof delivered === 'object' &&
    delivered !== null &&
    Object.keys(defaultValues).every((member) => Object.hasOwn(delivered, member));
  return isComplete ? (delivered as unknown as MinimumVersions) : defaultValues;
}
