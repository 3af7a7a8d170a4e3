export * from './BaseController';
export * from './BaseDataService';
export * from './http';
export * from './Messenger';
export * from './servicePolicy';
export type * from './types';
