export { confirmationMetricsReducer } from './confirmationMetricsReducer';
export type * from './types';
