/*
 * Builds the controller for notifications and the controller for push delivery on the phone. They
 * work together over the messenger: the first can enable, disable and subscribe to push or change
 * its links, and it hears onNewNotifications in return. For each one, init picks the stored state
 * or the default, logs which it was, and passes it to a create function that supplies the
 * environment. Both send requests through fetchWhereAllowed and are delegated the action that gets
 * a bearer token.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  defaultState,
  getDefaultPushControllerState,
  NotificationServicesController,
  type NotificationServicesControllerMessenger,
  type NotificationServicesControllerState,
  NotificationServicesPushController,
  type NotificationServicesPushControllerMessenger,
  type NotificationServicesPushControllerState,
} from '@nembra/notification-services-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { getLocaleLanguageCode } from '~/locales/i18n';
import { appInfo } from '~/platform/app-info';
import { announcementsSettings, buildSettings } from '~/platform/build-settings';
import { phoneNotifications } from '~/platform/notifications';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';
import { fetchWhereAllowed } from '../../utils/fetchWhereAllowed';

export const notificationServicesController: MessengerClient<
  NotificationServicesController,
  NotificationServicesControllerMessenger
> = { getMessenger: getNotificationServicesControllerMessenger, init: notificationServicesControllerInit };

export const notificationServicesPushController: MessengerClient<
  NotificationServicesPushController,
  NotificationServicesPushControllerMessenger
> = { getMessenger: getNotificationServicesPushControllerMessenger, init: notificationServicesPushControllerInit };

export function getNotificationServicesControllerMessenger(
  parent: RootMessenger,
): NotificationServicesControllerMessenger {
  const messenger: NotificationServicesControllerMessenger = new Messenger({
    namespace: 'NotificationServicesController',
    parent,
  });
  // The push actions and the onNewNotifications event belong to
  // NotificationServicesPushController, so their names must match that controller's namespace.
  // Keyring events tell this controller about locking, unlocking and changed keyrings.
  parent.delegate({
    messenger,
    actions: [
      'KeyringController:getState',
      'AuthenticationController:getBearerToken',
      'AuthenticationController:isSignedIn',
      'AuthenticationController:performSignIn',
      'NotificationServicesPushController:addPushNotificationLinks',
      'NotificationServicesPushController:enablePushNotifications',
      'NotificationServicesPushController:disablePushNotifications',
      'NotificationServicesPushController:deletePushNotificationLinks',
      'NotificationServicesPushController:subscribeToPushNotifications',
      'AuthenticatedUserStorageService:getNotificationPreferences',
      'AuthenticatedUserStorageService:changeNotificationPreferences',
    ],
    events: [
      'KeyringController:stateChange',
      'KeyringController:lock',
      'KeyringController:unlock',
      'NotificationServicesPushController:onNewNotifications',
    ],
  });
  return messenger;
}

export function notificationServicesControllerInit({
  controllerMessenger: messenger,
  persistedState: { NotificationServicesController: state },
}: InitRequest<NotificationServicesControllerMessenger>) {
  logCreation('NotificationServicesController', state, defaultState);
  // The fallback applies to null or undefined alone. A stored but incomplete slice is passed as it
  // is, without being merged with the defaults.
  return { controller: createNotificationServicesController({ messenger, initialState: state ?? defaultState }) };
}

/**
 * Kept apart from init so that a controller can be built from a messenger and any partial state,
 * without a whole init request or the log entry.
 */
export function createNotificationServicesController({
  messenger,
  initialState,
}: {
  messenger: NotificationServicesControllerMessenger;
  initialState: Partial<NotificationServicesControllerState>;
}): NotificationServicesController {
  // url is renamed because env takes it as contentUrl, next to a separate notificationsUrl.
  const { url: contentUrl, accessToken, spaceId } = announcementsSettings;
  // The locale is given as a function, so the language is looked up when the controller asks for
  // it. The platform version and the URLs are plain values fixed at construction.
  return new NotificationServicesController({
    messenger,
    state: initialState,
    env: {
      featureAnnouncements: { platform: 'mobile', accessToken, spaceId, platformVersion: appInfo.version },
      locale: getLocaleLanguageCode,
      notificationsUrl: buildSettings.notificationsUrl,
      contentUrl,
      fetchFunction: fetchWhereAllowed,
    },
  });
}

export function getNotificationServicesPushControllerMessenger(
  parent: RootMessenger,
): NotificationServicesPushControllerMessenger {
  const messenger: NotificationServicesPushControllerMessenger = new Messenger({
    namespace: 'NotificationServicesPushController',
    parent,
  });
  parent.delegate({ messenger, actions: ['AuthenticationController:getBearerToken'] });
  return messenger;
}

export function notificationServicesPushControllerInit({
  controllerMessenger: messenger,
  persistedState: { NotificationServicesPushController: state },
}: InitRequest<NotificationServicesPushControllerMessenger>) {
  // Held in a constant so that the default written to the log is the same object that the
  // controller starts from when nothing is stored.
  const ownDefault = getDefaultPushControllerState();
  logCreation('NotificationServicesPushController', state, ownDefault);
  return { controller: createNotificationServicesPushController({ messenger, initialState: state ?? ownDefault }) };
}

/**
 * Like its counterpart above, it takes any partial state and does no logging. The configuration
 * connects the controller to the phone's push functions through line, and to the user's setting
 * through isAllowed.
 */
export function createNotificationServicesPushController({
  messenger,
  initialState,
}: {
  messenger: NotificationServicesPushControllerMessenger;
  initialState: Partial<NotificationServicesPushControllerState>;
}): NotificationServicesPushController {
  return new NotificationServicesPushController({
    messenger,
    state: initialState,
    configuration: {
      platform: 'mobile',
      os: appInfo.osName,
      appVersion: appInfo.version,
      getLocale: getLocaleLanguageCode,
      url: buildSettings.pushUrl,
      fetchFunction: fetchWhereAllowed,
      // Reads the Redux store at each call, so a changed setting counts from the next check. The
      // store must exist by the time of the first call, though not yet when the controller is
      // built.
      isAllowed: () => selectBasicFunctionalityEnabled(ReduxService.store.getState()),
      // The phone's push library is loaded at its first use. A wallet without notifications never needs it.
      line: {
        // The arrow puts off even the property access on phoneNotifications until the controller
        // asks for a token. A direct reference such as phoneNotifications.getPushToken would touch
        // the object during construction. The three entries below are deferred in the same way.
        getToken: () => phoneNotifications.getPushToken(),
        deleteToken: () => phoneNotifications.deletePushToken(),
        // The result of onPushTokenChange is handed back to the controller, as is that of onPush
        // below, so whatever they return for a listener is not lost.
        onTokenChange: (listener) => phoneNotifications.onPushTokenChange(listener),
        onPush: (listener) => phoneNotifications.onPush(listener),
      },
    },
  });
}

/**
 * Records which state a controller starts from. Stored state is mentioned but its content is never
 * passed to the logger; the default is logged in full, as it holds nothing from storage.
 */
function logCreation(name: string, persisted: unknown, ownDefault: object): void {
  // An empty stored object is truthy and counts as initial state, which agrees with the ??
  // fallback in the two init functions.
  if (persisted) AppLogger.log(`Creating ${name} with initial state`);
  else AppLogger.log(`Creating ${name} with default state`, { defaultState: ownDefault });
}
