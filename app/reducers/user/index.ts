export type * from './types';
export { userInitialState, userReducer } from './userReducer';
