export { type PredictEntryPoint, PredictEntryPointProvider, usePredictEntryPoint } from './entry/entryPoint';
export {
  type PredictBuySheetParams,
  type PredictPreviewSheetOperations,
  type PredictSellSheetParams,
  usePredictPreviewSheet,
} from './entry/previewSheet';
export { usePredictActionGuard } from './entry/usePredictActionGuard';
export { predictLink } from './frame/links';
export { predictAction } from './frame/predictAction';
export {
  type PredictFeedParams,
  type PredictMarketDetailsParams,
  type PredictMarketListParams,
  usePredictNavigation,
} from './frame/usePredictNavigation';
export { predictQueries } from './queries/predictQueries';
export { usePredictBalance } from './queries/usePredictBalance';
