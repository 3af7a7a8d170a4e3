import { BackendWebSocketService, type BackendWebSocketServiceMessenger } from '@nembra/backend-streams';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import type { RemoteFeatureFlagControllerActions } from '@nembra/remote-feature-flag-controller';
import { buildSettings } from '~/platform/build-settings';
import { AppLogger } from '~/util/logger';
import { trace } from '~/util/trace';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

type BackendWebSocketServiceInitMessenger = Messenger<
  'BackendWebSocketServiceInit',
  AuthenticationControllerActions | RemoteFeatureFlagControllerActions
>;

export const backendWebSocketService: MessengerClient<
  BackendWebSocketService,
  BackendWebSocketServiceMessenger,
  BackendWebSocketServiceInitMessenger
> = {
  getMessenger: getBackendWebSocketServiceMessenger,
  getInitMessenger: getBackendWebSocketServiceInitMessenger,
  init: backendWebSocketServiceInit,
};

export function getBackendWebSocketServiceMessenger(parent: RootMessenger): BackendWebSocketServiceMessenger {
  const messenger: BackendWebSocketServiceMessenger = new Messenger({ namespace: 'BackendWebSocketService', parent });
  parent.delegate({
    messenger,
    actions: ['AuthenticationController:getBearerToken', 'AuthenticationController:isSignedIn'],
    events: ['AuthenticationController:stateChange', 'KeyringController:lock', 'KeyringController:unlock'],
  });
  return messenger;
}

export function getBackendWebSocketServiceInitMessenger(parent: RootMessenger): BackendWebSocketServiceInitMessenger {
  const messenger: BackendWebSocketServiceInitMessenger = new Messenger({
    namespace: 'BackendWebSocketServiceInit',
    parent,
  });
  parent.delegate({
    messenger,
    actions: ['AuthenticationController:getBearerToken', 'RemoteFeatureFlagController:getState'],
  });
  return messenger;
}

export function backendWebSocketServiceInit({
  controllerMessenger,
  initMessenger,
}: InitRequest<BackendWebSocketServiceMessenger, BackendWebSocketServiceInitMessenger>) {
  AppLogger.log('Initializing BackendWebSocketService');
  const controller = new BackendWebSocketService({
    messenger: controllerMessenger,
    url: buildSettings.gatewayUrl,
    traceFn: trace,
    isEnabled: () => isConnectionEnabled(initMessenger),
  });
  AppLogger.log('BackendWebSocketService initialized');
  return { controller };
}

function isConnectionEnabled(messenger: BackendWebSocketServiceInitMessenger): boolean {
  try {
    const { remoteFeatureFlags } = messenger.call('RemoteFeatureFlagController:getState');
    const flag = remoteFeatureFlags?.backendWebSocketConnection;
    if (typeof flag === 'object' && flag !== null && 'value' in flag) return Boolean(flag.value);
    return flag === true;
  } catch (error) {
    AppLogger.log('BackendWebSocketService: Could not check feature flag, defaulting to NOT connect', error);
    return false;
  }
}
