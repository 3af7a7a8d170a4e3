export * from './notificationReducer';
export type * from './types';
