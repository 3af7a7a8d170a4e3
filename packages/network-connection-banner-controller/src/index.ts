export * from './NetworkConnectionBannerController';
export * from './selectors';
export type * from './types';
