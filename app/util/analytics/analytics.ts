import { analyticsControllerSelectors } from '@nembra/analytics-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { flushBufferedTraces, updateCachedConsent } from '~/util/trace';
import { readStoredMetricsConsent, storeMetricsConsent } from './consent';
import type { AnalyticsTrackingEvent, UserTraits } from './types';
import { whenEngineReady } from './whenEngineReady';

export type Analytics = {
  /** Never throws. Events are delivered only while the user has opted in. */
  trackEvent(event: AnalyticsTrackingEvent): void;
  isEnabled(): boolean;
  /** Sets traits of the user, such as their settings. */
  identify(traits: UserTraits): void;
  optIn(): Promise<void>;
  optOut(): Promise<void>;
  /** An empty string until an id has been created. */
  getAnalyticsId(): Promise<string>;
};

type Controller = typeof EngineHolder.context.AnalyticsController;

const MAX_WAITING = 100;
let waiting: ((controller: Controller) => void)[] = [];

/** The app's analytics. Events that are tracked before the Engine runs are sent once it does. */
export const analytics: Analytics = {
  trackEvent: (event) => withController((controller) => controller.trackEvent(event)),

  isEnabled: () =>
    EngineHolder.isRunning
      ? analyticsControllerSelectors.selectEnabled(EngineHolder.context.AnalyticsController.state)
      : readStoredMetricsConsent() === true,

  identify: (traits) => withController((controller) => controller.identify(traits)),

  async optIn() {
    // Store the choice first: the Engine reads it at its start, and the app may end at any moment.
    await storeMetricsConsent(true);
    applyConsent(true);
    await flushBufferedTraces();
  },

  async optOut() {
    // Apply the refusal first: it must hold even if a full disk prevents storing it.
    applyConsent(false);
    await storeMetricsConsent(false);
  },

  getAnalyticsId: async () =>
    EngineHolder.isRunning
      ? EngineHolder.context.AnalyticsController.state.analyticsId
      : ((await KeyValueStorage.getItem(StorageKeyNames.ANALYTICS_ID)) ?? ''),
};

function applyConsent(isGiven: boolean): void {
  updateCachedConsent(isGiven);
  if (!EngineHolder.isRunning) return;
  const controller = EngineHolder.context.AnalyticsController;
  if (isGiven) controller.optIn();
  else controller.optOut();
}

/** Calls the controller now, or once the Engine runs; the order of the calls is kept. */
function withController(call: (controller: Controller) => void): void {
  if (EngineHolder.isRunning && waiting.length === 0) {
    attempt(call);
    return;
  }
  if (waiting.length === MAX_WAITING) return;
  waiting.push(call);
  if (waiting.length > 1) return;
  whenEngineReady()
    .then(() => {
      const calls = waiting;
      waiting = [];
      for (const waitingCall of calls) attempt(waitingCall);
    })
    .catch(() => {
      waiting = [];
    });
}

function attempt(call: (controller: Controller) => void): void {
  try {
    call(EngineHolder.context.AnalyticsController);
  } catch (error) {
    AppLogger.log('Error tracking analytics event', error);
  }
}
