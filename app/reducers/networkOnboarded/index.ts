export { networkOnboardReducer } from './networkOnboardReducer';
export type * from './types';
