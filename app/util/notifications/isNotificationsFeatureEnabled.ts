import { EngineHolder } from '~/core/Engine/holder';

/** Reads the flags themselves, so that the list stays while basic functionality is off. Off before the Engine runs. */
export function isNotificationsFeatureEnabled(): boolean {
  if (!EngineHolder.isRunning) return false;
  return Boolean(
    EngineHolder.context.RemoteFeatureFlagController?.state.remoteFeatureFlags?.assetsNotificationsEnabled,
  );
}
