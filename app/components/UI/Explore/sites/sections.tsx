import { Skeleton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { type RefreshSignal, trackExploreInteracted } from '~/components/UI/Trending';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ExploreFeedSection, ExploreRowsSection } from '../parts/ExploreFeedSection';
import { ExploreTileCarousel } from '../parts/ExploreTileCarousel';
import { TrendingViewSelectorsIDs as ids } from '../testIds';
import { useFavoritesFeed, useNetworksFeed, useRecentsFeed } from './browserSites';
import { FavoriteSiteRowItem, SiteRowItem, SiteTile } from './SiteItems';
import type { SiteData } from './siteTexts';
import { useSitesFeed } from './useSitesData';

const tabName = 'Sites';
const MOST_ROWS = 5;

const trackTap = (section_name: string, position: number, { url }: SiteData) =>
  trackExploreInteracted({
    interaction_type: 'section_item_tapped',
    tab_name: tabName,
    section_name,
    asset_type: 'dapp',
    position,
    item_clicked: url,
  });

type Props = { refresh?: RefreshSignal };

export const RecentSitesSection = ({ refresh }: Props) => (
  <ExploreRowsSection
    {...useRecentsFeed({ refresh })}
    title={strings('trending.recents')}
    tabName={tabName}
    sectionName="sites_recents"
    renderRow={(site) => <SiteRowItem key={site.id} site={site} />}
  />
);

export const FavoriteSitesSection = ({ refresh }: Props) => (
  <ExploreRowsSection
    {...useFavoritesFeed({ refresh })}
    title={strings('trending.favorites')}
    tabName={tabName}
    sectionName="sites_favorites"
    renderRow={(site, index) => (
      <FavoriteSiteRowItem key={site.id} site={site} onCardPress={() => trackTap('sites_favorites', index, site)} />
    )}
  />
);

export function EcosystemSitesSection() {
  const { data, isLoading } = useNetworksFeed();
  return (
    <ExploreFeedSection
      data={data}
      isLoading={isLoading}
      title={strings('trending.ecosystems')}
      tabName={tabName}
      sectionName="sites_ecosystems"
    >
      <ExploreTileCarousel
        data={data}
        isLoading={isLoading}
        keyExtractor={({ id }) => id}
        Skeleton={TileSkeleton}
        renderItem={(site, index) => (
          <SiteTile site={site} onCardPress={() => trackTap('sites_ecosystems', index, site)} />
        )}
        testID="explore-ecosystems-carousel"
      />
    </ExploreFeedSection>
  );
}

const TileSkeleton = () => <Skeleton width={128} height={128} twClassName="rounded-2xl" />;

export function PopularSitesSection({ refresh }: Props) {
  const { navigate } = useNavigation<NavigationReference>();
  const { data, isLoading } = useSitesFeed({ refresh });
  return (
    <ExploreRowsSection
      data={data.slice(0, MOST_ROWS)}
      isLoading={isLoading}
      title={strings('trending.popular_sites')}
      onViewAll={() => navigate(RouteNames.EXPLORE_SITES)}
      testID={ids.SECTION_HEADER_VIEW_ALL_SITES}
      tabName={tabName}
      sectionName="sites_popular"
      renderRow={(site, index) => (
        <SiteRowItem key={site.id} site={site} onCardPress={() => trackTap('sites_popular', index, site)} />
      )}
    />
  );
}
