/*
 * Shows the recommended sites as a searchable full list, with one query state that drives both the
 * header and the feed.
 */
import { useState } from 'react';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { SiteRowItem } from '../sites/SiteItems';
import { useSitesData } from '../sites/useSitesData';
import { ExploreListView } from './ExploreListView';

type Params = NonNullable<RouteParams[typeof RouteNames.EXPLORE_SITES]>;

/** All recommended sites. */
export function SitesFullView() {
  // The route's query is only the starting value; later typing replaces it. Undefined starts with
  // the title, while a string opens the search field.
  const [query, setQuery] = useState(useParams<Params>().initialQuery);
  return (
    <ExploreListView
      header={{ title: strings('trending.popular_sites'), query, onChangeQuery: setQuery }}
      feed={useSitesData(query)}
      keyExtractor={({ id }) => id}
      renderRow={(site) => <SiteRowItem site={site} />}
      testID="explore-sites-full-view"
    />
  );
}
