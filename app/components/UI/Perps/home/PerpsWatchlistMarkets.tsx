/*
 * Shows the watched markets on the perps home, in one of two variants picked by a feature flag.
 * Both turn the stored symbols into market objects through one shared hook, and share the handlers
 * for opening a market and for the see-all button. The newer variant also offers suggestions while
 * the watchlist is short, each with a star beside the row. A press on a row goes to the caller's
 * handler if there is one, and otherwise navigates with a tab chosen from the live account data.
 */
import { AnimationDuration, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE, type PerpsMarketData } from '@nembra/perps-controller';
import { useMemo } from 'react';
import { View } from 'react-native';
import Animated, { FadeIn, LinearTransition } from 'react-native-reanimated';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { selectPerpsWatchlistEnabledFlag } from '~/selectors/featureFlagController/perps';
import { type ActiveAbTests, usePerpsNavigation } from '../frame/usePerpsNavigation';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { PerpsMarketRow } from '../markets/PerpsMarketRow';
import { PerpsRowPlaceholder } from '../markets/PerpsRowPlaceholder';
import { getSuggestedWatchlistMarkets } from '../markets/suggestedMarkets';
import { useWatchlistSymbols } from '../markets/useWatchlist';
import { WatchStar } from '../markets/WatchStar';
import { usePerpsStream } from '../providers/PerpsStreamProvider';
import { FirstFew, PerpsHomeSectionFrame } from './PerpsHomeSection';

export type PerpsWatchlistMarketsProps = {
  /** The markets that can be suggested, the most traded first. */
  markets: readonly PerpsMarketData[];
  /**
   * Read by the variant with suggestions, where it matters just while the market list is still
   * empty.
   */
  isLoading?: boolean;
  source: string;
  source_section?: string;
  transactionActiveAbTests?: ActiveAbTests;
  /**
   * Replaces the built-in navigation completely, so the source fields, A/B tests and tab choice
   * are not used when this is set.
   */
  onMarketPress?: (market: PerpsMarketData) => void;
  onSeeAll?: () => void;
};

/** The user's watchlist, filled up with suggestions. */
export function PerpsWatchlistMarkets(props: PerpsWatchlistMarketsProps) {
  // The variants are separate components because they call different hooks. If the flag changes,
  // React mounts the other one afresh.
  const hasSuggestions = useSelector(selectPerpsWatchlistEnabledFlag);
  return hasSuggestions ? <PerpsWatchlistMarketsV2 {...props} /> : <PerpsWatchlistMarketsV1 {...props} />;
}

/**
 * Serves as the row limit in both variants and as the threshold for suggestions: with 4 watched
 * symbols suggestions are computed, with 5 they are not.
 */
const SHOWN_AT_FIRST = 5;

function PerpsWatchlistMarketsV1({ markets, ...props }: PerpsWatchlistMarketsProps) {
  const watched = useWatchedMarkets(markets);
  const open = useOpenMarket(props);
  const seeAll = useSeeAll(props.onSeeAll);
  // The return comes after the hooks, since React needs the same hooks to run in each render.
  // Without watched markets the section disappears, title included.
  if (watched.length === 0) return null;
  return (
    <PerpsHomeSectionFrame title={strings('perps.watchlist.title')} action={seeAll}>
      {watched.slice(0, SHOWN_AT_FIRST).map((market) => (
        <PerpsMarketRow key={market.symbol} market={market} onPress={open} />
      ))}
    </PerpsHomeSectionFrame>
  );
}

/**
 * Unlike the other variant, this one keeps its frame when nothing is watched, so that the
 * suggestions or the loading rows have a place. The see-all action is then left out.
 */
