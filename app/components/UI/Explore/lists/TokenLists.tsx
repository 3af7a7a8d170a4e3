/*
 * Builds the full lists of tokens and stocks from one shared component. Filters and query live in
 * that component: the filters drive the trending feed, and a query with text switches the rows to
 * search results. Each screen wraps the list in a quick-buy provider, because the list takes the
 * sheet's open and close functions from it. The filter bar and the filter sheets share one
 * `sheets` object, which links the buttons to what they open.
 */
import { useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import {
  FilterSheets,
  getPriceChangeFieldKey,
  TrendingFilterBar,
  trackTokenTapped,
  useFilterSheets,
  useTrendingFilters,
  useTrendingTokens,
} from '~/components/UI/Trending';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { TokenDetailsSource } from '~/util/assets';
import { useParams } from '~/util/navigation/navUtils';
import { RobinhoodBanner } from '../banner/RobinhoodBanner';
import { RobinhoodBannerSurface } from '../banner/useRobinhoodBanner';
import { useFoundTokens } from '../search/useFoundTokens';
import { TrendingViewSelectorsIDs as ids } from '../testIds';
import { TokenRowItem } from '../tokens/TokenRowItem';
import {
  TrendingQuickBuySheetProvider,
  useQuickBuySearchKeyboard,
  useTrendingQuickBuySheet,
} from '../tokens/TrendingQuickBuySheetProvider';
import { ExploreListView } from './ExploreListView';

/**
 * Both lists read their route parameters through this type.
 */
type Params = NonNullable<RouteParams[typeof RouteNames.WALLET.TRENDING_TOKENS_FULL_VIEW]>;
type Kind = 'tokens' | 'stocks';

/** All trending tokens, with filters for network, order and period. */
export const TrendingTokensFullView = () => (
  <TrendingQuickBuySheetProvider source="explore_crypto">
    <TokenList kind="tokens" />
  </TrendingQuickBuySheetProvider>
);

/** All stocks that are traded as tokens. */
export const RWATokensFullView = () => (
  <TrendingQuickBuySheetProvider source="explore_stocks">
    <TokenList kind="stocks" />
  </TrendingQuickBuySheetProvider>
);

/**
 * What differs between the two lists. `title` is a translation key, resolved only at render, and
 * `assetType` is reported when a row is tapped.
 */
const LOOKS = {
  tokens: { title: 'trending.tokens', headerTestID: ids.TRENDING_TOKENS_HEADER, assetType: 'token' },
  stocks: { title: 'trending.stocks', headerTestID: ids.RWA_TOKENS_HEADER, assetType: 'stock' },
} as const;

/**
 * Must be rendered below `TrendingQuickBuySheetProvider`, as it reads the quick-buy sheet.
 */
function TokenList({ kind }: { kind: Kind }) {
  const tw = useTailwind();
  const { initialNetwork, initialQuery, tokenDetailsSource } = useParams<Params>();
  // Undefined means that the search is closed, and an empty string that it is open but blank.
  const [query, setQuery] = useState(initialQuery);
  const filters = useTrendingFilters(initialNetwork);
  const sheets = useFilterSheets(filters);
  // Trimming makes " btc " search for "btc". A blank query becomes an empty string, so the
  // trending rows and the banner stay until something is typed.
  const text = query?.trim() ?? '';
  // Both hooks run on each render, since hooks can't be called conditionally; `feed` below picks
  // one result.
  const trending = useTrendingTokens({ kind, ...filters });
  // Of the filters, only the network reaches the search. Order and period apply to the trending
  // feed alone.
  const found = useFoundTokens(text, { kind, chainIds: filters.chainIds });
  const quickBuy = useTrendingQuickBuySheet();
  useQuickBuySearchKeyboard(quickBuy.isOpen, quickBuy.close);
  const { title, headerTestID, assetType } = LOOKS[kind];
  // A source from the route wins, so a visit that began at a banner keeps that origin; otherwise
  // the kind of list decides.
  const source = (tokenDetailsSource ??
    (kind === 'stocks'
      ? TokenDetailsSource.ExploreStocksList
      : TokenDetailsSource.ExploreTrendingList)) as TokenDetailsSource;

  // During a search, `changeOver` is left undefined, because the chosen period doesn't apply to
  // found tokens. The banner belongs to the unsearched token list only. Taps are reported under a
  // name built from the kind, such as `stocks_full_list`. The sheets are rendered beside the list,
  // not within its scrolling content.
  return (
    <View style={tw('flex-1')}>
      <ExploreListView
        header={{
          title: strings(title),
          query,
          onChangeQuery: setQuery,
          testID: headerTestID,
          backButtonTestID: kind === 'stocks' ? ids.RWA_TOKENS_HEADER_BACK_BUTTON : undefined,
        }}
        feed={text ? found : trending}
        filters={<TrendingFilterBar sheets={sheets} testIDs={{ network: ids.ALL_NETWORKS_BUTTON }} />}
        banner={
          kind === 'tokens' && !text ? <RobinhoodBanner surface={RobinhoodBannerSurface.TrendingList} /> : undefined
        }
        keyExtractor={({ assetId }) => assetId}
        renderRow={(token, index) => (
          <TokenRowItem
            token={token}
            index={index}
            tokenDetailsSource={source}
            changeOver={text ? undefined : getPriceChangeFieldKey(filters.time)}
            onQuickTrade={quickBuy.open}
            onCardPress={(position) =>
              trackTokenTapped({ section_name: `${kind}_full_list`, asset_type: assetType, position, token })
            }
          />
        )}
      />
      <FilterSheets sheets={sheets} />
    </View>
  );
}
