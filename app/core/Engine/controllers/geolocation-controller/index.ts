/*
 * Builds the GeolocationController from persisted or default state and, where allowed, asks for
 * the location early. The request itself goes through the messenger to GeolocationApiService, the
 * one action delegated here.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  GeolocationController,
  type GeolocationControllerMessenger,
  getDefaultGeolocationControllerState,
  UNKNOWN_LOCATION,
} from '@nembra/geolocation-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const geolocationController: MessengerClient<GeolocationController, GeolocationControllerMessenger> = {
  getMessenger: getGeolocationControllerMessenger,
  init: geolocationControllerInit,
};

export function getGeolocationControllerMessenger(parent: RootMessenger): GeolocationControllerMessenger {
  const messenger: GeolocationControllerMessenger = new Messenger({ namespace: 'GeolocationController', parent });
  parent.delegate({ messenger, actions: ['GeolocationApiService:fetchGeolocationData'] });
  return messenger;
}

export function geolocationControllerInit({
  controllerMessenger,
  getState,
  persistedState,
}: InitRequest<GeolocationControllerMessenger>) {
  // On a first start nothing is persisted, and the default state takes its place.
  const state = persistedState.GeolocationController ?? getDefaultGeolocationControllerState();
  const controller = new GeolocationController({ messenger: controllerMessenger, state });
  // With basic functionality off, the location is not requested in advance: a feature that needs it asks when it is
  // opened.
  const mayAsk = ReduxService.hasStore && selectBasicFunctionalityEnabled(getState());
  // A location restored from persisted state is kept, so the early request is made only while it
  // is unknown. It is not awaited, and its failure is dropped because a start must not depend on
  // it.
  if (mayAsk && controller.state.location === UNKNOWN_LOCATION) controller.getGeolocation().catch(() => undefined);
  return { controller };
}
