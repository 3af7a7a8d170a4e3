export { PredictActivityRow } from './activity/PredictActivityRow';
export { usePredictActivityItems } from './activity/usePredictActivityItems';
export { PredictMarketCard } from './cards/PredictMarketCard';
export { PredictMarketCardSkeleton } from './cards/PredictMarketCardSkeleton';
export { PredictMarketRow } from './cards/PredictMarketRow';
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
export { PredictHomepageSection } from './homepage/PredictHomepageSection';
export { PredictClaimLoader, predictClaimView } from './money/claimView';
export {
  usePredictClaimRetry,
  usePredictDeposit,
  usePredictDepositRetry,
  usePredictWithdrawalRetry,
} from './money/flows';
export { predictDepositView, predictWithdrawView } from './money/payViews';
export { usePayWithPredictSection } from './money/usePayWithPredictSection';
export { usePredictSlice } from './money/usePredictSlice';
export { dismissActivePreviewSheet, PredictPreviewSheetProvider } from './order/PredictPreviewSheetProvider';
export { usePredictPaymentTokenHandler } from './order/usePredictPaymentToken';
export { usePredictPortfolio } from './portfolio/usePredictPortfolio';
export { predictQueries } from './queries/predictQueries';
export { usePredictMarketData, usePredictSearch } from './queries/useMarketLists';
export { usePredictBalance } from './queries/usePredictBalance';
export { PredictToastBridge } from './toasts/PredictToastBridge';
