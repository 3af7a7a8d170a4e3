import { useNavigation } from '@react-navigation/native';
import type { ComponentType, ReactNode } from 'react';
import type { RefreshSignal } from '~/components/UI/Trending';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { ExploreTabKey } from '~/util/navigation/openExplore';
import { RobinhoodBanner } from '../banner/RobinhoodBanner';
import { RobinhoodBannerSurface } from '../banner/useRobinhoodBanner';
import { navigateToPerpsMarketList } from '../marketLists';
import { NewsSection } from '../news/NewsSection';
import { ExploreColumn } from '../parts/ExploreColumn';
import type { ExploreSection } from '../parts/ExploreSectionList';
import { WhileShown } from '../parts/WhileShown';
import { CryptoPerpsBlock } from '../perps/CryptoPerpsBlock';
import { MacroPerpsBlock, RwaPerpsBlock } from '../perps/PerpsCategoryBlock';
import { PerpsSectionProvider } from '../perps/PerpsSectionProvider';
import { PredictionsSection } from '../predictions/PredictionsSection';
import {
  EcosystemSitesSection,
  FavoriteSitesSection,
  PopularSitesSection,
  RecentSitesSection,
} from '../sites/sections';
import { TrendingViewSelectorsIDs as ids } from '../testIds';
import { StocksSection, TokenMoversSection, TrendingTokensSection } from '../tokens/sections';
import { TAB_NAMES, type TabName } from './tabNames';

/** Both wrappers hold live prices, which end when their tab is left. */
const LivePerps = ({ tabName, children }: { tabName: TabName; children: ReactNode }) => (
  <WhileShown tabName={tabName}>
    <PerpsSectionProvider>{children}</PerpsSectionProvider>
  </WhileShown>
);

const livePredictions = (
  key: 'predictions' | 'crypto_predictions' | 'politics_predictions',
  section: { category: 'trending' | 'crypto' | 'politics'; tabName: TabName; refresh: RefreshSignal },
): ExploreSection => ({
  key,
  content: (
    <WhileShown tabName={section.tabName}>
      <PredictionsSection {...section} title={strings(`trending.${key}`)} />
    </WhileShown>
  ),
});

function NowTab() {
  return (
    <ExploreColumn
      testID={ids.EXPLORE_NOW_SCROLL_VIEW}
      sections={(refresh) => [
        { key: 'whats_happening', content: <NewsSection refresh={refresh} /> },
        { key: 'movers', content: <TokenMoversSection refresh={refresh} /> },
        { key: 'stocks', content: <StocksSection refresh={refresh} tabName="Now" />, isVerticalList: true },
        livePredictions('predictions', { category: 'trending', tabName: TAB_NAMES.now, refresh }),
      ]}
    />
  );
}

function CryptoTab() {
  const navigation = useNavigation<NavigationReference>();
  return (
    <ExploreColumn
      testID={ids.EXPLORE_CRYPTO_SCROLL_VIEW}
      sections={(refresh) => [
        {
          key: 'tokens',
          content: (
            <>
              <RobinhoodBanner surface={RobinhoodBannerSurface.CryptoTab} />
              <TrendingTokensSection refresh={refresh} />
            </>
          ),
          isVerticalList: true,
        },
        {
          key: 'crypto_perps',
          content: (
            <LivePerps tabName={TAB_NAMES.crypto}>
              <CryptoPerpsBlock
                refresh={refresh}
                onViewAll={(sortOptionId) => navigateToPerpsMarketList(navigation, 'crypto', sortOptionId)}
              />
            </LivePerps>
          ),
        },
        livePredictions('crypto_predictions', { category: 'crypto', tabName: TAB_NAMES.crypto, refresh }),
      ]}
    />
  );
}

function RwasTab() {
  const navigation = useNavigation<NavigationReference>();
  return (
    <ExploreColumn
      testID={ids.EXPLORE_RWAS_SCROLL_VIEW}
      sections={(refresh) => [
        { key: 'stocks', content: <StocksSection refresh={refresh} tabName="RWAs" />, isVerticalList: true },
        {
          key: 'rwa_perps',
          content: (
            <LivePerps tabName={TAB_NAMES.rwas}>
              <RwaPerpsBlock
                refresh={refresh}
                onViewAll={(category, sortOptionId) => navigateToPerpsMarketList(navigation, category, sortOptionId)}
              />
            </LivePerps>
          ),
          isVerticalList: true,
        },
      ]}
    />
  );
}

function MacroTab() {
  const navigation = useNavigation<NavigationReference>();
  return (
    <ExploreColumn
      testID={ids.EXPLORE_MACRO_SCROLL_VIEW}
      sections={(refresh) => [
        {
          key: 'macro_perps',
          content: (
            <LivePerps tabName={TAB_NAMES.macro}>
              <MacroPerpsBlock
                refresh={refresh}
                onViewAll={(category, sortOptionId) => navigateToPerpsMarketList(navigation, category, sortOptionId)}
              />
            </LivePerps>
          ),
          isVerticalList: true,
        },
        livePredictions('politics_predictions', { category: 'politics', tabName: TAB_NAMES.macro, refresh }),
      ]}
    />
  );
}

const SitesTab = () => (
  <ExploreColumn
    testID={ids.EXPLORE_DAPPS_SCROLL_VIEW}
    sections={(refresh) => [
      { key: 'recents', content: <RecentSitesSection refresh={refresh} />, isVerticalList: true },
      { key: 'favorites', content: <FavoriteSitesSection refresh={refresh} />, isVerticalList: true },
      { key: 'ecosystems', content: <EcosystemSitesSection /> },
      { key: 'sites', content: <PopularSitesSection refresh={refresh} />, isVerticalList: true },
    ]}
  />
);

export const TAB_CONTENTS: Readonly<Record<ExploreTabKey, ComponentType>> = {
  now: NowTab,
  crypto: CryptoTab,
  rwas: RwasTab,
  macro: MacroTab,
  sites: SitesTab,
};
