export * from './modalsReducer';
export type * from './types';
