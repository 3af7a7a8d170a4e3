/*
 * Shows one of four things in the chart's place: candles, a price line, a placeholder while
 * loading, or a note that there is no chart. The data and the chosen period come from the parent's
 * usePositionPeriod, and the period selector below hands a new choice back to it. The selector
 * stays in all four cases, so the user can leave a period that has no data.
 */
import { Skeleton, TabEmptyState, useTailwind, useThemeColors } from '@nembra/design-system';
import type { Trade } from '@nembra/social-controllers';
import { View } from 'react-native';
import { AdvancedChart } from '~/components/UI/AdvancedChart';
import { PriceChart } from '~/components/UI/TokenDetails';
import { strings } from '~/locales/i18n';
import { mapTradesToMarkers, PERIOD_DURATION_MS } from './chartRules';
import { TraderTimePeriodSelector } from './TraderTimePeriodSelector';
import type { usePositionPeriod } from './usePositionPeriod';

/**
 * Shared by all four cases, so the content below does not jump when one replaces another.
 */
const CHART_HEIGHT = 200;

type Props = {
  /**
   * Forms the candle chart's series key together with the period, so it must differ between
   * positions.
   */
  seriesName: string;
  /**
   * Used for the marks on the price line; the candle chart takes its marks from timeMarkers.
   */
  trades: readonly Trade[];
  chart: ReturnType<typeof usePositionPeriod>;
  /** The index of the point under the user's finger; -1 if there is none. */
  activeIndex: number;
  /**
   * Reaches the price line through the rest props, so the candle chart does not report a finger
   * here.
   */
  onActiveIndexChange: (index: number) => void;
};

/** The market's chart with the trader's trades: candles, or a line if there are none. */
export function PositionChart({ seriesName, trades, chart, ...cursor }: Props) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const { candles, choose, isLineLoading, isLoading, period, prices, setChart, timeMarkers } = chart;
  return (
    <View style={tw('gap-2 bg-default px-6 pb-2')}>
      {candles.length > 0 ? (
        <AdvancedChart
          ref={setChart}
          ohlcvData={candles}
          ohlcvSeriesKey={`${seriesName}|${period}`}
          timeMarkers={timeMarkers}
          visibleSpanMs={PERIOD_DURATION_MS[period]}
          height={CHART_HEIGHT}
          subPaneHeightRatio={0.14}
          useSubscriptPriceFormat
        />
      ) : prices && prices.length > 1 ? (
        <View style={{ height: CHART_HEIGHT }}>
          <PriceChart
            {...cursor}
            prices={prices}
            currency="usd"
            marks={mapTradesToMarkers(trades, prices).map(({ index, intent }) => ({
              index,
              color: String(colors[intent === 'enter' ? 'success-default' : 'error-default']),
            }))}
          />
        </View>
      ) : isLoading || isLineLoading ? (
        <Skeleton height={CHART_HEIGHT} />
      ) : (
        <View style={[tw('items-center justify-center'), { height: CHART_HEIGHT }]}>
          <TabEmptyState description={strings('social_leaderboard.trader_position.no_chart')} />
        </View>
      )}
      <TraderTimePeriodSelector activeTimePeriod={period} onSelectPeriod={choose} />
    </View>
  );
}
