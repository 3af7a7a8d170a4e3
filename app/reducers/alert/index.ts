export * from './alertReducer';
export type * from './types';
