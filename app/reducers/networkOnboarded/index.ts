export * from './networkOnboardReducer';
export type * from './types';
