import { analyticsControllerSelectors } from '@nembra/analytics-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { flushBufferedTraces, updateCachedConsent } from '~/util/trace';
import { readStoredMetricsConsent, storeMetricsConsent } from './consent';
import type { AnalyticsTrackingEvent, UserTraits } from './types';
import { whenEngineReady } from './whenEngineReady';

export type Analytics = {
  /** Never throws. An event is delivered only while the user agrees to it. */
  trackEvent(event: AnalyticsTrackingEvent): void;
  isEnabled(): boolean;
  /** Describes the user. */
  identify(traits: UserTraits): void;
  optIn(): Promise<void>;
  optOut(): Promise<void>;
  /** Empty before it is known. */
  getAnalyticsId(): Promise<string>;
};

type Controller = typeof EngineHolder.context.AnalyticsController;

const MAX_WAITING = 100;
let waiting: ((controller: Controller) => void)[] = [];

/** The app's analytics. What is tracked before the Engine runs waits for it. */
export const analytics: Analytics = {
  trackEvent: (event) => withController((controller) => controller.trackEvent(event)),

  isEnabled: () =>
    EngineHolder.isRunning
      ? analyticsControllerSelectors.selectEnabled(EngineHolder.context.AnalyticsController.state)
      : readStoredMetricsConsent() === true,

  identify: (traits) => withController((controller) => controller.identify(traits)),

  async optIn() {
    // The stored choice comes first: the Engine starts from it, should it not run yet or end at once.
    await storeMetricsConsent(true);
    applyConsent(true);
    await flushBufferedTraces();
  },

  async optOut() {
    // A refusal holds at once, even where a full disk does not let it be stored.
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

/** Reaches the controller now or once it is there, in the order of the calls. */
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
