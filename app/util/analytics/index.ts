export * from './AnalyticsEventBuilder';
export * from './analytics';
export * from './getAnalyticsId';
export type * from './types';
export * from './useAnalytics';
export * from './whenEngineReady';
