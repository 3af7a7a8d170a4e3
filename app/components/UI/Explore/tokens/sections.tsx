import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { CryptoMoversSkeleton, PillScrollList } from '~/components/UI/Perps';
import { TokenListSkeleton } from '~/components/UI/Tokens';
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
import { ExploreSectionHeader } from '../parts/ExploreSectionHeader';
import { useIsEmptySection } from '../parts/ExploreSectionList';
import { TrendingViewSelectorsIDs as ids } from '../testIds';
import { TokenRowItem } from './TokenRowItem';

const { TRENDING_TOKENS_FULL_VIEW, RWA_TOKENS_FULL_VIEW } = RouteNames.WALLET;
const MOST_MOVERS = 10;
const MOST_ROWS = 5;

type SectionProps = { refresh?: RefreshSignal };

/** The tokens that rose most since yesterday. */
export function TokenMoversSection({ refresh }: SectionProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const time = TimeOption.TwentyFourHours;
  const { data, isLoading } = useTrendingTokens({ refresh, time, limit: MOST_MOVERS });
  const isEmpty = !isLoading && data.length === 0;
  useIsEmptySection(isEmpty);
  if (isEmpty) return null;
  return (
    <View>
      <ExploreSectionHeader
        title={strings('trending.movers')}
        note={strings('trending.time_24h')}
        onViewAll={() => navigate(TRENDING_TOKENS_FULL_VIEW)}
        testID="section-header-view-all-movers"
        tabName="Now"
        sectionName="tokens_movers"
      />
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
            onCardPress={(position) =>
              trackTokenTapped({
                tab_name: 'Now',
                section_name: 'tokens_movers',
                asset_type: 'token',
                position,
                token,
              })
            }
          />
        )}
      />
    </View>
  );
}

/** Stocks that are traded as tokens. */
export function StocksSection({ refresh, tabName }: SectionProps & { tabName: 'Now' | 'RWAs' }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { data, isLoading } = useTrendingTokens({ kind: 'stocks', refresh, limit: MOST_ROWS });
  const isEmpty = !isLoading && data.length === 0;
  useIsEmptySection(isEmpty);
  if (isEmpty) return null;
  return (
    <View>
      <ExploreSectionHeader
        title={strings('trending.stocks')}
        onViewAll={() => navigate(RWA_TOKENS_FULL_VIEW)}
        testID={ids.SECTION_HEADER_VIEW_ALL_STOCKS}
        tabName={tabName}
        sectionName="stocks"
      />
      {isLoading ? <TokenListSkeleton /> : null}
      {data.map((token, index) => (
        <TokenRowItem
          key={token.assetId}
          token={token}
          index={index}
          tokenDetailsSource={tabName === 'Now' ? TokenDetailsSource.ExploreNowStocks : TokenDetailsSource.ExploreRwas}
          onCardPress={(position) =>
            trackTokenTapped({ tab_name: tabName, section_name: 'stocks', asset_type: 'stock', position, token })
          }
        />
      ))}
    </View>
  );
}

export function TrendingTokensSection({ refresh }: SectionProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const { data, isLoading } = useTrendingTokens({ refresh, limit: MOST_ROWS });
  const isEmpty = !isLoading && data.length === 0;
  useIsEmptySection(isEmpty);
  if (isEmpty) return null;
  return (
    <View>
      <ExploreSectionHeader
        title={strings('trending.tokens')}
        onViewAll={() => navigate(TRENDING_TOKENS_FULL_VIEW)}
        testID={ids.SECTION_HEADER_VIEW_ALL_TOKENS}
        tabName="Crypto"
        sectionName="tokens_trending"
      />
      {isLoading ? <TokenListSkeleton /> : null}
      {data.map((token, index) => (
        <TokenRowItem
          key={token.assetId}
          token={token}
          index={index}
          tokenDetailsSource={TokenDetailsSource.ExploreCrypto}
          onCardPress={(position) =>
            trackTokenTapped({
              tab_name: 'Crypto',
              section_name: 'tokens_trending',
              asset_type: 'token',
              position,
              token,
            })
          }
        />
      ))}
    </View>
  );
}
