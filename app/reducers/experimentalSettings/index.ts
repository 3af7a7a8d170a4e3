export * from './experimentalSettingsReducer';
export type * from './types';
