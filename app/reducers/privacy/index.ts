export * from './privacyReducer';
export type * from './types';
