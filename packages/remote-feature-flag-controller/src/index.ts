/** Fetches the feature flags that hold for this user. */

export { ClientConfigApiService, type ClientConfigApiServiceOptions } from './ClientConfigApiService';
export { ClientType, DistributionType, EnvironmentType, ThresholdVersion } from './enums';
export { generateDeterministicRandomNumber } from './generateDeterministicRandomNumber';
export {
  getDefaultRemoteFeatureFlagControllerState,
  RemoteFeatureFlagController,
  type RemoteFeatureFlagControllerOptions,
} from './RemoteFeatureFlagController';
export type * from './types';
export {
  compareVersions,
  isVersionAtLeast,
  isVersionGatedFeatureFlag,
  isVersionGateOpen,
  toBaseVersion,
  type VersionGatedFeatureFlag,
} from './versionGate';
