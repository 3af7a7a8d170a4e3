import {
  ConfigRegistryApiService,
  type ConfigRegistryApiServiceMessenger,
  ConfigRegistryController,
  type ConfigRegistryControllerMessenger,
} from '@nembra/config-registry-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { buildSettings } from '~/platform/build-settings';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';
import { fetchWhereAllowed } from '../../utils/fetchWhereAllowed';

export const configRegistryApiService: MessengerClient<ConfigRegistryApiService, ConfigRegistryApiServiceMessenger> = {
  getMessenger: getConfigRegistryApiServiceMessenger,
  init: configRegistryApiServiceInit,
};

export const configRegistryController: MessengerClient<ConfigRegistryController, ConfigRegistryControllerMessenger> = {
  getMessenger: getConfigRegistryControllerMessenger,
  init: configRegistryControllerInit,
};

export function getConfigRegistryApiServiceMessenger(parent: RootMessenger): ConfigRegistryApiServiceMessenger {
  return new Messenger({ namespace: 'ConfigRegistryApiService', parent });
}

export function configRegistryApiServiceInit({ controllerMessenger }: InitRequest<ConfigRegistryApiServiceMessenger>) {
  const controller = new ConfigRegistryApiService({
    messenger: controllerMessenger,
    fetch: fetchWhereAllowed,
    url: buildSettings.configRegistryUrl,
  });
  return { controller };
}

export function getConfigRegistryControllerMessenger(parent: RootMessenger): ConfigRegistryControllerMessenger {
  const messenger: ConfigRegistryControllerMessenger = new Messenger({ namespace: 'ConfigRegistryController', parent });
  parent.delegate({
    messenger,
    actions: [
      'ConfigRegistryApiService:fetchConfig',
      'KeyringController:getState',
      'RemoteFeatureFlagController:getState',
    ],
    events: ['KeyringController:lock', 'KeyringController:unlock', 'RemoteFeatureFlagController:stateChange'],
  });
  return messenger;
}

export function configRegistryControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<ConfigRegistryControllerMessenger>) {
  const state = persistedState.ConfigRegistryController;
  return { controller: new ConfigRegistryController({ messenger: controllerMessenger, state }) };
}
