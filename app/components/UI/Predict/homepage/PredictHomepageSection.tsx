/*
 * Shows the user's open bets on the home screen, or markets to bet on when there are none. The
 * exported component is a gate that mounts the content once two settings are on. The content waits
 * for the positions first, because their number decides whether a discovery query is enabled, and
 * the experiment decides which one: the trending carousel or the sports list. Featured markets
 * from a live series and from fixed slots are drawn below in either case, and slot markets are
 * left out of the discovered ones. One origin object carries the attribution of bets down to the
 * rows and tiles.
 */
import { ListItem, Skeleton, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { PREDICT_BALANCE_CHAIN_ID, PredictEventValues, type PredictMarketRecord } from '@nembra/predict-controller';
import { useIsFocused, useNavigation } from '@react-navigation/native';
import type { ComponentProps } from 'react';
import { ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { type HomepageSectionProps, HomepageSectionTitle, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { strings, type TextKey } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { useOpenFeed } from '../frame/useOpenFeed';
import { usePredictNavigation } from '../frame/usePredictNavigation';
import { useLiveSeriesMarkets } from '../home/useLiveSeriesMarkets';
import { getPositionsPnl } from '../portfolio/getPositionsPnl';
import { isOpenPosition, usePredictPositions } from '../portfolio/usePredictPositions';
import { PredictPositionRow } from '../positions/PredictPositionRow';
import { usePredictMarketData } from '../queries/useMarketLists';
import { type DiscoveryGlyph, HomepagePredictDiscoveryMaterialGlyph } from './HomepagePredictDiscoveryMaterialGlyph';
import {
  MAX_MARKETS_DISPLAYED,
  useHomepagePredictMarketSlots,
  usePredictHomepageDiscoveryExperiment,
  usePredictMarketsForHomepage,
  useTreatmentDiscoveryFeedsLoading,
} from './hooks';
import {
  HomepagePredictMarketRow,
  HomepagePredictMarketTile,
  HomepagePredictTileSkeleton,
  PredictPositionRowSkeleton,
} from './markets';
import { HOMEPAGE_PREDICT_EVENT_SLOTS, HOMEPAGE_PREDICT_SERIES_SLOT } from './slots';
import { getPredictHomepageUnrealizedPnlRowState } from './unrealizedPnl';

const { PREDICT } = RouteNames;
const entryPoint = PredictEventValues.ENTRY_POINT.HOME_SECTION;
/**
 * Stable keys for three placeholders, as many as SPORTS_DISPLAYED, so a full list of games takes
 * the same number of rows.
 */
const PLACES = ['one', 'two', 'three'];
/**
 * Lives outside the component so that useLiveSeriesMarkets receives the same array in each render.
 */
const SERIES = [HOMEPAGE_PREDICT_SERIES_SLOT.series];
const SPORTS_DISPLAYED = 3;

/** Predictions on the wallet's home screen: the user's positions, or else markets to discover. */
export function PredictHomepageSection(section: HomepageSectionProps) {
  const isOffered = useSelector(selectPredictEnabledFlag);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  // Hooks cannot be called conditionally, so the content is a component of its own. With either
  // setting off it is not mounted and none of its queries start.
  return isOffered && mayAsk ? <PredictSectionContent {...section} /> : null;
}

function PredictSectionContent(section: HomepageSectionProps) {
  const tw = useTailwind();
  const isFocused = useIsFocused();
  const { navigate } = useNavigation<NavigationReference>();
  // Every user who has bet has this network.
  const mayHavePositions = useSelector(
    (state: RootState) => selectNetworkConfigurationByChainId(state, PREDICT_BALANCE_CHAIN_ID) !== undefined,
  );
  // Without the network this query stays disabled. Live prices are requested just while the screen
  // is focused.
  const positions = usePredictPositions({ enabled: mayHavePositions, livePriceUpdates: isFocused });
  const open = positions.positions.filter(isOpenPosition);
  // Also true while the positions are still loading, which is why the discovery queries and their
  // lists test areLoading as well.
  const isEmpty = open.length === 0;
  // While the venue is unavailable the query is retried, and the markets below must not disappear each time.
  const areLoading = mayHavePositions && positions.isLoading && !positions.isFetched;
  const { isTreatmentDiscovery, predictEmptyStateActiveAbTests } = usePredictHomepageDiscoveryExperiment();
  const slots = useHomepagePredictMarketSlots({ enabled: true });
  // This query and the next need opposite values of isTreatmentDiscovery, so at most one of them
  // is enabled. With open positions, neither is.
  const trending = usePredictMarketsForHomepage(MAX_MARKETS_DISPLAYED, {
    enabled: isEmpty && !areLoading && !isTreatmentDiscovery,
  });
  // Asks for 3 + 2 = 5 games. If both slot markets are among them, three are still left to show
  // after filtering.
  const sports = usePredictMarketData({
    category: 'sports',
    pageSize: SPORTS_DISPLAYED + HOMEPAGE_PREDICT_EVENT_SLOTS.length,
    enabled: isEmpty && !areLoading && isTreatmentDiscovery,
  });
  // An open position ends the empty state and resets this hook, so a later empty state counts as a
  // first load again.
  const isDiscoveryLoading = useTreatmentDiscoveryFeedsLoading({
    isTreatmentDiscovery: isEmpty && isTreatmentDiscovery,
    isDiscoveryFetching: sports.isFetching,
  });
  const series = useLiveSeriesMarkets(SERIES, { isEnabled: isFocused });
  // The series comes first, then the slots in their fixed order. Neither depends on isEmpty, so
  // users with positions see these rows too.
  const featured = [...series, ...slots.marketData];
  // The featured markets and the coins' periods have rows of their own.
  const isElsewhere = ({ id }: PredictMarketRecord) => slots.marketData.some((market) => market.id === id);
  // A market of any series is dropped here, not just one of the series in SERIES.
  const others = trending.markets.filter((market) => market.series.length === 0 && !isElsewhere(market));
  // The filter must run before the cut. If the first two of five games are featured, cutting to
  // three first would leave one row instead of three.
  const games = sports.marketData.filter((market) => !isElsewhere(market)).slice(0, SPORTS_DISPLAYED);
  const discovered = isTreatmentDiscovery ? games : others;
  // Bets are attributed to the variant of the experiment that the user sees.
  const origin = { entryPoint, ...(isEmpty && { transactionActiveAbTests: predictEmptyStateActiveAbTests }) };
  // The trending hook returns isFetching under the name isLoading, so this is true during a
  // refetch as well. The live series does not count towards loading.
  const isLoading = areLoading || slots.isLoading || (isEmpty && (trending.isLoading || isDiscoveryLoading));
  // One failed request must not reject the whole refresh, hence allSettled. It also accepts the
  // false left by a skipped query, so a list that is not in use is not fetched. The live series is
  // not refetched here.
  const refresh = async () => {
    await Promise.allSettled([
      mayHavePositions && positions.refetch(),
      slots.refetch(),
      isEmpty && (isTreatmentDiscovery ? sports.refetch() : trending.refetch()),
    ]);
  };

  // The section stays enabled while loading, and is disabled when loading ends with no position,
  // featured market or discovered market. The item count leaves out the featured rows. A refetch
  // of the carousel keeps its tiles, because skeletons also require that no tile is left to show.
  return (
    <HomepageSectionWrapper
      {...section}
      enabled={isLoading || !isEmpty || featured.length + discovered.length > 0}
      viewed
      refresh={refresh}
      isLoading={isLoading}
      isEmpty={isEmpty}
      itemCount={isEmpty ? discovered.length : open.length}
      analyticsName="predict"
    >
      <HomepageSectionTitle
        name="predictions"
        title={strings('homepage.sections.predictions')}
        onPress={() => navigate(PREDICT.ROOT, { screen: isEmpty ? PREDICT.MARKET_LIST : PREDICT.POSITIONS })}
      />
      {areLoading ? <PredictPositionRowSkeleton /> : <Positions positions={open} />}
      {isEmpty && !areLoading && isTreatmentDiscovery ? (
        <DiscoveryList markets={games} isLoading={isDiscoveryLoading} origin={origin} />
      ) : null}
      {isEmpty && !areLoading && !isTreatmentDiscovery ? (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          style={tw('-mx-6')}
          contentContainerStyle={tw('gap-3 px-6 py-2')}
        >
          {trending.isLoading && others.length === 0
            ? PLACES.map((place) => <HomepagePredictTileSkeleton key={place} />)
            : others
                .slice(0, MAX_MARKETS_DISPLAYED)
                .map((market) => <HomepagePredictMarketTile key={market.id} market={market} {...origin} />)}
        </ScrollView>
      ) : null}
      {featured.map((market) => (
        <HomepagePredictMarketRow key={market.id} market={market} {...origin} />
      ))}
    </HomepageSectionWrapper>
  );
}

/**
 * Has a colour for each tone of UnrealizedPnlRowState. A new tone there needs an entry here, or
 * the lookup by pnl.tone no longer compiles.
 */
const TONES = {
  positive: TextColor.SuccessDefault,
  negative: TextColor.ErrorDefault,
  neutral: TextColor.TextAlternative,
} as const;

/**
 * Taken from the hook's return value, so it follows changes to the shape of a position.
 */
type Position = ReturnType<typeof usePredictPositions>['positions'][number];

function Positions({ positions }: { positions: readonly Position[] }) {
  const tw = useTailwind();
  const privacyMode = useSelector(selectPrivacyMode);
  const { navigateToMarketDetails } = usePredictNavigation();
  // The total covers all open positions, although at most MAX_MARKETS_DISPLAYED of them are
  // listed.
  const { amount: cashUpnl, percent: percentUpnl } = getPositionsPnl(positions);
  // This component is mounted after the positions have loaded, so the total can be computed at
  // once and is never reported as loading. An empty list hides the total and draws no rows.
  const pnl = getPredictHomepageUnrealizedPnlRowState({
    hasPositions: positions.length > 0,
    privacyMode,
    isPnlLoading: false,
    pnl: { cashUpnl, percentUpnl },
  });
  return (
    <>
      {pnl.show ? (
        <View style={tw('min-h-11 flex-row items-center justify-between')} testID="homepage-predict-pnl">
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('predict.unrealized_pnl')}
          </Text>
          {pnl.isLoading ? (
            <Skeleton width={96} height={18} />
          ) : (
            <Text variant={TextVariant.BodySm} color={TONES[pnl.tone]}>
              {pnl.valueText}
            </Text>
          )}
        </View>
      ) : null}
      {positions.slice(0, MAX_MARKETS_DISPLAYED).map((position) => (
        <PredictPositionRow
          key={position.id}
          position={position}
          onPress={() =>
            navigateToMarketDetails(
              { marketId: position.marketId, entryPoint, title: position.title, image: position.icon },
              { throughRoot: true },
            )
          }
        />
      ))}
    </>
  );
}

/**
 * The order here is the order on the screen. The feedId selects the feed to open and is also the
 * row's key and part of its test ID, so it must be unique.
 */
const SUBJECTS: { feedId: string; label: TextKey; glyph: DiscoveryGlyph }[] = [
  { feedId: 'live', label: 'predict.home.live_now', glyph: 'sportsSoccer' },
  { feedId: 'sports', label: 'predict.category.sports', glyph: 'emojiEvents' },
  { feedId: 'crypto', label: 'predict.category.crypto', glyph: 'currencyBitcoin' },
];

type RowProps = ComponentProps<typeof HomepagePredictMarketRow>;

function DiscoveryList({
  markets,
  isLoading,
  origin,
}: {
  markets: RowProps['market'][];
  isLoading: boolean;
  /**
   * Whatever a row needs besides its market. The fields are spread into the rows one by one, so
   * the memoized rows compare the fields and not this object, which is new in each render.
   */
  origin: Omit<RowProps, 'market'>;
}) {
  const tw = useTailwind();
  const openFeed = useOpenFeed();
  // The subjects do not depend on the query and can be used while the games below are still
  // placeholders.
  return (
    <>
      {SUBJECTS.map(({ feedId, label, glyph }) => (
        <ListItem
          key={feedId}
          avatar={
            <View style={tw('h-10 w-10 items-center justify-center rounded-xl bg-muted')}>
              <HomepagePredictDiscoveryMaterialGlyph name={glyph} />
            </View>
          }
          title={strings(label)}
          onPress={() => openFeed({ feedId, entryPoint })}
          testID={`homepage-predict-subject-${feedId}`}
        />
      ))}
      {isLoading
        ? PLACES.map((place) => <PredictPositionRowSkeleton key={place} />)
        : markets.map((market) => <HomepagePredictMarketRow key={market.id} market={market} {...origin} />)}
    </>
  );
}
