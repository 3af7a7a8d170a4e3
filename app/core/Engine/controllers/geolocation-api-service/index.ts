/*
 * Builds the service that fetches geolocation data from the address in the build settings. Its
 * messenger is delegated no actions or events of other clients, and the geolocation controller
 * reaches the service through its fetchGeolocationData action.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { GeolocationApiService, type GeolocationApiServiceMessenger } from '@nembra/geolocation-controller';
import { buildSettings } from '~/platform/build-settings';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const geolocationApiService: MessengerClient<GeolocationApiService, GeolocationApiServiceMessenger> = {
  getMessenger: getGeolocationApiServiceMessenger,
  init: geolocationApiServiceInit,
};

export function getGeolocationApiServiceMessenger(parent: RootMessenger): GeolocationApiServiceMessenger {
  return new Messenger({ namespace: 'GeolocationApiService', parent });
}

export function geolocationApiServiceInit({ controllerMessenger }: InitRequest<GeolocationApiServiceMessenger>) {
  const controller = new GeolocationApiService({
    messenger: controllerMessenger,
    url: buildSettings.geolocationUrl,
    // The wrapper looks up the global fetch at each call, so a later replacement of it is used
    // too.
    fetch: (...args) => fetch(...args),
  });
  return { controller };
}