export function PerpsWatchlistMarketsV2({ markets, isLoading = false, ...props }: PerpsWatchlistMarketsProps) {
  const tw = useTailwind();
  const symbols = useWatchlistSymbols();
  const watched = useWatchedMarkets(markets);
  const open = useOpenMarket(props);
  const seeAll = useSeeAll(props.onSeeAll);
  // The length tested is that of the stored symbols, not of the rows found. A symbol without a
  // market in the list therefore still counts towards the five.
  const suggested = useMemo(
    () => (symbols.length < SHOWN_AT_FIRST ? getSuggestedWatchlistMarkets(markets, symbols) : []),
    [markets, symbols],
  );

  return (
    <PerpsHomeSectionFrame title={strings('perps.watchlist.title')} action={watched.length > 0 ? seeAll : undefined}>
      {isLoading && markets.length === 0 ? <PerpsRowPlaceholder count={3} /> : null}
      <FirstFew most={SHOWN_AT_FIRST}>
        {watched.map((market) => (
          <Animated.View key={market.symbol} entering={FADE} layout={MOVE}>
            <PerpsMarketRow market={market} onPress={open} />
          </Animated.View>
        ))}
      </FirstFew>
      {suggested.length > 0 ? (
        <View testID="perps-watchlist-suggestions">
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pb-1 pt-2">
            {strings(watched.length > 0 ? 'perps.watchlist.suggested' : 'perps.watchlist.empty')}
          </Text>
          {suggested.map((market) => (
            <Animated.View key={market.symbol} entering={FADE} layout={MOVE} style={tw('flex-row items-center gap-2')}>
              <View style={tw('min-w-0 flex-1')}>
                <PerpsMarketRow market={market} onPress={open} />
              </View>
              <WatchStar symbol={market.symbol} testID={`perps-watch-${market.symbol}`} />
            </Animated.View>
          ))}
        </View>
      ) : null}
    </PerpsHomeSectionFrame>
  );
}

/**
 * Created once at module level, so the rows share the same animation objects across renders.
 */
const FADE = FadeIn.duration(AnimationDuration.Regularly);
const MOVE = LinearTransition.duration(AnimationDuration.Regularly);

/**
 * The result follows the order of the watchlist, not that of the markets. For symbols B, A and
 * markets A, B, C it is B, A.
 */
function useWatchedMarkets(markets: readonly PerpsMarketData[]): PerpsMarketData[] {
  const symbols = useWatchlistSymbols();
  return useMemo(() => {
    const bySymbol = new Map(markets.map((market) => [market.symbol, market]));
    // A symbol without a market yields an empty array, which flatMap drops, so no gaps reach the
    // rows.
    return symbols.flatMap((symbol) => bySymbol.get(symbol) ?? []);
  }, [markets, symbols]);
}

function useSeeAll(onSeeAll: (() => void) | undefined) {
  const { track } = usePerpsAnalyticsTracker();
  return {
    label: strings('perps.home.see_all'),
    // The press is tracked before the callback runs, so the event is sent ahead of any navigation
    // the callback starts.
    onPress() {
      track(KestlyticsEvents.PERPS_UI_INTERACTION, {
        [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: PERPS_EVENT_VALUE.INTERACTION_TYPE.BUTTON_CLICKED,
        [PERPS_EVENT_PROPERTY.BUTTON_CLICKED]: PERPS_EVENT_VALUE.BUTTON_CLICKED.WATCHLIST,
        [PERPS_EVENT_PROPERTY.BUTTON_LOCATION]: PERPS_EVENT_VALUE.BUTTON_LOCATION.PERPS_HOME,
      });
      onSeeAll?.();
    },
  };
}

/** Opens a market at the user's position or orders, if there are any. */
function useOpenMarket({
  onMarketPress,
  source,
  source_section,
  transactionActiveAbTests,
}: Omit<PerpsWatchlistMarketsProps, 'markets'>) {
  const stream = usePerpsStream();
  const { navigateToMarketDetails } = usePerpsNavigation();
  // Positions and orders are read from the stream's snapshots at the moment of the press. The tab
  // thus reflects the latest data without the section rendering again on each account update.
  return (market: PerpsMarketData) => {
    if (onMarketPress) return onMarketPress(market);
    const isHere = ({ symbol }: { symbol: string }) => symbol === market.symbol;
    const hasPosition = stream.positions.getSnapshot()?.some(isHere);
    // A position takes precedence over orders when the market has both. A snapshot that is not
    // there yet counts as having neither, which leaves the tab unset.
    const initialTab = hasPosition ? 'position' : stream.orders.getSnapshot()?.some(isHere) ? 'orders' : undefined;
    navigateToMarketDetails({
      market,
      source,
      ...(initialTab && { initialTab }),
      ...(source_section && { source_section }),
      ...(transactionActiveAbTests && { transactionActiveAbTests }),
    });
  };
}
