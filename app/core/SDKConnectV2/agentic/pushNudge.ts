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

/** If one listener throws, the others are still called. */
export function emitCliLoginPushNudge(): void {
  for (const listener of [...listeners]) {
    try {
      listener();
    } catch (error) {
      AppLogger.log('A listener of the push nudge failed', error);
    }
  }
}

/** Requests of the command line reach the user only by push, so any missing permission or setting is worth a hint. */
export const shouldShowCliLoginPushNudge = ({
  isNembraNotificationsEnabled,
  isNembraPushNotificationsEnabled,
  nativePushStatus,
}: {
  isNembraNotificationsEnabled: boolean;
  isNembraPushNotificationsEnabled: boolean;
  nativePushStatus: PushPermissionStatus;
}): boolean => !isNembraNotificationsEnabled || !isNembraPushNotificationsEnabled || nativePushStatus !== 'granted';

/** Never fails, because the login has already succeeded. */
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
