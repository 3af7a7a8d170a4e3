import { ReduxService } from '~/core/redux/ReduxService';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';
import type { Engine } from '../Engine';

/** Notifications follow the keyring's accounts, and are sent to the phone only while outside services are allowed. */
export function followNotifications(engine: Engine): void {
  const { NotificationServicesController, NotificationServicesPushController } = engine.context;
  NotificationServicesController.init();
  if (!ReduxService.hasStore) return;
  const { store } = ReduxService;
  let isAllowed = selectBasicFunctionalityEnabled(store.getState());
  engine.onDestroy(
    store.subscribe(() => {
      const wasAllowed = isAllowed;
      isAllowed = selectBasicFunctionalityEnabled(store.getState());
      if (isAllowed === wasAllowed) return;
      if (isAllowed) void NotificationServicesController.renewPushRegistration();
      else {
        NotificationServicesPushController.disablePushNotifications().catch((error) =>
          AppLogger.log('The registration for pushes is taken back later', error),
        );
      }
    }),
  );
}
