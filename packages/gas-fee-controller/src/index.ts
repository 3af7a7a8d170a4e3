export * from './GasFeeController';
export * from './types';
