import { requireOptionalNativeModule } from 'expo';
import { checkForUpdateAsync, fetchUpdateAsync, reloadAsync } from 'expo-updates';
import { appInfo } from '~/platform/app-info';
import type { AppUpdates } from './types';

export type { AppUpdates, RunningUpdate } from './types';

type Native = {
  isEnabled: boolean;
  updateId?: string;
  isEmbeddedLaunch: boolean;
  runtimeVersion?: string;
  manifestString?: string;
};

// The start of the app reads these constants. The library itself is loaded only when the app checks for an update.
const native = requireOptionalNativeModule<Native>('ExpoUpdates');

export const appUpdates: AppUpdates = {
  // `app.config.ts` enables updates only with a URL and a certificate, and never in a development build.
  isAvailable: native?.isEnabled === true,
  getRunningUpdate() {
    const isEmbedded = !native?.isEnabled || native.isEmbeddedLaunch;
    return {
      id: native?.updateId ?? 'embedded',
      isEmbedded,
      runtimeVersion: native?.runtimeVersion ?? appInfo.version,
      manifest: isEmbedded || !native?.manifestString ? undefined : JSON.parse(native.manifestString),
    };
  },
  check: async () => {
    const { isAvailable, isRollBackToEmbedded } = await checkForUpdateAsync();
    return { isAvailable, isRollBackToEmbedded };
  },
  fetch: async () => {
    const { isNew, isRollBackToEmbedded } = await fetchUpdateAsync();
    return { isNew, isRollBackToEmbedded };
  },
  restart: () => reloadAsync(),
};
