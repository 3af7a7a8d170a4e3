export { experimentalSettingsReducer } from './experimentalSettingsReducer';
export type * from './types';
