export { browserReducer } from './browserReducer';
export type * from './types';
