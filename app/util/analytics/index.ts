export * from './AnalyticsEventBuilder';
export * from './analytics';
export type * from './types';
export * from './useAnalytics';
