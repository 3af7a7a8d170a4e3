export { engineReducer, INIT_BG_STATE_KEY, initBgState, UPDATE_BG_STATE_KEY, updateBgState } from './engineReducer';
export type * from './types';
