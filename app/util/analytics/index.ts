export { AnalyticsEventBuilder, isTrackingEvent } from './AnalyticsEventBuilder';
export { type Analytics, analytics } from './analytics';
export { readStoredMetricsConsent, storeMetricsConsent } from './consent';
export {
  checkDataDeleteStatus,
  createDataDeletionTask,
  DataDeleteResponseStatus,
  DataDeleteStatus,
  getDeleteRegulationCreationDate,
  getDeleteRegulationId,
} from './dataDeletion';
export { eventTracker } from './eventTracker';
export { getAnalyticsId } from './getAnalyticsId';
export type * from './types';
export { useAnalytics } from './useAnalytics';
export { whenEngineReady } from './whenEngineReady';
