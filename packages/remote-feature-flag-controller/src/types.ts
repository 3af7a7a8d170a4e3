import type { ControllerGetStateAction, ControllerStateChangeEvent, Messenger } from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';

export type FeatureFlags = Record<string, Json>;

export type RemoteFeatureFlagControllerState = {
  /** What the app reads. */
  remoteFeatureFlags: FeatureFlags;
  /** As the service delivered them. */
  rawRemoteFeatureFlags?: FeatureFlags;
  /** Set on this phone by a developer; they win. */
  localOverrides?: FeatureFlags;
  featureFlagThresholdGroups?: Record<string, string>;
  cacheTimestamp: number;
};

export type RemoteFeatureFlagControllerActions = ControllerGetStateAction<
  'RemoteFeatureFlagController',
  RemoteFeatureFlagControllerState
>;

export type RemoteFeatureFlagControllerEvents = ControllerStateChangeEvent<
  'RemoteFeatureFlagController',
  RemoteFeatureFlagControllerState
>;

export type RemoteFeatureFlagControllerMessenger = Messenger<
  'RemoteFeatureFlagController',
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents
>;
