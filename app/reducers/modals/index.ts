export { modalsReducer } from './modalsReducer';
export type * from './types';
