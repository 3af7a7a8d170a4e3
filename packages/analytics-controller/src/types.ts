import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';

export type AnalyticsProperties = Record<string, Json | undefined>;

/** An event to be tracked. */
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

/** Sends events to the collection service. Its methods return at once and never throw. */
export type AnalyticsPlatformAdapter = {
  /** A property `anonymous` that is true keeps the user's id out of the event. */
  track(eventName: string, properties?: AnalyticsProperties): void;
  identify(userId: string, traits?: AnalyticsProperties): void;
  view(screenName: string, properties?: AnalyticsProperties): void;
  /** The controller has been set up. */
  onSetupCompleted(): void;
  /** Called when the user withdraws consent: sends the queued events a last time and drops the rest. */
  onOptOut?(): void;
  /** Called at the start without consent: drops events that an earlier run has queued. */
  discard?(): void;
};
