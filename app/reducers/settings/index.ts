export { settingsReducer } from './settingsReducer';
export type * from './types';
