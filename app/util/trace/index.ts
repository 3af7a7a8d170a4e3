export type { TraceRequest, TraceSpan } from '@nembra/controller-host';
export { getCachedConsent, hasMetricsConsent, updateCachedConsent } from './consent';
export * from './getTraceTags';
export * from './homepageReady';
export * from './names';
export * from './trace';
