export type * from './types';
export * from './userReducer';
