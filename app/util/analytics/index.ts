export * from './AnalyticsEventBuilder';
export * from './analytics';
export * from './consent';
export * from './dataDeletion';
export * from './getAnalyticsId';
export type * from './types';
export * from './useAnalytics';
export * from './whenEngineReady';
