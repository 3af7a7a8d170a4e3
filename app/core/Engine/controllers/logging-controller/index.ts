/*
 * Builds the LoggingController from its persisted state, which is undefined on a first start. Its
 * messenger is delegated nothing from other clients, so the controller can only offer its own
 * actions and events.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { LoggingController, type LoggingControllerMessenger } from '@nembra/logging-controller';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const loggingController: MessengerClient<LoggingController, LoggingControllerMessenger> = {
  getMessenger: getLoggingControllerMessenger,
  init: loggingControllerInit,
};

export function getLoggingControllerMessenger(parent: RootMessenger): LoggingControllerMessenger {
  return new Messenger({ namespace: 'LoggingController', parent });
}

export function loggingControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<LoggingControllerMessenger>) {
  const state = persistedState.LoggingController;
  return { controller: new LoggingController({ messenger: controllerMessenger, state }) };
}
