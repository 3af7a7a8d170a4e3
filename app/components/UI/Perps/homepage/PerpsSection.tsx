/*
 * Fills the perps section of the wallet home: the user's positions if there are any, otherwise
 * trending tiles or a rail of movers, depending on an A/B test. Markets and positions are followed
 * just while the screen has focus, and the last known data is shown in the meantime. The outer
 * component checks the feature flag and the basic functionality setting before the content mounts.
 * Presses are tracked where they concern a market, then go through openPerps with the store's
 * state at that moment.
 */
import { useTailwind } from '@nembra/design-system';
import {
  PERPS_EVENT_PROPERTY,
  PERPS_EVENT_VALUE,
  type PerpsMarketData,
  type PerpsPosition,
} from '@nembra/perps-controller';
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { ScrollView } from 'react-native';
import { useSelector, useStore } from 'react-redux';
import { type HomepageSectionProps, HomepageSectionTitle, HomepageSectionWrapper } from '~/components/UI/Homepage';
import {
  getHomepagePerpsPillsEmptyTransactionActiveAbTests,
  HOMEPAGE_PERPS_PILLS_EMPTY_AB_KEY,
  HOMEPAGE_PERPS_PILLS_EMPTY_AB_TEST_EXPOSURE_OPTIONS,
  HOMEPAGE_PERPS_PILLS_EMPTY_VARIANTS,
} from '~/core/ABTests';
import { KestlyticsEvents } from '~/core/Analytics';
import { useABTest } from '~/hooks/useABTest';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { getPerpsHomeNavigationTarget, openPerps } from '../frame/openPerps';
import type { MarketDetailsParams } from '../frame/usePerpsNavigation';
import { getTopMovers } from '../home/discovery';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { usePerpsLivePositions } from '../hooks/usePerpsLiveAccount';
import { usePerpsMarkets } from '../hooks/usePerpsMarkets';
import { filterAndSortMarkets } from '../markets/marketRules';
import { PerpsCard } from '../parts/PerpsCard';
import { HomepagePerpsMarketTile, HomepagePerpsTileSkeleton } from './HomepagePerpsMarketTile';
import { PerpsPillsRail } from './PerpsPillsRail';

/**
 * Shared by the tiles' figures and the live positions, to limit how often the wallet home renders.
 */
export const HOMEPAGE_THROTTLE_MS = 5_000;
/**
 * Limits both the positions and the pills.
 */
export const MAX_ITEMS = 5;
export const MAX_TRENDING_MARKETS = 5;
/** The section is hidden if the exchange does not answer within this time. */
const PATIENCE_MS = 10_000;
/**
 * One shared array, so the fallback keeps the same reference between renders.
 */
const NO_POSITIONS: readonly PerpsPosition[] = [];
const PLACES = ['one', 'two', 'three'];

export type PerpsSectionProps = HomepageSectionProps & {
  /** The content for users without positions. */
  emptyStateContent?: 'pills';
  /**
   * Replaces the title just while no positions are shown. With positions the normal title returns.
   */
  emptyStateTitleOverride?: string;
};

/** The perps section of the wallet's home, in the variant of the user's A/B test. */
export function HomepagePerpsHomeSlot(section: HomepageSectionProps) {
  const { variant } = useABTest(
    HOMEPAGE_PERPS_PILLS_EMPTY_AB_KEY,
    HOMEPAGE_PERPS_PILLS_EMPTY_VARIANTS,
    HOMEPAGE_PERPS_PILLS_EMPTY_AB_TEST_EXPOSURE_OPTIONS,
  );
  // Without the pills in the variant, the section falls back to its default tiles and title.
  if (!variant.showExplorePillsWhenEmpty) return <PerpsSection {...section} />;
  return (
    <PerpsSection {...section} emptyStateContent="pills" emptyStateTitleOverride={strings('trending.perps_movers')} />
  );
}

/** The user's positions, or the most active markets. */
export function PerpsSection(props: PerpsSectionProps) {
  const isOffered = useSelector(selectPerpsEnabledFlag);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  // The check sits outside the content so that none of its hooks run, and no market data is
  // requested from here, while either condition is off.
  return isOffered && mayAsk ? <PerpsSectionContent {...props} /> : null;
}

