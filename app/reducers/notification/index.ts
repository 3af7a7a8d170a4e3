export { notificationReducer } from './notificationReducer';
export type * from './types';
