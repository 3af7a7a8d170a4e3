/*
 * Sets up the social feature as a service that talks to its API and a controller that holds the
 * state. The controller reaches the service only through the delegated SocialService actions,
 * while the service fetches its own bearer token. Both init functions go through one build helper,
 * which logs a failed construction under the client's name and throws it again.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  SocialController,
  type SocialControllerMessenger,
  SocialService,
  type SocialServiceMessenger,
} from '@nembra/social-controllers';
import { buildSettings } from '~/platform/build-settings';
import { AppLogger } from '~/util/logger';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const socialService: MessengerClient<SocialService, SocialServiceMessenger> = {
  getMessenger: getSocialServiceMessenger,
  init: socialServiceInit,
};

export const socialController: MessengerClient<SocialController, SocialControllerMessenger> = {
  getMessenger: getSocialControllerMessenger,
  init: socialControllerInit,
};

export function getSocialServiceMessenger(parent: RootMessenger): SocialServiceMessenger {
  const messenger: SocialServiceMessenger = new Messenger({ namespace: 'SocialService', parent });
  parent.delegate({ messenger, actions: ['AuthenticationController:getBearerToken'] });
  return messenger;
}

export function getSocialControllerMessenger(parent: RootMessenger): SocialControllerMessenger {
  const messenger: SocialControllerMessenger = new Messenger({ namespace: 'SocialController', parent });
  // These names are the controller's whole reach. An operation that it should newly use has to be
  // added here as well as to the service.
  parent.delegate({
    messenger,
    actions: [
      'SocialService:fetchLeaderboard',
      'SocialService:follow',
      'SocialService:unfollow',
      'SocialService:fetchFollowing',
      'SocialService:optOutOfLeaderboard',
      'SocialService:optInToLeaderboard',
    ],
  });
  return messenger;
}

/**
 * The service receives no persisted state, unlike the controller, which restores its own.
 */
export function socialServiceInit({ controllerMessenger }: InitRequest<SocialServiceMessenger>) {
  return build(
    'SocialService',
    () => new SocialService({ messenger: controllerMessenger, baseUrl: buildSettings.socialUrl }),
  );
}

export function socialControllerInit({ controllerMessenger, persistedState }: InitRequest<SocialControllerMessenger>) {
  return build(
    'SocialController',
    () => new SocialController({ messenger: controllerMessenger, state: persistedState.SocialController }),
  );
}

/**
 * The constructor call is passed as a function so that it runs inside the try block. A ready-made
 * instance would already have thrown before the helper was entered.
 */
function build<Client>(name: string, create: () => Client): { controller: Client } {
  try {
    return { controller: create() };
  } catch (error) {
    AppLogger.error(error, `Failed to initialize ${name}`);
    // Without the rethrow, the caller would receive undefined in place of a client.
    throw error;
  }
}
