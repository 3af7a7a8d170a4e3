import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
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
  /** Sends an event, if the user agrees to it. */
  trackEvent(event: AnalyticsTrackingEvent): void;
};

export type AnalyticsControllerActions =
  | ControllerGetStateAction<'AnalyticsController', AnalyticsControllerState>
  | ActionsOf<'AnalyticsController', AnalyticsControllerMethods>;

export type AnalyticsControllerEvents = ControllerStateChangeEvent<'AnalyticsController', AnalyticsControllerState>;

export type AnalyticsControllerMessenger = Messenger<
  'AnalyticsController',
  AnalyticsControllerActions,
  AnalyticsControllerEvents
>;

/** The way to whoever collects the events. Nothing here waits or fails. */
export type AnalyticsPlatformAdapter = {
  /** A property `anonymous` that is true keeps the user's id out of the event. */
  track(eventName: string, properties?: AnalyticsProperties): void;
  identify(userId: string, traits?: AnalyticsProperties): void;
  view(screenName: string, properties?: AnalyticsProperties): void;
  /** The controller has been set up. */
  onSetupCompleted(): void;
  /** The user withdraws consent now: what was tracked before goes out once more, and nothing of it later. */
  onOptOut?(): void;
  /** There is no consent: what an earlier run has left must not be sent. */
  discard?(): void;
};
