import { useNavigation } from '@react-navigation/native';
import { CryptoMoversSkeleton, PillScrollList } from '~/components/UI/Perps';
import {
  type RefreshSignal,
  TimeOption,
  TokenMoverPill,
  trackTokenTapped,
  useTrendingTokens,
} from '~/components/UI/Trending';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { TokenDetailsSource } from '~/util/assets';
import { ExploreFeedSection, ExploreRowsSection } from '../parts/ExploreFeedSection';
import { TrendingViewSelectorsIDs as ids } from '../testIds';
import { TokenRowItem } from './TokenRowItem';

const { TRENDING_TOKENS_FULL_VIEW, RWA_TOKENS_FULL_VIEW } = RouteNames.WALLET;
const MOST_MOVERS = 10;
const MOST_ROWS = 5;

type SectionProps = { refresh?: RefreshSignal };

/** The tokens with the highest gains of the last 24 hours. */
export function TokenMoversSection({ refresh }: SectionProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const time = TimeOption.TwentyFourHours;
  const { data, isLoading } = useTrendingTokens({ refresh, time, limit: MOST_MOVERS });
  const place = { tabName: 'Now', sectionName: 'tokens_movers' };
  return (
    <ExploreFeedSection
      {...place}
      data={data}
      isLoading={isLoading}
      title={strings('trending.movers')}
      note={strings('trending.time_24h')}
      onViewAll={() => navigate(TRENDING_TOKENS_FULL_VIEW)}
      testID="section-header-view-all-movers"
    >
      <PillScrollList
        data={data}
        isLoading={isLoading}
        Skeleton={CryptoMoversSkeleton}
        keyExtractor={({ assetId }) => assetId}
        listTestId="explore-token-movers"
        renderItem={(token, index) => (
          <TokenMoverPill
            token={token}
            index={index}
            timeOption={time}
            source={TokenDetailsSource.ExploreNowMovers}
            onCardPress={(position) => trackTap(place, 'token', position, token)}
          />
        )}
      />
    </ExploreFeedSection>
  );
}

/** Stocks that are traded as tokens. */
export function StocksSection({ refresh, tabName }: SectionProps & { tabName: 'Now' | 'RWAs' }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { data, isLoading } = useTrendingTokens({ kind: 'stocks', refresh, limit: MOST_ROWS });
  const place = { tabName, sectionName: 'stocks' };
  return (
    <ExploreRowsSection
      {...place}
      data={data}
      isLoading={isLoading}
      title={strings('trending.stocks')}
      onViewAll={() => navigate(RWA_TOKENS_FULL_VIEW)}
      testID={ids.SECTION_HEADER_VIEW_ALL_STOCKS}
      renderRow={(token, index) => (
        <TokenRowItem
          key={token.assetId}
          token={token}
          index={index}
          tokenDetailsSource={tabName === 'Now' ? TokenDetailsSource.ExploreNowStocks : TokenDetailsSource.ExploreRwas}
          onCardPress={(position) => trackTap(place, 'stock', position, token)}
        />
      )}
    />
  );
}

export function TrendingTokensSection({ refresh }: SectionProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const { data, isLoading } = useTrendingTokens({ refresh, limit: MOST_ROWS });
  const place = { tabName: 'Crypto', sectionName: 'tokens_trending' };
  return (
    <ExploreRowsSection
      {...place}
      data={data}
      isLoading={isLoading}
      title={strings('trending.tokens')}
      onViewAll={() => navigate(TRENDING_TOKENS_FULL_VIEW)}
      testID={ids.SECTION_HEADER_VIEW_ALL_TOKENS}
      renderRow={(token, index) => (
        <TokenRowItem
          key={token.assetId}
          token={token}
          index={index}
          tokenDetailsSource={TokenDetailsSource.ExploreCrypto}
          onCardPress={(position) => trackTap(place, 'token', position, token)}
        />
      )}
    />
  );
}

type Tapped = Parameters<typeof trackTokenTapped>[0];

const trackTap = (
  { tabName, sectionName }: { tabName: string; sectionName: string },
  asset_type: Tapped['asset_type'],
  position: number,
  token: Tapped['token'],
) => trackTokenTapped({ tab_name: tabName, section_name: sectionName, asset_type, position, token });
