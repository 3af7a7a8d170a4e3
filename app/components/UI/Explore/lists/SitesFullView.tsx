import { Screen, TabEmptyState, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { TokenListSkeleton } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { SiteRowItem } from '../sites/SiteItems';
import { useSitesData } from '../sites/useSitesData';
import { EmptySearchResultState } from './EmptySearchResultState';
import { TrendingListHeader } from './TrendingListHeader';

type Params = NonNullable<RouteParams[typeof RouteNames.EXPLORE_SITES]>;

/** All sites that the product recommends. */
export function SitesFullView() {
  const tw = useTailwind();
  const [query, setQuery] = useState(useParams<Params>().initialQuery);
  const { data, isLoading, isError, refetch } = useSitesData(query);
  return (
    <Screen
      isScrollable={false}
      hasGutter={false}
      header={<TrendingListHeader title={strings('trending.popular_sites')} query={query} onChangeQuery={setQuery} />}
      testID="explore-sites-full-view"
    >
      {isLoading ? (
        <View style={tw('px-6')}>
          <TokenListSkeleton />
        </View>
      ) : (
        <RecycledList
          data={data}
          keyExtractor={({ id }) => id}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={tw('pb-8')}
          renderItem={({ item }) => (
            <View style={tw('px-6')}>
              <SiteRowItem site={item} />
            </View>
          )}
          ListEmptyComponent={
            query?.trim() && !isError ? (
              <EmptySearchResultState />
            ) : (
              <TabEmptyState
                twClassName="self-center px-6 py-12"
                description={strings(isError ? 'trending.load_failed' : 'trending.nothing_there')}
                actionButtonText={strings('trending.try_again')}
                onAction={isError ? refetch : undefined}
              />
            )
          }
        />
      )}
    </Screen>
  );
}
