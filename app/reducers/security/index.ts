export * from './securityReducer';
export type * from './types';
