export * from './MultichainNetworkController';
export * from './multichainNetworks';
export type * from './types';
