import type { ControllerGetStateAction, ControllerStateChangeEvent, Messenger } from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';

export type FeatureFlags = Record<string, Json>;

export type RemoteFeatureFlagControllerState = {
  /** The flags that apply to the user. */
  remoteFeatureFlags: FeatureFlags;
  /** The flags as the service sent them. */
  rawRemoteFeatureFlags?: FeatureFlags;
  /** Flags that a developer has set on this phone. They take precedence. */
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
