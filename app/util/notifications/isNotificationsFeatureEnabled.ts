import { EngineHolder } from '~/core/Engine/holder';
import { hasTestOverrides } from '~/util/environment';

/**
 * Reads the unfiltered flags, so that the list of notifications stays available without basic functionality. False
 * before the Engine runs.
 */
export function isNotificationsFeatureEnabled(): boolean {
  if (hasTestOverrides) return true;
  if (!EngineHolder.isRunning) return false;
  return Boolean(
    EngineHolder.context.RemoteFeatureFlagController?.state.remoteFeatureFlags?.assetsNotificationsEnabled,
  );
}
