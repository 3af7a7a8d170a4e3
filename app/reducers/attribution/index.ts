export * from './attributionReducer';
export type * from './types';
