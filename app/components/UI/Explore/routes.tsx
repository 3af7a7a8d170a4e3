import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { ExploreFeed } from './ExploreFeed';
import { SitesFullView } from './lists/SitesFullView';
import { RWATokensFullView, TrendingTokensFullView } from './lists/TokenLists';
import { ExploreSearch } from './search/ExploreSearch';

const { EXPLORE_SEARCH, EXPLORE_SITES, TRENDING_FEED, WALLET } = RouteNames;

/** The screens of the Explore tab. */
export const ExploreHome = createStack({ [TRENDING_FEED]: { getComponent: () => ExploreFeed } });

export const EXPLORE_SCREENS: ScreenTable = {
  [EXPLORE_SEARCH]: { getComponent: () => ExploreSearch },
  [EXPLORE_SITES]: { getComponent: () => SitesFullView },
  [WALLET.TRENDING_TOKENS_FULL_VIEW]: { getComponent: () => TrendingTokensFullView },
  [WALLET.RWA_TOKENS_FULL_VIEW]: { getComponent: () => RWATokensFullView },
};
