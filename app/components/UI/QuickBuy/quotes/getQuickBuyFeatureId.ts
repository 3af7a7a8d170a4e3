import { FeatureId } from '@nembra/bridge-controller';

const FEATURE_BY_ENTRY_POINT: Record<string, FeatureId> = {
  asset_details: FeatureId.QUICK_BUY_TOKEN_DETAILS,
  market_insights: FeatureId.QUICK_BUY_TOKEN_DETAILS,
  security_trust: FeatureId.QUICK_BUY_TOKEN_DETAILS,
  leaderboard: FeatureId.QUICK_BUY_FOLLOW_TRADING,
  trader_feed: FeatureId.QUICK_BUY_FOLLOW_TRADING,
  profile_position: FeatureId.QUICK_BUY_FOLLOW_TRADING,
  notification: FeatureId.QUICK_BUY_FOLLOW_TRADING,
  explore_search: FeatureId.QUICK_BUY_EXPLORE,
  explore_crypto: FeatureId.QUICK_BUY_EXPLORE,
  explore_now: FeatureId.QUICK_BUY_EXPLORE,
  explore_rwas: FeatureId.QUICK_BUY_EXPLORE,
  explore_stocks: FeatureId.QUICK_BUY_EXPLORE,
};

/** The feature under which a sheet's trades are reported. */
export const getQuickBuyFeatureId = (entryPoint: string | undefined): FeatureId =>
  (entryPoint !== undefined && Object.hasOwn(FEATURE_BY_ENTRY_POINT, entryPoint)
    ? FEATURE_BY_ENTRY_POINT[entryPoint]
    : undefined) ?? FeatureId.UNKNOWN;
