export * from './GeolocationApiService';
export * from './GeolocationController';
export * from './location';
export type * from './types';
