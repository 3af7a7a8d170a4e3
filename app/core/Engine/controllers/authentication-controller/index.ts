import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { AuthenticationController, type AuthenticationControllerMessenger } from '@nembra/profile-sync-controller';
import { appInfo } from '~/platform/app-info';
import { buildSettings } from '~/platform/build-settings';
import { secureStorage } from '~/platform/secure-storage';
import { selectAnalyticsEnabled } from '~/selectors/analyticsController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

const TOKENS_KEY = 'backend-session';

export const authenticationController: MessengerClient<AuthenticationController, AuthenticationControllerMessenger> = {
  getMessenger: getAuthenticationControllerMessenger,
  init: authenticationControllerInit,
};

export function getAuthenticationControllerMessenger(parent: RootMessenger): AuthenticationControllerMessenger {
  const messenger: AuthenticationControllerMessenger = new Messenger({ namespace: 'AuthenticationController', parent });
  parent.delegate({
    messenger,
    actions: ['KeyringController:getState', 'MoxelController:handleRequest'],
    events: ['KeyringController:lock', 'KeyringController:stateChange'],
  });
  return messenger;
}

export function authenticationControllerInit({
  controllerMessenger,
  persistedState,
  analyticsId,
  getState,
}: InitRequest<AuthenticationControllerMessenger>) {
  const controller = new AuthenticationController({
    messenger: controllerMessenger,
    state: persistedState.AuthenticationController,
    config: { authApiUrl: buildSettings.authenticationUrl },
    kestlytics: {
      agent: 'mobile',
      getKestlyticsId: async () => (mayBeRecognised(getState()) ? (analyticsId ?? '') : ''),
      getAppVersion: () => appInfo.version,
    },
    tokenStorage: {
      read: () => secureStorage.read(TOKENS_KEY),
      write: (tokens) => secureStorage.write(TOKENS_KEY, tokens),
      remove: () => secureStorage.remove(TOKENS_KEY),
    },
    isAllowed: () => selectBasicFunctionalityEnabled(getState()),
  });
  return { controller };
}

/** The analytics id links the profile to the user's metrics, so it needs the same two consents as profile metrics. */
function mayBeRecognised(state: RootState): boolean {
  return selectAnalyticsEnabled(state) === true && state.legalNotices.isPna25Acknowledged;
}
