export { ATTRIBUTION_DEFAULT_TTL_MS, attributionReducer } from './attributionReducer';
export type * from './types';
