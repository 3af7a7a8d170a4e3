import type { ActionsOf, ControllerGetStateAction, ControllerStateChangeEvent } from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';

export type AnalyticsProperties = Record<string, Json | undefined>;

/** An event as it is handed over to be tracked. */
export type AnalyticsTrackingEvent = {
  name: string;
  properties: AnalyticsProperties;
  /** Never sent together with the user's identity. */
  sensitiveProperties: AnalyticsProperties;
  saveDataRecording: boolean;
  hasProperties: boolean;
};

export type AnalyticsControllerState = {
  /** A version-4 UUID. */
  analyticsId: string;
  optedIn: boolean;
};

export type AnalyticsControllerMethods = {
  trackEvent(event: AnalyticsTrackingEvent): void;
};

export type AnalyticsControllerActions =
  | ControllerGetStateAction<'AnalyticsController', AnalyticsControllerState>
  | ActionsOf<'AnalyticsController', AnalyticsControllerMethods>;

export type AnalyticsControllerEvents = ControllerStateChangeEvent<'AnalyticsController', AnalyticsControllerState>;
