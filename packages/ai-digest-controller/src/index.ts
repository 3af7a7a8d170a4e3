/** Fetches the market news and reports that a machine writes, and caches them. */

export {
  AiDigestController,
  type AiDigestControllerActions,
  AiDigestControllerErrorMessage,
  type AiDigestControllerEvents,
  type AiDigestControllerMessenger,
  type AiDigestControllerOptions,
  type AiDigestControllerState,
  aiDigestControllerName,
  CACHE_DURATION_MS,
  getDefaultAiDigestControllerState,
  MAX_CACHE_ENTRIES,
} from './AiDigestController';
export { AiDigestService, type AiDigestServiceOptions } from './AiDigestService';
export type { MarketInsightsReport, RelatedAsset, ReportTrend, SourcePost, TrendItem } from './schemas';
