import { Skeleton } from '@nembra/design-system';
import type { PerpsMarketData } from '@nembra/perps-controller';
import type { PredictMarketRecord } from '@nembra/predict-controller';
import { View } from 'react-native';
import { getCaipChainIdFromAssetId, trackExploreInteracted } from '~/components/UI/Trending';
import type { TrendingRowAsset } from '~/components/UI/Watchlist';
import { TokenDetailsSource } from '~/util/assets';
import { PerpsRowItem } from '../perps/PerpsRowItem';
import { PredictionSearchRowItem } from '../predictions/PredictionItems';
import { SiteRowItem } from '../sites/SiteItems';
import type { SiteData } from '../sites/siteTexts';
import { TokenRowItem } from '../tokens/TokenRowItem';
import { MAX_ITEMS_PER_SECTION, type SearchFeedId } from './feeds';

type SearchResultRowProps = {
  feedId: SearchFeedId;
  item: unknown;
  /** Position within its section. */
  index: number;
  /** The tab from which the search was opened. */
  tabName: string;
  onQuickTrade?: (token: TrendingRowAsset) => void;
};

/** One search result, in the row of its kind. */
export function SearchResultRow({ feedId, item, index, tabName, onQuickTrade }: SearchResultRowProps) {
  const place = { interaction_type: 'section_item_tapped', tab_name: tabName, position: index } as const;
  if (feedId === 'perps') {
    const market = item as PerpsMarketData;
    return (
      <PerpsRowItem
        market={market}
        sourceSection="explore_search"
        onCardPress={() =>
          trackExploreInteracted({
            ...place,
            section_name: 'search_perps',
            asset_type: 'perp',
            item_clicked: market.symbol,
          })
        }
      />
    );
  }
  if (feedId === 'predictions') return <PredictionSearchRowItem market={item as PredictMarketRecord} />;
  if (feedId === 'sites') {
    const site = item as SiteData;
    return (
      <SiteRowItem
        site={site}
        onCardPress={() =>
          trackExploreInteracted({
            ...place,
            section_name: 'search_sites',
            asset_type: 'dapp',
            item_clicked: site.url,
          })
        }
      />
    );
  }
  const token = item as TrendingRowAsset;
  return (
    <TokenRowItem
      token={token}
      index={index}
      tokenDetailsSource={TokenDetailsSource.ExploreSearch}
      onQuickTrade={onQuickTrade}
      onCardPress={() =>
        trackExploreInteracted({
          ...place,
          section_name: `search_${feedId}`,
          asset_type: feedId === 'stocks' ? 'stock' : 'token',
          token_symbol: token.symbol,
          chain_id: getCaipChainIdFromAssetId(token.assetId),
          item_clicked: token.assetId,
        })
      }
    />
  );
}

const ROWS = Array.from({ length: MAX_ITEMS_PER_SECTION }, (_, index) => `row-${index}`);

export const SearchFeedSkeleton = ({ feedId }: { feedId: SearchFeedId }) => (
  <View testID={`search-skeleton-${feedId}`}>
    {ROWS.map((row) => (
      <View key={row} style={{ height: 72, justifyContent: 'center' }}>
        <Skeleton height={40} />
      </View>
    ))}
  </View>
);
