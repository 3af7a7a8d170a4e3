export * from './accountReducer';
export type * from './types';
