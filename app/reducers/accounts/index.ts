export { accountReducer } from './accountReducer';
export type * from './types';
