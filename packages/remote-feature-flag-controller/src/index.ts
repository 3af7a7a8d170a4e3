/** Fetches the remote feature flags and determines which apply to the user. */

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
