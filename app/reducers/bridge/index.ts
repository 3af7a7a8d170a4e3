export { bridgeReducer, initialBridgeState } from './bridgeReducer';
export type * from './types';
