export * from './BaseController';
export * from './BaseDataService';
export * from './http';
export * from './Messenger';
export * from './Mutex';
export * from './projectLogger';
export * from './servicePolicy';
export * from './trace';
export type * from './types';
