/*
 * Lays out one position: header, trader, token figures, profit card and the trades by day, with
 * the chart in an overlay above the scrolling list. usePositionPeriod supplies the market data for
 * the chart, the price figures and the jump to a trade. The layout callbacks report measured
 * heights and offsets to usePositionScroll, which returns the style that moves the overlay and the
 * index of the current day. A finger on the price line sets activeIndex, and the price and change
 * in the header and the token row follow it.
 */
import { KeyValueRow, Screen, useTailwind } from '@nembra/design-system';
import type { Position } from '@nembra/social-controllers';
import { useMemo, useState } from 'react';
import { RefreshControl, View } from 'react-native';
import Animated, { type DerivedValue, useAnimatedStyle } from 'react-native-reanimated';
import { useCopyTokenContractAddress } from '~/components/UI/TokenDetails';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import { DayHeader } from '../feed/DayHeader';
import { groupByDay } from '../feed/feedRows';
import { useTraderNavigation } from '../frame/useTraderNavigation';
import { colorOfGain } from '../profile/PositionRow';
import { TraderPositionViewSelectorsIDs as ids } from '../testIds';
import { formatPercent, formatSignedUsd, formatUsdOrDash } from '../utils/formatters';
import { isClosedPosition, isPerpPosition } from '../utils/positions';
import { derivePercentChange } from './chartRules';
import { PositionChart } from './PositionChart';
import { TradeRow } from './TradeRow';
import { TraderLink } from './TraderLink';
import { TraderPositionAnimatedHeader } from './TraderPositionAnimatedHeader';
import { TraderTokenInfoRow } from './TraderTokenInfoRow';
import { usePositionButton } from './usePositionButton';
import { getTradeId, usePositionPeriod } from './usePositionPeriod';
import { usePositionScroll } from './usePositionScroll';

/**
 * The source goes on to the footer button's hook; readAgain runs when the user pulls to refresh.
 */
type Props = { position: Position; source?: string; readAgain: () => Promise<void> };

/** The market's chart, pinned above the list of trades. */
export function PositionContent({ position, source, readAgain }: Props) {
  const tw = useTailwind();
  const { goBack, openTrader } = useTraderNavigation();
  // Day offsets are measured inside the View around the days, so they leave out the content above
  // it. That height is reported separately as the list header's.
  const scroll = usePositionScroll();
  const chart = usePositionPeriod(position);
  // The overlay takes no room in the list, so a spacer of this height holds its place there. It is
  // 0 until the first layout.
  const [chartHeight, setChartHeight] = useState(0);
  const button = usePositionButton(position, source);
  const { isRefreshing, refresh } = useRefresh(readAgain);
  // The order of the days links three things: the sections' offsets, the sticky labels and the
  // current index. The first trade of a day gives its React key, so a day must hold at least one
  // trade.
  const days = useMemo(() => groupByDay(position.trades), [position.trades]);
  // -1 means that no point is touched.
  const [activeIndex, setActiveIndex] = useState(-1);
  const { currentPrice, change } = useMarketFigures(chart, activeIndex);
  // Called for perps too, since hooks must run in each render; the condition below decides whether
  // copying is offered.
  const copy = useCopyTokenContractAddress(position.tokenAddress);
  // An address of 0x followed by nothing but zeros counts as none, and the token row then gets no
  // copy handler.
  const hasAddress = !isPerpPosition(position) && !/^0x0+$/.test(position.tokenAddress);
  // Does nothing if the position has no trader.
  const onTrader = () => position.trader && openTrader(position.trader.profileId, 'trader_position');

  return (
    <Screen
      isScrollable={false}
      hasGutter={false}
      testID={ids.CONTAINER}
      footer={button}
      header={
        <TraderPositionAnimatedHeader
          scroll={scroll}
          position={position}
          currentPrice={currentPrice}
          pricePercentChange={change}
          onBack={goBack}
          onTrader={onTrader}
        />
      }
    >
      <View style={tw('flex-1 overflow-hidden')}>
        <Animated.ScrollView
          onScroll={scroll.onScroll}
          scrollEventThrottle={16}
          showsVerticalScrollIndicator={false}
          refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} testID={ids.REFRESH_CONTROL} />}
          contentContainerStyle={tw('pb-12')}
          testID={ids.SCROLL}
        >
          <View onLayout={({ nativeEvent }) => scroll.setListHeaderHeight(nativeEvent.layout.height)}>
            <View
              style={tw('gap-4 px-6 pb-4')}
              onLayout={({ nativeEvent }) => scroll.setTitleSectionHeight(nativeEvent.layout.height)}
            >
              <TraderLink trader={position.trader} onPress={onTrader} testID={ids.TRADER_NAME_LINK} />
              <TraderTokenInfoRow
                position={position}
                currentPrice={currentPrice}
                pricePercentChange={change}
                activeTimePeriodLabel={strings(`social_leaderboard.trader_position.period.${chart.period}`)}
                onCopyTokenAddress={hasAddress ? () => void copy() : undefined}
                copyTokenAddressTestID={ids.COPY_TOKEN_ADDRESS_BUTTON}
              />
            </View>
            <View style={{ height: chartHeight }} />
            <PnLCard position={position} />
          </View>
          <View>
            {days.map(({ dateLabel, data }, index) => (
              <View
                key={getTradeId(data[0]!)}
                onLayout={({ nativeEvent }) => scroll.setSectionOffset(index, nativeEvent.layout.y)}
              >
                <DayHeader label={dateLabel} />
                <View style={tw('px-6')}>
                  {data.map((trade, place) => (
                    <TradeRow
                      // biome-ignore lint/suspicious/noArrayIndexKey: one transaction can fill an order in several trades.
                      key={`${getTradeId(trade)}-${data.length - place}`}
                      trade={trade}
                      position={position}
                      onPress={chart.showTrade}
                    />
                  ))}
                </View>
              </View>
            ))}
          </View>
        </Animated.ScrollView>
        <Animated.View
          style={[tw('absolute left-0 right-0 top-0'), scroll.overlayStyle]}
          testID={ids.PINNED_CHART_OVERLAY}
          onLayout={({ nativeEvent }) => {
            // The chart block's height goes both to the spacer in the list and to the scroll hook,
            // which need the same number. If it changes, the layout event brings them up to date
            // again.
            setChartHeight(nativeEvent.layout.height);
            scroll.setChartBlockHeight(nativeEvent.layout.height);
          }}
        >
          <PositionChart
            seriesName={position.positionId}
            trades={position.trades}
            chart={chart}
            activeIndex={activeIndex}
            onActiveIndexChange={setActiveIndex}
          />
          <StickyDay labels={days.map(({ dateLabel }) => dateLabel)} current={scroll.currentSection} />
        </Animated.View>
      </View>
    </Screen>
  );
}

