/*
 * Ties the service and the controller together by types: the controller may call the service's
 * actions through its messenger, and both sides share `GeolocationData` as the shape of the
 * answer.
 */
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  DataServiceInvalidateQueriesAction,
  Messenger,
} from '@nembra/controller-host';

/** idle: there was no request yet. */
export type GeolocationStatus = 'idle' | 'loading' | 'complete' | 'error';

export type GeolocationControllerState = {
  /** For example "US" or "US-CA", or `UNKNOWN_LOCATION`. */
  location: string;
  status: GeolocationStatus;
};

/**
 * Without a country the location is unknown even if a region is present, since `toLocationCode`
 * looks at the country first.
 */
export type GeolocationData = { country?: string; region?: string };

export type GeolocationApiServiceActions =
  | DataServiceInvalidateQueriesAction<'GeolocationApiService'>
  | ActionsOf<'GeolocationApiService', { fetchGeolocationData(): Promise<GeolocationData> }>;

export type GeolocationApiServiceMessenger = Messenger<'GeolocationApiService', GeolocationApiServiceActions>;

export type GeolocationControllerActions =
  | ControllerGetStateAction<'GeolocationController', GeolocationControllerState>
  | ActionsOf<
      'GeolocationController',
      {
        /** The user's location. Throws if it cannot be determined. */
        getGeolocation(): Promise<string>;
      }
    >;

export type GeolocationControllerEvents = ControllerStateChangeEvent<
  'GeolocationController',
  GeolocationControllerState
>;

/**
 * Includes the service's actions because `getGeolocation` calls `fetchGeolocationData` through
 * this messenger.
 */
export type GeolocationControllerMessenger = Messenger<
  'GeolocationController',
  GeolocationControllerActions | GeolocationApiServiceActions,
  GeolocationControllerEvents
>;
