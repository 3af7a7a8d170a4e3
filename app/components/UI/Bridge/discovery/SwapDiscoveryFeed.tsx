import { SectionHeader, TextButton, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { TokenListSkeleton } from '~/components/UI/Tokens';
import {
  FilterSheets,
  TimeOption,
  TokenMoverPill,
  TrendingFilterBar,
  useFilterSheets,
  useTrendingFilters,
  useTrendingTokens,
} from '~/components/UI/Trending';
import type { TrendingRowAsset } from '~/components/UI/Watchlist';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { TokenDetailsSource } from '~/util/assets';
import { trackDiscoveryItemTap, trackDiscoverySeeAll } from './analytics';
import { DiscoveredTokenRow } from './DiscoveredTokenRow';
import { SwapDiscoveryFeedTestIds as ids, BridgeTrendingTokensSectionTestIds as sectionIds } from './testIds';
import { useBuyFromDiscovery } from './useBuyFromDiscovery';

const FIRST_ROWS = 5;
const MORE_ROWS = 10;
const DAY = TimeOption.TwentyFourHours;

type Sheets = ReturnType<typeof useFilterSheets>;
const SheetsContext = createContext<Sheets | undefined>(undefined);

/** Contains the filters of the suggestions, whose sheets cover the whole screen. */
export function SwapDiscoveryProvider({ children }: { children: ReactNode }) {
  const sheets = useFilterSheets(useTrendingFilters());
  return (
    <SheetsContext.Provider value={sheets}>
      <View style={{ flex: 1 }}>
        {children}
        <FilterSheets sheets={sheets} />
      </View>
    </SheetsContext.Provider>
  );
}

export function SwapDiscoveryFeed({ mode, isNearBottom }: { mode: string; isNearBottom: boolean }) {
  const sheets = useContext(SheetsContext);
  if (mode === 'empty') return null;
  if (mode !== 'control') return <SwapDiscoveryFeedContent />;
  return sheets ? <BridgeTrendingTokensSection sheets={sheets} isNearBottom={isNearBottom} /> : null;
}

function BridgeTrendingTokensSection({ sheets, isNearBottom }: { sheets: Sheets; isNearBottom: boolean }) {
  const tw = useTailwind();
  const { filters } = sheets;
  const { data, isLoading } = useTrendingTokens(filters);
  const buy = useBuyFromDiscovery();
  const [most, setMost] = useState(FIRST_ROWS);
  const wantsMore = most > FIRST_ROWS;
  // After the user has asked for more, further rows are added while scrolling.
  useEffect(() => {
    if (isNearBottom && wantsMore) setMost((count) => count + MORE_ROWS);
  }, [isNearBottom, wantsMore]);
  // Keep the section visible if a filter leaves no tokens, or the user could not reset the filter.
  const isUntouched = !filters.chainIds?.length;
  if (!isLoading && data.length === 0 && isUntouched) return null;
  return (
    <View style={tw('px-4 pt-2')} testID={sectionIds.SECTION}>
      <SectionHeader title={strings('trending.tokens')} />
      <View style={tw('-mx-6')}>
        <TrendingFilterBar
          sheets={sheets}
          testIDs={{
            option: sectionIds.PRICE_FILTER,
            network: sectionIds.NETWORK_FILTER,
            time: sectionIds.TIME_FILTER,
          }}
        />
      </View>
      {isLoading ? <TokenListSkeleton /> : null}
      <Rows tokens={data.slice(0, most)} sectionName="trending" time={filters.time} onBuy={buy} />
      {data.length > most ? (
        <TextButton onPress={() => setMost(most + MORE_ROWS)} twClassName="min-h-11" testID={sectionIds.SHOW_MORE}>
          {strings('trending.show_more')}
        </TextButton>
      ) : null}
    </View>
  );
}

function SwapDiscoveryFeedContent() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const hot = useTrendingTokens({ time: TimeOption.OneHour, limit: MORE_ROWS });
  const trending = useTrendingTokens({ limit: FIRST_ROWS });
  const stocks = useTrendingTokens({ kind: 'stocks', limit: FIRST_ROWS });
  const buy = useBuyFromDiscovery();
  const seeAll = () => {
    trackDiscoverySeeAll('hot_tokens');
    navigate(RouteNames.WALLET.TRENDING_TOKENS_FULL_VIEW);
  };
  return (
    <View style={tw('gap-3 px-4 pt-2')} testID={ids.ROOT}>
      {hot.data.length > 0 ? (
        <View>
          <SectionHeader
            title={strings('trending.hot_tokens')}
            endAccessory={
              <TextButton onPress={seeAll} testID={ids.HOT_TOKENS_VIEW_ALL}>
                {strings('trending.view_all')}
              </TextButton>
            }
          />
          <ScrollView
            horizontal
            showsHorizontalScrollIndicator={false}
            style={tw('-mx-4')}
            contentContainerStyle={tw('gap-2 px-4 py-2')}
            testID={ids.HOT_TOKENS_LIST}
          >
            {hot.data.map((token, index) => (
              <TokenMoverPill
                key={token.assetId}
                token={token}
                index={index}
                timeOption={TimeOption.OneHour}
                source={TokenDetailsSource.Swap}
                onPress={() => {
                  trackDiscoveryItemTap({ sectionName: 'hot_tokens', assetType: 'token', index, token });
                  buy(token);
                }}
              />
            ))}
          </ScrollView>
        </View>
      ) : null}
      {trending.data.length > 0 ? (
        <View testID={ids.TRENDING_LIST}>
          <SectionHeader title={strings('trending.tokens')} />
          <Rows tokens={trending.data} sectionName="trending" time={DAY} onBuy={buy} />
        </View>
      ) : null}
      {stocks.data.length > 0 ? (
        <View testID={ids.STOCKS_LIST}>
          <SectionHeader title={strings('trending.stocks')} />
          <Rows tokens={stocks.data} sectionName="stocks" time={DAY} onBuy={buy} />
        </View>
      ) : null}
    </View>
  );
}

type RowsProps = {
  tokens: readonly TrendingRowAsset[];
  sectionName: 'trending' | 'stocks';
  time: TimeOption;
  onBuy: (token: TrendingRowAsset) => void;
};

const Rows = ({ tokens, sectionName, time, onBuy }: RowsProps) =>
  tokens.map((token, index) => (
    <DiscoveredTokenRow
      key={token.assetId}
      token={token}
      time={time}
      onPress={() => {
        trackDiscoveryItemTap({
          sectionName,
          assetType: sectionName === 'stocks' ? 'stock' : 'token',
          index,
          token,
        });
        onBuy(token);
      }}
    />
  ));
