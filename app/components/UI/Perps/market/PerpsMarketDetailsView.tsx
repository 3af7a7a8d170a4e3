import {
  Screen,
  SectionDivider,
  SectionHeader,
  TabEmptyState,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { useMemo, useRef, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import Animated, { useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { strings } from '~/locales/i18n';
import { SectionErrorBoundary } from '~/util/errorBoundary';
import { useParams } from '~/util/navigation/navUtils';
import { openTable } from '~/util/tables';
import { PerpsChartFullscreenModal } from '../chart/PerpsChartFullscreenModal';
import { type MarketDetailsParams, type ShownMarket, usePerpsNavigation } from '../frame/usePerpsNavigation';
import { PerpsMarketTradesList } from '../history/RecentTrades';
import { usePerpsLiveOrders, usePerpsLivePositions } from '../hooks/usePerpsLiveAccount';
import { usePerpsMarkets } from '../hooks/usePerpsMarkets';
import { useIsPriceDeviatedAboveThreshold } from '../markets/useMarketList';
import { normalizeMarketDetailsOrders } from '../orders/orderDisplay';
import { PerpsMarketDetailsViewSelectorsIDs as ids } from '../testIds';
import { ChartSection } from './ChartSection';
import { PerpsMarketHoursBanner, PerpsPriceDeviationWarning } from './marketNotices';
import { PerpsCompactOrderRow } from './PerpsCompactOrderRow';
import { type AboutSectionRef, PerpsMarketAboutSection } from './PerpsMarketAboutSection';
import { createLiteMarketHeaderTestIDs, PerpsMarketHeader } from './PerpsMarketHeader';
import { PerpsMarketStatisticsCard } from './PerpsMarketStatisticsCard';
import { CompactPrice, PerpsMarketSummary } from './PerpsMarketSummary';
import { PerpsNotificationBottomSheet, PerpsNotificationTooltip } from './PerpsNotificationPrompt';
import { PerpsOpenInterestCapWarning } from './PerpsOpenInterestCapWarning';
import { PerpsPositionCard } from './PerpsPositionCard';
import { PerpsRelatedMarkets } from './PerpsRelatedMarkets';
import { PerpsStopLossPromptBanner } from './StopLossPrompt';
import { TradeButtons } from './TradeButtons';
import { usePositionActions } from './usePositionActions';
import { useShownPrice } from './useShownPrice';

const marketSections = openTable('perps', 'marketSections');
const HEADER_IDS = createLiteMarketHeaderTestIDs();

/** A market's screen: price and chart, the user's position and orders, and statistics. */
export function PerpsMarketDetailsView() {
  const { market: given } = useParams<MarketDetailsParams>();
  // The key resets the screen for another market, so that no data of the last one is shown.
  return <MarketDetails key={given.symbol} given={given} />;
}

function MarketDetails({ given }: { given: ShownMarket }) {
  const tw = useTailwind();
  const { symbol } = given;
  const { goBack } = useNavigation();
  const { navigateToMarketList } = usePerpsNavigation();
  const { markets, isLoading } = usePerpsMarkets();
  const listed = useMemo(() => markets.find((one) => one.symbol === symbol), [markets, symbol]);
  const market: ShownMarket = listed ?? given;
  const [isFullscreen, setFullscreen] = useState(false);
  const [isNotifying, setNotifying] = useState(false);
  const { getActions, sheets } = usePositionActions();
  const about = useRef<AboutSectionRef>(null);
  const { scrollView, showOrders, letGo } = useWayToOrders();
  const scrollYShared = useSharedValue(0);
  const priceSectionHeight = useSharedValue(0);
  const tellAbout = (offset: number, viewportHeight: number) => about.current?.onScroll(offset, viewportHeight);
  const onScroll = useAnimatedScrollHandler((event) => {
    scrollYShared.value = event.contentOffset.y;
    scheduleOnRN(tellAbout, event.contentOffset.y, event.layoutMeasurement.height);
  });
  const { positions } = usePerpsLivePositions({ throttleMs: 500 });
  const position = positions.find((one) => one.symbol === symbol);
  // A link can contain an unknown symbol.
  const isUnknown = !isLoading && !listed && !position && given.price === undefined;
  const openMarketList = () => navigateToMarketList({ replacesMarket: true, source: 'perp_market' });

  return (
    <View style={tw('flex-1')}>
      <Screen
        isScrollable={false}
        hasGutter={false}
        testID={ids.CONTAINER}
        header={
          <PerpsMarketHeader
            symbol={symbol}
            name={market.name || getPerpsDisplaySymbol(symbol)}
            testIDs={HEADER_IDS}
            scrollYSv={scrollYShared}
            priceSectionHeightSv={priceSectionHeight}
            onBack={goBack}
            onOpenMarketList={openMarketList}
            compactPrice={
              <CompactPrice
                market={market}
                testIDPrice={HEADER_IDS.headerPrice}
                testIDChange={HEADER_IDS.headerPriceChange}
              />
            }
          />
        }
        footer={isUnknown ? undefined : <TradeButtons symbol={symbol} position={position} />}
      >
        {isUnknown ? (
          <View style={tw('flex-1 items-center justify-center')} testID={ids.UNKNOWN}>
            <TabEmptyState
              description={strings('perps.market_details.unknown')}
              actionButtonText={strings('perps.market_list.show_all')}
              onAction={openMarketList}
            />
          </View>
        ) : (
          <Animated.ScrollView
            ref={scrollView}
            onScroll={onScroll}
            onScrollBeginDrag={letGo}
            style={tw('flex-1')}
            scrollEventThrottle={16}
            showsVerticalScrollIndicator={false}
            contentContainerStyle={tw('pb-12')}
            testID={ids.SCROLL_VIEW}
          >
            <PerpsMarketSummary
              market={market}
              onFullscreen={() => setFullscreen(true)}
              onHeight={(height) => {
                priceSectionHeight.value = height;
              }}
            />
            <PerpsMarketHoursBanner market={market} />
            <PerpsOpenInterestCapWarning symbol={symbol} />
            <DeviationNotice symbol={symbol} />
            <ChartSection symbol={symbol} position={position} />
            <View style={tw('px-6 pt-3')} onLayout={showOrders.inSection}>
              {position ? (
                <OwnPosition
                  market={market}
                  position={position}
                  actions={getActions(position)}
                  onOfferNotifications={() => setNotifying(true)}
                />
              ) : null}
              <OwnOrders symbol={symbol} position={position} onLayout={showOrders.inOrders} />
              <PerpsMarketTradesList symbol={symbol} />
              <SectionDivider />
              <PerpsMarketStatisticsCard market={market} />
              {marketSections.lines().map(([name, Section]) => (
                <SectionErrorBoundary key={name} label={name}>
                  <Section symbol={symbol} />
                </SectionErrorBoundary>
              ))}
            </View>
            {market.description ? (
              <View style={tw('px-6')}>
                <SectionDivider />
              </View>
            ) : null}
            {market.description ? (
              <PerpsMarketAboutSection ref={about} market={market} description={market.description} />
            ) : null}
            <View style={tw('px-6 pt-3')}>
              {listed ? <SectionDivider /> : null}
              {listed ? <PerpsRelatedMarkets market={listed} markets={markets} /> : null}
              <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative} twClassName="pt-4">
                {strings('perps.market_details.risk')}
              </Text>
            </View>
          </Animated.ScrollView>
        )}
      </Screen>
      {sheets}
      {isNotifying ? <PerpsNotificationBottomSheet onClose={() => setNotifying(false)} /> : null}
      <PerpsChartFullscreenModal
        isVisible={isFullscreen}
        symbol={symbol}
        position={position}
        onClose={() => setFullscreen(false)}
      />
    </View>
  );
}

type Position = ReturnType<typeof usePerpsLivePositions>['positions'][number];

function OwnPosition({
  market,
  position,
  actions,
  onOfferNotifications,
}: {
  market: ShownMarket;
  position: Position;
  actions: ReturnType<ReturnType<typeof usePositionActions>['getActions']>;
  onOfferNotifications: () => void;
}) {
  const { value } = useShownPrice(market);
  return (
    <View testID={ids.POSITION}>
      <SectionDivider />
      <PerpsStopLossPromptBanner position={position} currentPrice={value} szDecimals={market.szDecimals} />
      <PerpsPositionCard position={position} currentPrice={value} {...actions} />
      <PerpsNotificationTooltip onPress={onOfferNotifications} />
    </View>
  );
}

function OwnOrders({
  symbol,
  position,
  onLayout,
}: {
  symbol: string;
  position?: Position;
  onLayout: (event: LayoutChangeEvent) => void;
}) {
  const tw = useTailwind();
  const { navigateToOrderDetails } = usePerpsNavigation();
  const { orders } = usePerpsLiveOrders();
  const shown = useMemo(() => {
    const here = orders.filter((order) => order.symbol === symbol);
    return normalizeMarketDetailsOrders({ orders: here, existingPosition: position });
  }, [orders, symbol, position]);
  if (shown.length === 0) return null;
  return (
    <View style={tw('pb-3')} testID={ids.ORDERS} onLayout={onLayout}>
      <SectionDivider />
      <SectionHeader title={strings('perps.home.orders')} twClassName="mt-3" />
      {shown.map((order) => (
        <PerpsCompactOrderRow key={order.orderId} order={order} onPress={() => navigateToOrderDetails({ order })} />
      ))}
    </View>
  );
}

function DeviationNotice({ symbol }: { symbol: string }) {
  const tw = useTailwind();
  const { isDeviatedAboveThreshold } = useIsPriceDeviatedAboveThreshold(symbol);
  if (!isDeviatedAboveThreshold) return null;
  return (
    <View style={tw('px-6 pb-3')}>
      <PerpsPriceDeviationWarning />
    </View>
  );
}

const LOADING_MS = 5_000;

/** Keeps the orders in view while the content above them loads, until the user scrolls. */
function useWayToOrders() {
  const { initialTab } = useParams<MarketDetailsParams>();
  const scrollView = useRef<Animated.ScrollView>(null);
  const wantedUntil = useRef(initialTab === 'orders' ? Date.now() + LOADING_MS : 0);
  const place = useRef<{ section?: number; orders?: number }>({});
  const tell = (part: 'section' | 'orders') => (event: LayoutChangeEvent) => {
    place.current[part] = event.nativeEvent.layout.y;
    const { section, orders } = place.current;
    if (Date.now() < wantedUntil.current && section !== undefined && orders !== undefined) {
      scrollView.current?.scrollTo({ y: section + orders, animated: false });
    }
  };
  const letGo = () => {
    wantedUntil.current = 0;
  };
  return { scrollView, letGo, showOrders: { inSection: tell('section'), inOrders: tell('orders') } };
}
