import { Skeleton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { TokenListSkeleton } from '~/components/UI/Tokens';
import { type RefreshSignal, trackExploreInteracted } from '~/components/UI/Trending';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ExploreSectionHeader } from '../parts/ExploreSectionHeader';
import { useIsEmptySection } from '../parts/ExploreSectionList';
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

export function RecentSitesSection({ refresh }: Props) {
  const { data } = useRecentsFeed({ refresh });
  useIsEmptySection(data.length === 0);
  if (data.length === 0) return null;
  return (
    <View>
      <ExploreSectionHeader title={strings('trending.recents')} tabName={tabName} sectionName="sites_recents" />
      {data.map((site) => (
        <SiteRowItem key={site.id} site={site} />
      ))}
    </View>
  );
}

export function FavoriteSitesSection({ refresh }: Props) {
  const { data } = useFavoritesFeed({ refresh });
  useIsEmptySection(data.length === 0);
  if (data.length === 0) return null;
  return (
    <View>
      <ExploreSectionHeader title={strings('trending.favorites')} tabName={tabName} sectionName="sites_favorites" />
      {data.map((site, index) => (
        <FavoriteSiteRowItem key={site.id} site={site} onCardPress={() => trackTap('sites_favorites', index, site)} />
      ))}
    </View>
  );
}

export function EcosystemSitesSection() {
  const { data, isLoading } = useNetworksFeed();
  return (
    <View>
      <ExploreSectionHeader title={strings('trending.ecosystems')} tabName={tabName} sectionName="sites_ecosystems" />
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
    </View>
  );
}

const TileSkeleton = () => <Skeleton width={128} height={128} twClassName="rounded-2xl" />;

export function PopularSitesSection({ refresh }: Props) {
  const { navigate } = useNavigation<NavigationReference>();
  const { data, isLoading } = useSitesFeed({ refresh });
  const isEmpty = !isLoading && data.length === 0;
  useIsEmptySection(isEmpty);
  if (isEmpty) return null;
  return (
    <View>
      <ExploreSectionHeader
        title={strings('trending.popular_sites')}
        onViewAll={() => navigate(RouteNames.EXPLORE_SITES)}
        testID={ids.SECTION_HEADER_VIEW_ALL_SITES}
        tabName={tabName}
        sectionName="sites_popular"
      />
      {isLoading ? <TokenListSkeleton /> : null}
      {data.slice(0, MOST_ROWS).map((site, index) => (
        <SiteRowItem key={site.id} site={site} onCardPress={() => trackTap('sites_popular', index, site)} />
      ))}
    </View>
  );
}
