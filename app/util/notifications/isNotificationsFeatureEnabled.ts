import { EngineHolder } from '~/core/Engine/holder';
import { hasTestOverrides } from '~/util/environment';

/** Reads the flags themselves, so that the list stays while basic functionality is off. Off before the Engine runs. */
export function isNotificationsFeatureEnabled(): boolean {
  if (hasTestOverrides) return true;
  if (!EngineHolder.isRunning) return false;
  return Boolean(
    EngineHolder.context.RemoteFeatureFlagController?.state.remoteFeatureFlags?.assetsNotificationsEnabled,
  );
}
