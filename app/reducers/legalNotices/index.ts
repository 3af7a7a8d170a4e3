export * from './legalNoticesReducer';
export type * from './types';
