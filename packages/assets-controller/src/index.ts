export type * from './shellTypes';
export * from './types';
