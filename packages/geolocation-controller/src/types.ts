import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  DataServiceInvalidateQueriesAction,
  Messenger,
} from '@nembra/controller-host';

/** idle: nobody has asked yet. */
export type GeolocationStatus = 'idle' | 'loading' | 'complete' | 'error';

export type GeolocationControllerState = {
  /** Such as "US" or "US-CA", or `UNKNOWN_LOCATION`. */
  location: string;
  status: GeolocationStatus;
};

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
        /** The user's location. Fails when nobody can tell. */
        getGeolocation(): Promise<string>;
      }
    >;

export type GeolocationControllerEvents = ControllerStateChangeEvent<
  'GeolocationController',
  GeolocationControllerState
>;

export type GeolocationControllerMessenger = Messenger<
  'GeolocationController',
  GeolocationControllerActions | GeolocationApiServiceActions,
  GeolocationControllerEvents
>;
