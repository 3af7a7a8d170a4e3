/*
 * Copies details of the running update into tags on error reports. The update is read inside the
 * try, so a reader that throws leaves the tags untouched. A debug link is built only when the
 * manifest names an update group.
 */
import { appUpdates, type RunningUpdate } from '~/platform/app-updates';
import { setTag } from './client';

export const OTA_VERSION = 'v53';

const CONSOLE_URL = 'https://expo.dev';

/** Tags every report with the running over-the-air update. Never throws. */
export function setOtaUpdateContext(readUpdate: () => RunningUpdate = appUpdates.getRunningUpdate): void {
  try {
    const { id, isEmbedded, runtimeVersion, manifest } = readUpdate();
    setTag('expo-update-id', id);
    setTag('expo-is-embedded-update', isEmbedded);
    setTag('expo-ota-version', OTA_VERSION);
    setTag('expo-runtime-version', runtimeVersion);
    const updateGroup = manifest?.metadata?.updateGroup;
    if (typeof updateGroup === 'string') {
      // When the manifest lacks an owner or slug, the link keeps its shape and shows [account] or
      // [project] in that place.
      const { owner = '[account]', slug = '[project]' } = manifest?.extra?.expoClient ?? {};
      setTag('expo-update-group-id', updateGroup);
      setTag('expo-update-debug-url', `${CONSOLE_URL}/accounts/${owner}/projects/${slug}/updates/${updateGroup}`);
    } else if (isEmbedded) {
      setTag('expo-update-debug-url', 'not applicable for embedded updates');
    }
  } catch {
    // Reports then keep their earlier tags.
  }
}
