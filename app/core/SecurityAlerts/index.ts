export { getBlockaidMetricsParams, getBlockaidTransactionMetricsParams } from './metrics';
export type * from './types';
export { isBlockaidFeatureEnabled, isBlockaidPreferenceEnabled, validateRequest } from './validateRequest';
