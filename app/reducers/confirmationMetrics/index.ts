export * from './confirmationMetricsReducer';
export type * from './types';
