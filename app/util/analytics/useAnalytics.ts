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

/** What a screen needs to track its events: always the same record. */
export function useAnalytics() {
  return screenAnalytics;
}
