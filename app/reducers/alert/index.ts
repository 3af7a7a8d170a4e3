export { alertReducer } from './alertReducer';
export type * from './types';
