export * from './settingsReducer';
export type * from './types';
