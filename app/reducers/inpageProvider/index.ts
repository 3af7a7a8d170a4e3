export { inpageProviderReducer, NETWORK_ID_LOADING } from './inpageProviderReducer';
export type * from './types';
