export type { TraceRequest, TraceSpan } from '@nembra/controller-host';
export { getCachedConsent, hasMetricsConsent, updateCachedConsent } from '~/util/errorReports/consent';
export { getTraceTags } from './getTraceTags';
export { cancelHomepageReadyTrace, endHomepageReadyTrace, startHomepageReadyTrace } from './homepageReady';
export { TraceName, TraceOperation } from './names';
export { type PerformanceMetric, performanceMetrics } from './performanceMetrics';
export {
  annotateTrace,
  type EndTraceRequest,
  endTrace,
  flushBufferedTraces,
  getTraceContext,
  getUIStartupSpan,
  harvestBufferedOnboardingMachineTime,
  TRACES_CLEANUP_INTERVAL,
  trace,
} from './trace';
