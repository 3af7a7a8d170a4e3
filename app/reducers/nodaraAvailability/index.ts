export * from './nodaraAvailabilityReducer';
export type * from './types';