/** The present price and change, or those of the moment under the user's finger. */
function useMarketFigures({ candles, period, prices }: ReturnType<typeof usePositionPeriod>, activeIndex: number) {
  return useMemo(() => {
    // An index of 2 keeps the first three points, so the touched point becomes the last one.
    const line = (activeIndex < 0 ? prices : prices?.slice(0, activeIndex + 1)) ?? [];
    // Candles take precedence, as they do in the chart. The line, and with it the touched index,
    // then has no effect.
    const series = candles.length > 0 ? candles.map(({ time, close }) => [time, close] as const) : line;
    // The last entry is the price shown; an empty series gives undefined. The clock is read inside
    // the memo, so the result is renewed when the data, period or index changes, not as time
    // passes.
    return { currentPrice: series.at(-1)?.[1], change: derivePercentChange(series, period, Date.now()) };
  }, [candles, prices, period, activeIndex]);
}

/**
 * Shows profit and invested amount, and for open positions the present value as well.
 */
function PnLCard({ position }: { position: Position }) {
  const tw = useTailwind();
  const { boughtUsd, currentValueUSD, marginUsd, pnlPercent, realizedPnl } = position;
  const isClosed = isClosedPosition(position);
  // A closed position bought for 200 with a realized profit of 50 gives 25 percent. With nothing
  // bought, the division would not give a usable number, so the supplied percentage is kept.
  const percent = isClosed && boughtUsd > 0 ? (realizedPnl / boughtUsd) * 100 : pnlPercent;
  // An open position's profit is worked out from its percentage: 10 percent of 200 bought is 20.
  // The type test keeps a missing percentage from appearing as a profit of 0.
  const profit = isClosed ? realizedPnl : typeof percent === 'number' ? (percent * boughtUsd) / 100 : undefined;
  // For perps, the margin is compared with the present value: compared with the whole traded volume, it would look like
  // a loss.
  const invested = isClosed ? boughtUsd : (marginUsd ?? boughtUsd);
  return (
    <View style={tw('mx-6 my-2 rounded-xl bg-section px-4 py-2')}>
      <KeyValueRow
        variant="input"
        keyLabel={strings('social_leaderboard.trader_position.profit')}
        value={`${formatSignedUsd(profit)} (${formatPercent(percent)})`}
        valueTextProps={{ color: colorOfGain(percent) }}
      />
      <KeyValueRow
        variant="input"
        keyLabel={strings('social_leaderboard.trader_position.invested')}
        value={formatUsdOrDash(invested)}
      />
      {isClosed ? null : (
        <KeyValueRow
          variant="input"
          keyLabel={strings('social_leaderboard.trader_position.value')}
          value={formatUsdOrDash(currentValueUSD)}
        />
      )}
    </View>
  );
}

/**
 * The strip's rows, the window around them and the shift per day all use this height. If one
 * differed, the window would show parts of two days.
 */
const DAY_HEIGHT = 32;

/**
 * The day of the trades just below the chart. It shows one part of a strip with all days, so that it moves with the
 * scrolling without running JavaScript.
 */
function StickyDay({ labels, current }: { labels: readonly string[]; current: DerivedValue<number> }) {
  const tw = useTailwind();
  // A negative index means that no day is current. The strip is then made transparent instead of
  // being removed, so no React render is needed.
  const windowStyle = useAnimatedStyle(() => ({ opacity: current.value < 0 ? 0 : 1 }), []);
  // Index 2 moves the strip up by 64, which brings the third label into the window. The lower
  // limit of 0 keeps the first label in place while the index is negative.
  const stripStyle = useAnimatedStyle(
    () => ({ transform: [{ translateY: -Math.max(0, current.value) * DAY_HEIGHT }] }),
    [],
  );
  // Placed at the full height of the overlay, so it hangs just below the chart and does not add to
  // the measured height. Screen readers skip it, because the list has the same day headers.
  return (
    <Animated.View
      pointerEvents="none"
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[tw('absolute left-0 right-0 top-full overflow-hidden bg-default'), { height: DAY_HEIGHT }, windowStyle]}
      testID={ids.STICKY_DAY_HEADER}
    >
      <Animated.View style={stripStyle}>
        {labels.map((label, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two days can have the same label, and their order is fixed.
          <View key={index} style={{ height: DAY_HEIGHT, overflow: 'hidden' }}>
            <DayHeader label={label} isCompact />
          </View>
        ))}
      </Animated.View>
    </Animated.View>
  );
}
