import {
  HeaderSearch,
  Icon,
  IconSize,
  Screen,
  SectionDivider,
  SectionHeader,
  TabEmptyState,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Keyboard, ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { EXPLORE_QUICK_BUY_AB_KEY, EXPLORE_QUICK_BUY_VARIANTS } from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { useParams } from '~/util/navigation/navUtils';
import { EmptySearchResultState } from '../lists/EmptySearchResultState';
import { navigateToExplorePredictionsList, navigateToPerpsMarketList } from '../marketLists';
import { PerpsSectionProvider } from '../perps/PerpsSectionProvider';
import { DEFAULT_TAB } from '../tabs/tabNames';
import { TrendingViewSelectorsIDs as ids } from '../testIds';
import {
  TrendingQuickBuySheetProvider,
  useQuickBuySearchKeyboard,
  useTrendingQuickBuySheet,
} from '../tokens/TrendingQuickBuySheetProvider';
import { keyOf } from './BrowserSearchSections';
import { MAX_QUERY_LENGTH } from './feeds';
import { getViewMoreLabel } from './getViewMoreLabel';
import { type ListEntry, listEntries } from './listEntries';
import { SearchFeedSkeleton, SearchResultRow } from './SearchResultRow';
import { TapView } from './TapView';
import { type SectionState, useExploreSearch } from './useExploreSearch';
import { useScreenTransitionComplete } from './useScreenTransitionComplete';

type Params = NonNullable<RouteParams[typeof RouteNames.EXPLORE_SEARCH]>;

/** Searches tokens, stocks, markets and sites at once. */
export const ExploreSearch = () => (
  <TrendingQuickBuySheetProvider source="explore_search">
    <SearchScreen />
  </TrendingQuickBuySheetProvider>
);

function SearchScreen() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { tabName = DEFAULT_TAB } = useParams<Params>();
  const [query, setQuery] = useState('');
  const sections = useExploreSearch(query, useScreenTransitionComplete());
  const quickBuy = useTrendingQuickBuySheet();
  useQuickBuySearchKeyboard(quickBuy.isOpen, quickBuy.close);
  const { variant } = useABTest(EXPLORE_QUICK_BUY_AB_KEY, EXPLORE_QUICK_BUY_VARIANTS);
  const viewMore = useViewMore(query);
  const entries = listEntries(sections);

  const drawEntry = (entry: ListEntry) => {
    if (entry.type === 'skeleton') return <SearchFeedSkeleton key={`${entry.feedId}-skeleton`} feedId={entry.feedId} />;
    if (entry.type === 'header') {
      return (
        <Header key={entry.feedId} entry={entry} section={sections[entry.feedId]} query={query} onMore={viewMore} />
      );
    }
    const { feedId, data, sectionIndex } = entry;
    const canTrade = variant.showQuickTradeButton && (feedId === 'tokens' || feedId === 'stocks');
    return (
      <SearchResultRow
        key={`${feedId}-${keyOf(data)}`}
        feedId={feedId}
        item={data}
        index={sectionIndex}
        tabName={tabName}
        onQuickTrade={canTrade ? quickBuy.open : undefined}
      />
    );
  };
  return (
    <Screen
      isScrollable={false}
      hasGutter={false}
      header={
        <HeaderSearch
          variant="inline"
          value={query}
          onChangeText={setQuery}
          placeholder={strings('trending.search_placeholder')}
          onCancel={goBack}
          inputProps={{ autoFocus: true, maxLength: MAX_QUERY_LENGTH, testID: ids.EXPLORE_VIEW_SEARCH_TEXT_INPUT }}
          testID={ids.EXPLORE_VIEW_SEARCH_INPUT}
        />
      }
    >
      <LivePerps />
      <TapView onTap={Keyboard.dismiss}>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={tw('px-6 pb-8')}
          testID={ids.TRENDING_SEARCH_RESULTS_LIST}
        >
          {entries.map(drawEntry)}
          {entries.length === 0 ? (
            <NothingFound hasFailed={Object.values(sections).some((section) => section.hasFailed)} />
          ) : null}
        </ScrollView>
      </TapView>
    </Screen>
  );
}

type HeaderProps = {
  entry: Extract<ListEntry, { type: 'header' }>;
  section: SectionState;
  query: string;
  onMore: (section: SectionState) => void;
};

function Header({ entry: { title, isFirstHeader }, section, query, onMore }: HeaderProps) {
  const { feedId, items, isLoading, total } = section;
  const label = isLoading ? undefined : getViewMoreLabel(feedId, items.length, query, total);
  return (
    <View>
      {isFirstHeader ? null : <SectionDivider twClassName="mt-2" />}
      <SectionHeader
        title={title}
        titleProps={{ variant: TextVariant.HeadingSm }}
        endAccessory={
          label ? (
            <Touchable
              onPress={() => onMore(section)}
              accessibilityLabel={`${label} ${title}`}
              style={{ flexDirection: 'row', alignItems: 'center', minHeight: 44 }}
              pressedStyle={{ opacity: 0.5 }}
              testID={`search-view-more-${feedId}`}
            >
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {label}
              </Text>
              <Icon name="ArrowRight" size={IconSize.Sm} color="icon-alternative" />
            </Touchable>
          ) : null
        }
      />
    </View>
  );
}

/** Opens the full list of a section with the typed text as its search. */
function useViewMore(query: string) {
  const navigation = useNavigation<NavigationReference>();
  const text = query.trim();
  const { EXPLORE_SITES, PREDICT, WALLET } = RouteNames;
  return ({ feedId }: SectionState) => {
    const initialQuery = text || undefined;
    if (feedId === 'tokens') navigation.navigate(WALLET.TRENDING_TOKENS_FULL_VIEW, { initialQuery });
    else if (feedId === 'stocks') navigation.navigate(WALLET.RWA_TOKENS_FULL_VIEW, { initialQuery });
    else if (feedId === 'sites') navigation.navigate(EXPLORE_SITES, { initialQuery });
    else if (feedId === 'perps')
      navigateToPerpsMarketList(navigation, 'all', undefined, { initialSearch: initialQuery });
    else if (!text) navigateToExplorePredictionsList(navigation, 'trending');
    else
      navigation.navigate(PREDICT.ROOT, {
        screen: PREDICT.MARKET_LIST,
        params: { query: text, entryPoint: 'explore' },
      });
  };
}

/** Keeps the prices of markets live while the search is in sight. */
const LivePerps = () => (useIsFocused() ? <PerpsSectionProvider>{null}</PerpsSectionProvider> : null);

/** What could not be searched may well exist, so a failure is not reported as "No results". */
function NothingFound({ hasFailed }: { hasFailed: boolean }) {
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  if (mayAsk && !isOffline && !hasFailed) return <EmptySearchResultState />;
  const reason = !mayAsk ? 'switched_off' : isOffline ? 'offline' : 'load_failed';
  return <TabEmptyState twClassName="self-center py-12" description={strings(`trending.${reason}`)} />;
}
