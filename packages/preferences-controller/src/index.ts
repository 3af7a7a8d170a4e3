export * from './PreferencesController';
export * from './types';
