/** Where a swap began. Reports are built on these: never change one. */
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

/** What can be wrong with the times of a recurring order. */
export const RecurringScheduleErrorCode = {
  EveryInvalid: 'EveryInvalid',
  EveryExceedsUnitMax: 'EveryExceedsUnitMax',
  RepeatInvalid: 'RepeatInvalid',
  DurationExceedsMax: 'DurationExceedsMax',
} as const;
export type RecurringScheduleErrorCode = (typeof RecurringScheduleErrorCode)[keyof typeof RecurringScheduleErrorCode];

/** A sheet that only tells, or one that asks before a trade leaves. */
export const PriceImpactModalType = { Info: 'info', Execution: 'execution' } as const;
export type PriceImpactModalType = (typeof PriceImpactModalType)[keyof typeof PriceImpactModalType];

export const TokenWarningModalMode = { Info: 'info', Execution: 'execution' } as const;
export type TokenWarningModalMode = (typeof TokenWarningModalMode)[keyof typeof TokenWarningModalMode];

/** The trading modes of the swap screen. */
export const BridgeTabKey = { Market: 'market', Limit: 'limit', Recurring: 'recurring' } as const;
export type BridgeTabKey = (typeof BridgeTabKey)[keyof typeof BridgeTabKey];
