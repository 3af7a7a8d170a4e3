import { useNavigation } from '@react-navigation/native';
import type { ComponentType } from 'react';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { ExploreTabKey } from '~/util/navigation/openExplore';
import { RobinhoodBanner } from '../banner/RobinhoodBanner';
import { RobinhoodBannerSurface } from '../banner/useRobinhoodBanner';
import { navigateToPerpsMarketList } from '../marketLists';
import { NewsSection } from '../news/NewsSection';
import { ExploreColumn } from '../parts/ExploreColumn';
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
import { TAB_NAMES } from './tabNames';

function NowTab() {
  return (
    <ExploreColumn
      testID={ids.EXPLORE_NOW_SCROLL_VIEW}
      sections={(refresh) => [
        { key: 'whats_happening', content: <NewsSection refresh={refresh} /> },
        { key: 'movers', content: <TokenMoversSection refresh={refresh} /> },
        { key: 'stocks', content: <StocksSection refresh={refresh} tabName="Now" />, isVerticalList: true },
        {
          key: 'predictions',
          content: (
            <WhileShown tabName={TAB_NAMES.now}>
              <PredictionsSection
                title={strings('trending.predictions')}
                category="trending"
                tabName={TAB_NAMES.now}
                refresh={refresh}
              />
            </WhileShown>
          ),
        },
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
            <WhileShown tabName={TAB_NAMES.crypto}>
              <PerpsSectionProvider>
                <CryptoPerpsBlock
                  refresh={refresh}
                  onViewAll={(sortOptionId) => navigateToPerpsMarketList(navigation, 'crypto', sortOptionId)}
                />
              </PerpsSectionProvider>
            </WhileShown>
          ),
        },
        {
          key: 'crypto_predictions',
          content: (
            <WhileShown tabName={TAB_NAMES.crypto}>
              <PredictionsSection
                title={strings('trending.crypto_predictions')}
                category="crypto"
                tabName={TAB_NAMES.crypto}
                refresh={refresh}
              />
            </WhileShown>
          ),
        },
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
            <WhileShown tabName={TAB_NAMES.rwas}>
              <PerpsSectionProvider>
                <RwaPerpsBlock
                  refresh={refresh}
                  onViewAll={(category, sortOptionId) => navigateToPerpsMarketList(navigation, category, sortOptionId)}
                />
              </PerpsSectionProvider>
            </WhileShown>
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
            <WhileShown tabName={TAB_NAMES.macro}>
              <PerpsSectionProvider>
                <MacroPerpsBlock
                  refresh={refresh}
                  onViewAll={(category, sortOptionId) => navigateToPerpsMarketList(navigation, category, sortOptionId)}
                />
              </PerpsSectionProvider>
            </WhileShown>
          ),
          isVerticalList: true,
        },
        {
          key: 'politics_predictions',
          content: (
            <WhileShown tabName={TAB_NAMES.macro}>
              <PredictionsSection
                title={strings('trending.politics_predictions')}
                category="politics"
                tabName={TAB_NAMES.macro}
                refresh={refresh}
              />
            </WhileShown>
          ),
        },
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
