import { getPushPermissionStatus, type PushPermissionStatus } from '~/core/NotificationsService';
import { ReduxService } from '~/core/redux/ReduxService';
import {
  selectIsNembraNotificationsEnabled,
  selectIsNembraPushNotificationsEnabled,
} from '~/selectors/notificationServices';
import { AppLogger } from '~/util/logger';
import { isNotificationsFeatureEnabled } from '~/util/notifications';

const listeners = new Set<() => void>();

export function subscribeCliLoginPushNudge(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** One listener that fails does not keep it from the others. */
export function emitCliLoginPushNudge(): void {
  for (const listener of [...listeners]) {
    try {
      listener();
    } catch (error) {
      AppLogger.log('A listener of the push nudge failed', error);
    }
  }
}

/** What the command line asks reaches its owner by push alone: anything that is missing is worth a word. */
export const shouldShowCliLoginPushNudge = ({
  isNembraNotificationsEnabled,
  isNembraPushNotificationsEnabled,
  nativePushStatus,
}: {
  isNembraNotificationsEnabled: boolean;
  isNembraPushNotificationsEnabled: boolean;
  nativePushStatus: PushPermissionStatus;
}): boolean => !isNembraNotificationsEnabled || !isNembraPushNotificationsEnabled || nativePushStatus !== 'granted';

/** Never fails: the login has succeeded without it. */
export async function maybePromptPushPermissionAfterCliLogin(): Promise<void> {
  try {
    if (!isNotificationsFeatureEnabled()) return;
    const state = ReduxService.store.getState();
    const isMissing = shouldShowCliLoginPushNudge({
      isNembraNotificationsEnabled: selectIsNembraNotificationsEnabled(state),
      isNembraPushNotificationsEnabled: selectIsNembraPushNotificationsEnabled(state),
      nativePushStatus: await getPushPermissionStatus(),
    });
    if (isMissing) emitCliLoginPushNudge();
  } catch (error) {
    AppLogger.log('Failed to prompt push notification permission after CLI QR login', error);
  }
}
