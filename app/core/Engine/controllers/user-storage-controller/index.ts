import type { AnalyticsControllerActions } from '@nembra/analytics-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { UserStorageController, type UserStorageControllerMessenger } from '@nembra/profile-sync-controller';
import { KestlyticsEvents } from '~/core/Analytics';
import { buildSettings } from '~/platform/build-settings';
import { crypto } from '~/platform/crypto';
import { trace } from '~/util/trace';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';
import { buildAndTrackEvent } from '../../utils/trackEvent';

type UserStorageControllerInitMessenger = Messenger<'UserStorageControllerInit', AnalyticsControllerActions>;

export const userStorageController: MessengerClient<
  UserStorageController,
  UserStorageControllerMessenger,
  UserStorageControllerInitMessenger
> = {
  getMessenger: getUserStorageControllerMessenger,
  getInitMessenger: getUserStorageControllerInitMessenger,
  init: userStorageControllerInit,
};

export function getUserStorageControllerMessenger(parent: RootMessenger): UserStorageControllerMessenger {
  const messenger: UserStorageControllerMessenger = new Messenger({ namespace: 'UserStorageController', parent });
  parent.delegate({
    messenger,
    actions: [
      'KeyringController:getState',
      'MoxelController:handleRequest',
      'AuthenticationController:getBearerToken',
      'AuthenticationController:getSessionProfile',
      'AuthenticationController:isSignedIn',
      'AuthenticationController:performSignIn',
      'AddressBookController:list',
      'AddressBookController:set',
      'AddressBookController:delete',
    ],
    events: [
      'KeyringController:stateChange',
      'AddressBookController:contactUpdated',
      'AddressBookController:contactDeleted',
    ],
  });
  return messenger;
}

export function getUserStorageControllerInitMessenger(parent: RootMessenger): UserStorageControllerInitMessenger {
  const messenger: UserStorageControllerInitMessenger = new Messenger({
    namespace: 'UserStorageControllerInit',
    parent,
  });
  parent.delegate({ messenger, actions: ['AnalyticsController:trackEvent'] });
  return messenger;
}

export function userStorageControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
}: InitRequest<UserStorageControllerMessenger, UserStorageControllerInitMessenger>) {
  const track = (profileId: string, action: string, description?: string) =>
    buildAndTrackEvent(initMessenger, KestlyticsEvents.PROFILE_ACTIVITY_UPDATED, {
      profile_id: profileId,
      feature_name: 'Contacts Sync',
      action,
      ...(description !== undefined && { additional_description: description }),
    });
  const controller = new UserStorageController({
    messenger: controllerMessenger,
    state: persistedState.UserStorageController,
    crypto,
    trace,
    config: {
      userStorageUrl: buildSettings.userStorageUrl,
      contactSyncing: {
        onContactUpdated: (profileId) => track(profileId, 'Contacts Sync Contact Updated'),
        onContactDeleted: (profileId) => track(profileId, 'Contacts Sync Contact Deleted'),
        onContactSyncErroneousSituation: (profileId, description) =>
          track(profileId, 'Contacts Sync Erroneous Situation', description),
      },
    },
  });
  return { controller };
}
