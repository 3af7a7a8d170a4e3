export { cardReducer } from './cardReducer';
export type * from './types';
