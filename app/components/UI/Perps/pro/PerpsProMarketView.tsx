import {
  Figure,
  Screen,
  SectionDivider,
  SelectButton,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import {
  getPerpsDisplaySymbol,
  isLimitExecutionOrderType,
  isTriggerOrderType,
  PERPS_EVENT_PROPERTY,
  PERPS_EVENT_VALUE,
} from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { playSelection } from '~/util/haptics';
import { useParams } from '~/util/navigation/navUtils';
import { PerpsProOrderBookPanel } from '../book/PerpsProOrderBookPanel';
import { useTraderKey } from '../frame/useLeaveOnSwitch';
import { type MarketDetailsParams, type ShownMarket, usePerpsNavigation } from '../frame/usePerpsNavigation';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { usePerpsLivePositions } from '../hooks/usePerpsLiveAccount';
import { usePerpsMarketData } from '../hooks/usePerpsMarketData';
import { usePerpsMarkets } from '../hooks/usePerpsMarkets';
import { ChartSection } from '../market/ChartSection';
import { PerpsMarketHoursBanner } from '../market/marketNotices';
import { createProMarketHeaderTestIDs, PerpsMarketHeader } from '../market/PerpsMarketHeader';
import { CompactPrice } from '../market/PerpsMarketSummary';
import { PerpsOpenInterestCapWarning } from '../market/PerpsOpenInterestCapWarning';
import { useShownPrice } from '../market/useShownPrice';
import { canonicalizeOrderPrice } from '../maths/orderAmounts';
import { PerpsOrderProvider, usePerpsOrderContext } from '../order/PerpsOrderProvider';
import { colorOfChange } from '../parts/LivePrice';
import { PerpsProMarketViewSelectorsIDs as ids } from '../testIds';
import { PerpsProMarketStatsBar } from './PerpsProMarketStatsBar';
import { PerpsProOrderForm, PlaceProOrder } from './PerpsProOrderForm';
import { PerpsProPositionsPanel } from './PerpsProPositionsPanel';
import { usePerpsProChartExpanded } from './useProPreferences';

export const PRO_SCREEN_HORIZONTAL_INSET = 8;
export const PRO_TRADING_AREA_BOTTOM_INSET = 16;
export const PRO_ORDER_BOOK_COLUMN_WIDTH = 132;

const HEADER_IDS = createProMarketHeaderTestIDs();
const { BUTTON_CLICKED, INTERACTION_TYPE } = PERPS_EVENT_VALUE;

/** A market's pro view: chart, order form, order book, positions and orders. */
export function PerpsProMarketView() {
  const { market } = useParams<MarketDetailsParams>();
  // The key resets the order form for another market or account.
  return <ProMarket key={`${market.symbol} ${useTraderKey()}`} given={market} />;
}

function ProMarket({ given }: { given: ShownMarket }) {
  const tw = useTailwind();
  const { symbol } = given;
  const { goBack } = useNavigation();
  const { navigateToMarketList } = usePerpsNavigation();
  const { markets } = usePerpsMarkets();
  const market: ShownMarket = useMemo(
    () => markets.find((one) => one.symbol === symbol) ?? given,
    [markets, symbol, given],
  );
  const { isChartExpanded } = usePerpsProChartExpanded();
  const position = usePerpsLivePositions({ throttleMs: 500 }).positions.find((one) => one.symbol === symbol);
  const scrollOffset = useSharedValue(0);
  const priceHeight = useSharedValue(0);
  const onScroll = useAnimatedScrollHandler((event) => {
    scrollOffset.value = event.contentOffset.y;
  });
  return (
    <PerpsOrderProvider
      initialAsset={symbol}
      existingPosition={position}
      defaultSzDecimals={market.szDecimals}
      defaultMaxLeverage={market.maxLeverage ? Number.parseInt(String(market.maxLeverage), 10) : undefined}
    >
      <Screen
        isScrollable={false}
        hasGutter={false}
        testID={ids.CONTAINER}
        header={
          <PerpsMarketHeader
            symbol={symbol}
            name={market.name || getPerpsDisplaySymbol(symbol)}
            testIDs={HEADER_IDS}
            scrollYSv={scrollOffset}
            priceSectionHeightSv={priceHeight}
            onBack={goBack}
            onOpenMarketList={() => navigateToMarketList({ replacesMarket: true, source: 'perp_market' })}
            compactPrice={
              <CompactPrice
                market={market}
                testIDPrice={HEADER_IDS.headerPrice}
                testIDChange={HEADER_IDS.headerPriceChange}
              />
            }
          />
        }
        footer={<PlaceProOrder />}
      >
        <Animated.ScrollView
          onScroll={onScroll}
          scrollEventThrottle={16}
          style={tw('flex-1')}
          contentContainerStyle={tw('pb-4')}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
        >
          <View
            onLayout={({ nativeEvent }) => {
              priceHeight.value = nativeEvent.layout.height;
            }}
          >
            <PriceRow market={market} />
          </View>
          <PerpsProMarketStatsBar market={market} />
          <PerpsMarketHoursBanner market={market} />
          <PerpsOpenInterestCapWarning symbol={symbol} />
          {isChartExpanded ? <ChartSection symbol={symbol} position={position} /> : null}
          <TradingArea symbol={symbol} />
          <SectionDivider />
          <PerpsProPositionsPanel symbol={symbol} />
        </Animated.ScrollView>
      </Screen>
    </PerpsOrderProvider>
  );
}

function PriceRow({ market }: { market: ShownMarket }) {
  const tw = useTailwind();
  const { track } = usePerpsAnalyticsTracker();
  const { price, percentText, isOld } = useShownPrice(market);
  const { isChartExpanded, setChartExpanded } = usePerpsProChartExpanded();
  const toggle = () => {
    const isExpanded = !isChartExpanded;
    void playSelection();
    setChartExpanded(isExpanded);
    track(KestlyticsEvents.PERPS_UI_INTERACTION, {
      [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: INTERACTION_TYPE.BUTTON_CLICKED,
      [PERPS_EVENT_PROPERTY.BUTTON_CLICKED]: isExpanded ? BUTTON_CLICKED.EXPAND_CHART : BUTTON_CLICKED.COLLAPSE_CHART,
      [PERPS_EVENT_PROPERTY.ASSET]: market.symbol,
    });
  };
  return (
    <View style={tw('flex-row items-center gap-3 px-6')}>
      <View style={tw('min-w-0 flex-1 flex-row flex-wrap items-end gap-x-2')}>
        <Figure
          amount={price}
          hasQuietDecimals={!/^\$0[.,]/.test(price)}
          color={isOld ? TextColor.TextAlternative : TextColor.TextDefault}
          testID={ids.PRICE}
        />
        <Text
          variant={TextVariant.BodySm}
          color={isOld ? TextColor.TextAlternative : colorOfChange(percentText)}
          twClassName="pb-2"
        >
          {isOld ? strings('perps.old_figures') : percentText}
        </Text>
      </View>
      <SelectButton onPress={toggle} aria-expanded={isChartExpanded} testID={ids.CHART_BUTTON}>
        {strings('perps.pro.chart')}
      </SelectButton>
    </View>
  );
}

/** The order form next to the order book. */
function TradingArea({ symbol }: { symbol: string }) {
  const tw = useTailwind();
  // With enlarged text there is no space for two columns, so the book is closed at first.
  const [isBookShown, setBookShown] = useState(!useIsTextEnlarged());
  const { orderForm, setOrderType, commitLimitPrice, commitTriggerPrice } = usePerpsOrderContext();
  const { marketData } = usePerpsMarketData({ asset: symbol });
  const selectPrice = (text: string) => {
    const price = (marketData && canonicalizeOrderPrice(text, marketData.szDecimals)) || text;
    const { type } = orderForm;
    if (!isTriggerOrderType(type)) setOrderType('limit');
    if (isTriggerOrderType(type) && !isLimitExecutionOrderType(type)) commitTriggerPrice(price);
    else commitLimitPrice(price);
    void playSelection();
  };
  return (
    <View style={[tw('flex-row pt-2'), { paddingHorizontal: PRO_SCREEN_HORIZONTAL_INSET }]}>
      <View
        style={[
          tw('min-w-0 flex-1'),
          { paddingBottom: PRO_TRADING_AREA_BOTTOM_INSET, paddingLeft: 16, paddingRight: 8 },
        ]}
      >
        {isBookShown ? null : (
          <TextButton onPress={() => setBookShown(true)} twClassName="min-h-11 self-end" testID={ids.ORDER_BOOK_SHOW}>
            {strings('perps.order_book.open')}
          </TextButton>
        )}
        <PerpsProOrderForm />
      </View>
      {isBookShown ? (
        <View
          style={[
            tw('border-muted'),
            {
              width: PRO_ORDER_BOOK_COLUMN_WIDTH,
              paddingBottom: PRO_TRADING_AREA_BOTTOM_INSET,
              paddingLeft: 8,
              borderLeftWidth: StyleSheet.hairlineWidth,
            },
          ]}
        >
          <PerpsProOrderBookPanel symbol={symbol} onCollapse={() => setBookShown(false)} onSelectPrice={selectPrice} />
        </View>
      ) : null}
    </View>
  );
}
