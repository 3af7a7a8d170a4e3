export { getBlockaidMetricsParams, getBlockaidTransactionMetricsParams } from './metrics';
export type * from './types';
export {
  isBlockaidFeatureEnabled,
  isBlockaidPreferenceEnabled,
  startScreening,
  validateRequest,
} from './validateRequest';
