export { nodaraAvailabilityReducer } from './nodaraAvailabilityReducer';
export type * from './types';
