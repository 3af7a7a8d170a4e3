export * from './AlwaysOnlineAdapter';
export * from './ConnectivityController';
export * from './types';
