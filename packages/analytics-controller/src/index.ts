export * from './AnalyticsController';
export * from './CollectionClient';
export * from './selectors';
export type * from './types';
