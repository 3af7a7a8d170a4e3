import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { PreferencesController, type PreferencesControllerMessenger } from '@nembra/preferences-controller';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const preferencesController: MessengerClient<PreferencesController, PreferencesControllerMessenger> = {
  getMessenger: getPreferencesControllerMessenger,
  init: preferencesControllerInit,
};

export function getPreferencesControllerMessenger(parent: RootMessenger): PreferencesControllerMessenger {
  return new Messenger({ namespace: 'PreferencesController', parent });
}

export function preferencesControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<PreferencesControllerMessenger>) {
  const state = persistedState.PreferencesController;
  return { controller: new PreferencesController({ messenger: controllerMessenger, state }) };
}