export function useHomepagePerpsPillsEmptyTransactionActiveAbTests(enabled: boolean) {
  const { isActive, variantName } = useABTest(
    HOMEPAGE_PERPS_PILLS_EMPTY_AB_KEY,
    HOMEPAGE_PERPS_PILLS_EMPTY_VARIANTS,
    HOMEPAGE_PERPS_PILLS_EMPTY_AB_TEST_EXPOSURE_OPTIONS,
  );
  // The test is attached to transactions just while the caller says its content is relevant, not
  // for each user in the test.
  const isInForce = isActive && enabled;
  // Keeps the result stable between renders, as useWays lists it as a dependency of its handlers.
  return useMemo(
    () => getHomepagePerpsPillsEmptyTransactionActiveAbTests(isInForce, variantName),
    [isInForce, variantName],
  );
}

/**
 * While loading, the default variant shows skeleton tiles and the other leaves its skeleton to the
 * rail. Once a position is known, neither is rendered.
 */
function PerpsSectionContent({ emptyStateContent, emptyStateTitleOverride, ...section }: PerpsSectionProps) {
  const tw = useTailwind();
  const isFocused = useIsFocused();
  const { markets, refresh, isLoading } = useFollowedMarkets(isFocused);
  const positions = useFollowedPositions(isFocused);
  const hasWaited = useHasWaited(isLoading);
  const shown = positions.slice(0, MAX_ITEMS);
  const isEmpty = shown.length === 0;
  const asPills = emptyStateContent === 'pills';
  // Gainers come first and the limit applies to the joined list. With five or more gainers no
  // losers are shown; with three gainers, up to two losers follow. No market can be in both
  // groups, so the keys do not clash.
  const pills = useMemo(
    () =>
      [...getTopMovers(markets, 'gainers'), ...getTopMovers(markets, 'losers')]
        .slice(0, MAX_ITEMS)
        .map((market) => ({ market })),
    [markets],
  );
  const trending = useMemo(
    () => filterAndSortMarkets({ marketData: markets, showZeroVolume: false }).slice(0, MAX_TRENDING_MARKETS),
    [markets],
  );
  const { openHome, openTile, openPosition } = useWays({ markets, pills, isEmpty });

  // The section stays enabled while it has positions or trending markets, or while the waiting
  // time has not run out. A slow first load therefore does not hide it at once.
  return (
    <HomepageSectionWrapper
      {...section}
      enabled={!isEmpty || trending.length > 0 || !hasWaited}
      viewed
      refresh={refresh}
      isLoading={isLoading}
      isEmpty={isEmpty}
      itemCount={isEmpty ? trending.length : shown.length}
      analyticsName="perps"
    >
      <HomepageSectionTitle
        name="perps"
        title={(isEmpty && emptyStateTitleOverride) || strings('homepage.sections.perps')}
        onPress={openHome}
      />
      {shown.map((position) => (
        <PerpsCard
          key={position.symbol}
          position={position}
          onPress={() => openPosition(position)}
          testID={`homepage-perps-position-${position.symbol}`}
        />
      ))}
      {isEmpty && asPills ? <PerpsPillsRail data={pills} isLoading={isLoading} onPressMarket={openTile} /> : null}
      {isEmpty && !asPills ? (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          style={tw('-mx-6')}
          contentContainerStyle={tw('gap-3 px-6 py-2')}
        >
          {isLoading
            ? PLACES.map((place) => <HomepagePerpsTileSkeleton key={place} />)
            : trending.map((market) => (
                <HomepagePerpsMarketTile
                  key={market.symbol}
                  market={market}
                  onPress={openTile}
                  throttleMs={HOMEPAGE_THROTTLE_MS}
                />
              ))}
        </ScrollView>
      ) : null}
    </HomepageSectionWrapper>
  );
}

type Facts = { markets: readonly PerpsMarketData[]; pills: readonly { market: PerpsMarketData }[]; isEmpty: boolean };

/**
 * Builds the handlers for the title, tiles and positions in one memo, so the memoised tiles get
 * the same function until one of the dependencies changes.
 */
