import { type RefreshSignal, trackExploreInteracted } from '~/components/UI/Trending';
import { strings } from '~/locales/i18n';
import { ExploreFeedSection } from '../parts/ExploreFeedSection';
import { ExploreTileCarousel } from '../parts/ExploreTileCarousel';
import { PerpsMarketTile, PerpsMarketTileSkeleton } from './PerpsMarketTile';
import { type PerpsFeedItem, usePerpsFeed } from './usePerpsFeed';

const SECTION = 'perps_crypto';

/** The most traded crypto markets. */
export function CryptoPerpsBlock({
  refresh,
  onViewAll,
}: {
  refresh?: RefreshSignal;
  onViewAll: (sortOptionId: string) => void;
}) {
  const { data, isLoading, defaultSortOptionId } = usePerpsFeed({ variant: 'crypto', refresh, withTileExtras: true });
  const viewAll = () => onViewAll(defaultSortOptionId);
  return (
    <ExploreFeedSection
      data={data}
      isLoading={isLoading}
      title={strings('trending.crypto_perps_section')}
      onViewAll={viewAll}
      testID="section-header-view-all-crypto_perps"
      tabName="Crypto"
      sectionName={SECTION}
    >
      <ExploreTileCarousel<PerpsFeedItem>
        data={data}
        isLoading={isLoading}
        keyExtractor={({ market }) => market.symbol}
        Skeleton={PerpsMarketTileSkeleton}
        renderItem={(item, position) => (
          <PerpsMarketTile
            item={item}
            testIdPrefix="crypto-tab-perps-market-tile-card"
            sourceSection={SECTION}
            onCardPress={() =>
              trackExploreInteracted({
                interaction_type: 'section_item_tapped',
                tab_name: 'Crypto',
                section_name: SECTION,
                asset_type: 'perp',
                position,
                item_clicked: item.market.symbol,
              })
            }
          />
        )}
        onViewMore={viewAll}
        testID="explore-crypto_perps-carousel"
        viewMoreTestID="crypto_perps-view-more-card"
      />
    </ExploreFeedSection>
  );
}
