export * from './engineReducer';
export type * from './types';
