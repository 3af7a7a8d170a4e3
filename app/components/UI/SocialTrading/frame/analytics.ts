/*
 * Names the properties and values that the traders' screens report, and turns a position into the
 * properties sent with a trade started from it. The keys are computed from the shared constants,
 * so the spelling of a reported key is kept in one place. Whether the position is a perp decides
 * both the trade type and whether a market is reported.
 */
import type { Position } from '@nembra/social-controllers';
import { type AnalyticsProperties, eventTracker } from '~/util/analytics';
import { isPerpPosition } from '../utils/positions';
import { toPositionAssetId } from '../utils/quickBuyTarget';

/** Reports depend on these values: never change them. */
export const SocialLeaderboardEventProperties = {
  SOURCE: 'source',
  TRADER_ADDRESS: 'trader_address',
  TRADER_USERNAME: 'trader_username',
  FEED_ACTION: 'feed_action',
  FEED_AUDIENCE: 'feed_audience',
  FEED_TYPE_FILTER: 'feed_type_filter',
  TRADE_TYPE: 'trade_type',
  ASSET_NAME: 'asset_name',
  CAIP19: 'caip19',
  PERPS_MARKET: 'perps_market',
} as const;
export const SocialLeaderboardEventValues = { TRADE_TYPE: { SPOT: 'spot', PERPS: 'perps' } } as const;

/** Tracks the events of the traders' screens. Always the same object. */
export const useSocialLeaderboardAnalytics = () => eventTracker;

/** Analytics properties of a position from which the user may start a trade. */
export function buildFollowTradingTokenContext(position: Position, source: string | undefined): AnalyticsProperties {
  const { SOURCE, TRADER_ADDRESS, TRADER_USERNAME, TRADE_TYPE, ASSET_NAME, CAIP19, PERPS_MARKET } =
    SocialLeaderboardEventProperties;
  const isPerp = isPerpPosition(position);
  const assetId = toPositionAssetId(position);
  // Spreading `undefined`, `''` or `false` adds nothing, so a missing source, trader or asset ID
  // leaves its key out. The username differs: a trader without one is reported with `''`. For a
  // perp with the symbol ETH, `asset_name` and `perps_market` are both 'ETH'.
  return {
    ...(source && { [SOURCE]: source }),
    ...(position.trader && {
      [TRADER_ADDRESS]: position.trader.address,
      [TRADER_USERNAME]: position.trader.username ?? '',
    }),
    [TRADE_TYPE]: SocialLeaderboardEventValues.TRADE_TYPE[isPerp ? 'PERPS' : 'SPOT'],
    [ASSET_NAME]: position.tokenSymbol,
    ...(assetId && { [CAIP19]: assetId }),
    ...(isPerp && { [PERPS_MARKET]: position.tokenSymbol }),
  };
}
