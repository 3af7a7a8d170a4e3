export * from './NetworkEnablementController';
export * from './Slip44Service';
export type * from './types';