function useWays({ markets, pills, isEmpty }: Facts) {
  const { navigate } = useNavigation<NavigationReference>();
  // The store itself is used and not a selector, so the handlers read the state at the press and
  // the section does not render on unrelated changes.
  const store = useStore<RootState>();
  const { track } = usePerpsAnalyticsTracker();
  const activeAbTests = useHomepagePerpsPillsEmptyTransactionActiveAbTests(isEmpty);
  return useMemo(() => {
    // Extra properties are spread last, so they would win over a shared one with the same name.
    const report = (more: object = {}) =>
      track(KestlyticsEvents.PERPS_UI_INTERACTION, {
        [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: PERPS_EVENT_VALUE.INTERACTION_TYPE.BUTTON_CLICKED,
        [PERPS_EVENT_PROPERTY.BUTTON_CLICKED]: PERPS_EVENT_VALUE.BUTTON_CLICKED.OPEN_POSITION,
        [PERPS_EVENT_PROPERTY.BUTTON_LOCATION]: PERPS_EVENT_VALUE.BUTTON_LOCATION.WALLET_HOME,
        ...more,
      });
    const openMarket = (params: MarketDetailsParams) =>
      openPerps(navigate, store.getState(), { screen: RouteNames.PERPS.MARKET_DETAILS, params });
    return {
      openHome: () => openPerps(navigate, store.getState(), getPerpsHomeNavigationTarget('home_section')),
      openTile(market: PerpsMarketData) {
        // An empty list becomes undefined, so neither the event nor the navigation carries an
        // empty test field.
        const tests = activeAbTests.length > 0 ? activeAbTests : undefined;
        report(tests && { active_ab_tests: tests });
        openMarket({
          market,
          source: PERPS_EVENT_VALUE.SOURCE.HOME_SECTION,
          ...(tests && { transactionActiveAbTests: tests }),
        });
      },
      openPosition({ symbol, maxLeverage }: PerpsPosition) {
        report();
        // Looks in the market list first, then in the pills. If both lack the symbol, a minimal
        // market is built from the position, so that the press still opens its details. The
        // leverage is converted from a number to text for this.
        const market =
          markets.find((one) => one.symbol === symbol) ??
          pills.find((pill) => pill.market.symbol === symbol)?.market ??
          ({ symbol, maxLeverage: String(maxLeverage) } as const);
        openMarket({ market, initialTab: 'position', source: 'section_position' });
      },
    };
  }, [navigate, store, track, activeAbTests, markets, pills]);
}

/** Keeps the last market list while the home is in the background, instead of loading prices that are not visible. */
function useFollowedMarkets(isFocused: boolean) {
  const { markets, isLoading, refresh } = usePerpsMarkets({ isEnabled: isFocused });
  // A ref suffices because the list is updated during the same render that returns it, with no
  // extra render needed.
  const kept = useRef(markets);
  // An empty list does not replace a filled one, so a pause or a failed load leaves the earlier
  // markets in place.
  if (markets.length > 0) kept.current = markets;
  // Loading is reported just until a first list is held. Later reloads happen behind the markets
  // already shown, without skeletons.
  return { markets: kept.current, isLoading: isLoading && kept.current.length === 0, refresh: useQuietly(refresh) };
}

function useFollowedPositions(isFocused: boolean): readonly PerpsPosition[] {
  const { positions, isInitialLoading } = usePerpsLivePositions({
    throttleMs: HOMEPAGE_THROTTLE_MS,
    isEnabled: isFocused,
  });
  // Stored along with the positions, to tell whose they are after an account switch.
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  // Out of focus or before the first answer, the list from the hook says nothing about the account
  // and must not be taken for "no positions".
  const isKnown = isFocused && !isInitialLoading;
  const [kept, setKept] = useState({ address, positions });
  // An empty list is stored too when it is a real answer. Closed positions thus do not reappear
  // when the home loses focus.
  useEffect(() => {
    if (isKnown) setKept({ address, positions });
  }, [isKnown, address, positions]);
  // Live positions are returned directly, as the stored copy is set in an effect and lags one
  // render behind.
  if (isKnown) return positions;
  // If the account changed in the meantime, the stored positions belong to the previous one and an
  // empty list is returned instead.
  return kept.address === address ? kept.positions : NO_POSITIONS;
}

// The home reports failed refreshes itself; this section keeps its data.
const useQuietly = (refresh: () => Promise<void>) => useCallback(() => refresh().catch(() => {}), [refresh]);

/**
 * Turns true once a single load has lasted 10 seconds and stays true from then on, even if a later
 * load begins.
 */
function useHasWaited(isLoading: boolean): boolean {
  const [hasWaited, setWaited] = useState(false);
  useEffect(() => {
    if (!isLoading) return;
    const timer = setTimeout(() => setWaited(true), PATIENCE_MS);
    // Stops the timer when loading ends or the section unmounts. A load that ends after 3 seconds
    // leaves the result false, and the next one gets the full 10 seconds again.
    return () => clearTimeout(timer);
  }, [isLoading]);
  return hasWaited;
}
