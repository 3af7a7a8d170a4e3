export { initialState, securityReducer } from './securityReducer';
export type * from './types';
