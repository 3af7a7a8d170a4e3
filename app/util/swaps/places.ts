/** The sources of a swap, for analytics. Never change a value: reports depend on it. */
export const KestlyticsSwapsEventSource = {
  MainView: 'Main View',
  TokenView: 'Token View',
  TrendingExplore: 'Trending Explore',
  FollowTradingTokenScreen: 'Follow Trading Token Screen',
  FollowTradingFeedScreen: 'Follow Trading Feed Screen',
} as const;
export type KestlyticsSwapsEventSource = (typeof KestlyticsSwapsEventSource)[keyof typeof KestlyticsSwapsEventSource];

/** The screens that lead to a swap. */
export const SwapBridgeNavigationLocation = {
  MainView: 'MainView',
  TokenView: 'TokenView',
  TrendingExplore: 'TrendingExplore',
  FollowTradingTokenScreen: 'FollowTradingTokenScreen',
  FollowTradingFeedScreen: 'FollowTradingFeedScreen',
} as const;
export type SwapBridgeNavigationLocation =
  (typeof SwapBridgeNavigationLocation)[keyof typeof SwapBridgeNavigationLocation];

export const RecurringScheduleErrorCode = {
  EveryInvalid: 'EveryInvalid',
  EveryExceedsUnitMax: 'EveryExceedsUnitMax',
  RepeatInvalid: 'RepeatInvalid',
  DurationExceedsMax: 'DurationExceedsMax',
} as const;
export type RecurringScheduleErrorCode = (typeof RecurringScheduleErrorCode)[keyof typeof RecurringScheduleErrorCode];

/** A sheet that only informs, or one that must be confirmed before a trade is submitted. */
export const PriceImpactModalType = { Info: 'info', Execution: 'execution' } as const;
export type PriceImpactModalType = (typeof PriceImpactModalType)[keyof typeof PriceImpactModalType];

export const TokenWarningModalMode = { Info: 'info', Execution: 'execution' } as const;
export type TokenWarningModalMode = (typeof TokenWarningModalMode)[keyof typeof TokenWarningModalMode];

export const BridgeTabKey = { Market: 'market', Limit: 'limit', Recurring: 'recurring' } as const;
export type BridgeTabKey = (typeof BridgeTabKey)[keyof typeof BridgeTabKey];
