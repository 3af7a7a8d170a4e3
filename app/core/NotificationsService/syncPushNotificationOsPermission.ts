import { Mutex } from '@nembra/controller-host';
import { STORAGE_IDS } from '~/constants/notifications';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { qxStorage } from '~/util/notifications';
import { isPushPermissionGranted } from './pushPermission';

const { PUSH_OS_PERMISSION_GRANTED_LAST_RESULT: LAST_RESULT } = STORAGE_IDS;
const turns = new Mutex();

/**
 * Follows changes of the permission in the phone's settings. Without it the phone is unregistered, and once it is
 * granted again the phone is registered again if the user wants pushes. Never fails.
 */
export function syncPushNotificationOsPermission(): Promise<void> {
  return turns.run(async () => {
    try {
      const { NotificationServicesController: services, NotificationServicesPushController: push } =
        EngineHolder.context;
      // With notifications switched off there is nothing to follow.
      if (!services.state.isNotificationServicesEnabled) return;
      const isGranted = await isPushPermissionGranted();
      const wasGranted = qxStorage.getLocal(LAST_RESULT);
      qxStorage.saveLocal(LAST_RESULT, isGranted);
      if (!isGranted && push.state.isPushEnabled) await push.disablePushNotifications();
      if (isGranted && wasGranted === false && !push.state.isPushEnabled) await services.renewPushRegistration();
    } catch (error) {
      AppLogger.log("The phone's permission for notifications could not be followed", error);
    }
  });
}
