import { AnalyticsEventBuilder } from './AnalyticsEventBuilder';
import { analytics } from './analytics';
import {
  checkDataDeleteStatus,
  createDataDeletionTask,
  getDeleteRegulationCreationDate,
  getDeleteRegulationId,
} from './dataDeletion';
import type { AnalyticsTrackingEvent, UserTraits } from './types';

const screenAnalytics = {
  trackEvent: (event: AnalyticsTrackingEvent) => analytics.trackEvent(event),
  identify: (traits: UserTraits) => analytics.identify(traits),
  isEnabled: () => analytics.isEnabled(),
  getAnalyticsId: () => analytics.getAnalyticsId(),
  createEventBuilder: AnalyticsEventBuilder.createEventBuilder,
  /** Only an explicit false withdraws the user's consent. */
  enable: (isEnabled?: boolean | null) => (isEnabled === false ? analytics.optOut() : analytics.optIn()),
  createDataDeletionTask,
  checkDataDeleteStatus,
  getDeleteRegulationCreationDate,
  getDeleteRegulationId,
};

/** The functions with which a screen tracks its events. The returned object never changes. */
export function useAnalytics() {
  return screenAnalytics;
}
