import {
  AuthenticatedUserStorageService,
  type AuthenticatedUserStorageServiceMessenger,
} from '@nembra/authenticated-user-storage';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { buildSettings } from '~/platform/build-settings';
import { AppLogger } from '~/util/logger';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const authenticatedUserStorageService: MessengerClient<
  AuthenticatedUserStorageService,
  AuthenticatedUserStorageServiceMessenger
> = {
  getMessenger: getAuthenticatedUserStorageServiceMessenger,
  init: authenticatedUserStorageServiceInit,
};

export function getAuthenticatedUserStorageServiceMessenger(
  parent: RootMessenger,
): AuthenticatedUserStorageServiceMessenger {
  const messenger: AuthenticatedUserStorageServiceMessenger = new Messenger({
    namespace: 'AuthenticatedUserStorageService',
    parent,
  });
  parent.delegate({ messenger, actions: ['AuthenticationController:getBearerToken'] });
  return messenger;
}

export function authenticatedUserStorageServiceInit({
  controllerMessenger,
}: InitRequest<AuthenticatedUserStorageServiceMessenger>) {
  try {
    const url = buildSettings.authenticatedUserStorageUrl;
    return { controller: new AuthenticatedUserStorageService({ messenger: controllerMessenger, url }) };
  } catch (error) {
    AppLogger.error(error, 'Failed to initialize AuthenticatedUserStorageService');
    throw error;
  }
}
