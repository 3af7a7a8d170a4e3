import { type CaipChainId, toAssetId } from '@nembra/primitives';
import { KestlyticsEvents } from '~/core/Analytics';
import { ImpactMoment, playImpact } from '~/util/haptics';
import {
  SocialLeaderboardEventProperties as Property,
  useSocialLeaderboardAnalytics,
  SocialLeaderboardEventValues as Value,
} from '../frame/analytics';
import type { TypeFilter } from '../leaderboard/filters';
import { useOpenMarket } from '../trade/useOpenMarket';
import type { FeedRow, SpotFeedRow } from './feedRows';
import type { FeedAudience } from './useTraderFeed';

const SOURCE = 'trader_feed';

type Options = {
  audience: FeedAudience;
  filter: TypeFilter;
  onQuickBuy?: (target: Pick<SpotFeedRow, 'tokenAddress' | 'tokenSymbol' | 'tokenName' | 'chain'>) => void;
};

export function useFeedTrade({ audience, filter, onQuickBuy }: Options) {
  const { track } = useSocialLeaderboardAnalytics();
  const openMarket = useOpenMarket(SOURCE);

  return (row: FeedRow): void => {
    void playImpact(ImpactMoment.PrimaryCTA);
    const common = {
      [Property.SOURCE]: SOURCE,
      [Property.TRADER_ADDRESS]: row.traderAddress,
      [Property.TRADER_USERNAME]: row.username,
      [Property.FEED_ACTION]: row.action,
      [Property.FEED_AUDIENCE]: audience,
      [Property.FEED_TYPE_FILTER]: filter,
    };
    if (row.type === 'spot') {
      const { tokenAddress, tokenSymbol, tokenName, chain } = row;
      const assetId = toAssetId(tokenAddress, chain as CaipChainId);
      track(KestlyticsEvents.SOCIAL_TRADER_FEED_ITEM_TRADE_CLICKED, {
        ...common,
        [Property.TRADE_TYPE]: Value.TRADE_TYPE.SPOT,
        [Property.ASSET_NAME]: tokenSymbol,
        ...(assetId && { [Property.CAIP19]: assetId }),
      });
      onQuickBuy?.({ tokenAddress, tokenSymbol, tokenName, chain });
      return;
    }
    track(KestlyticsEvents.SOCIAL_TRADER_FEED_ITEM_TRADE_CLICKED, {
      ...common,
      [Property.TRADE_TYPE]: Value.TRADE_TYPE.PERPS,
      [Property.ASSET_NAME]: row.marketSymbol,
      [Property.PERPS_MARKET]: row.tradeSymbol,
    });
    openMarket({ symbol: row.tradeSymbol, name: row.marketName });
  };
}
