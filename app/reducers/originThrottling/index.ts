export { originThrottlingReducer, REJECTION_THRESHOLD_IN_MS } from './originThrottlingReducer';
export type * from './types';
