import { Skeleton, TabEmptyState, useTailwind, useThemeColors } from '@nembra/design-system';
import type { Trade } from '@nembra/social-controllers';
import { View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { useComponentSize } from '~/component-library/hooks';
import { AdvancedChart } from '~/components/UI/AdvancedChart';
import { strings } from '~/locales/i18n';
import { mapTradesToMarkers, PERIOD_DURATION_MS, type PricePoint } from './chartRules';
import { TraderTimePeriodSelector } from './TraderTimePeriodSelector';
import type { usePositionPeriod } from './usePositionPeriod';

export const CHART_HEIGHT = 200;

type Props = { seriesName: string; trades: readonly Trade[]; chart: ReturnType<typeof usePositionPeriod> };

/** The market with the trader's trades in it: in candles, else as a line. */
export function PositionChart({ seriesName, trades, chart }: Props) {
  const tw = useTailwind();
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
        <PriceLine prices={prices} trades={trades} />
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

const ROOM = 12;

/** A price over time, with a dot at each trade. */
function PriceLine({ prices, trades }: { prices: readonly PricePoint[]; trades: readonly Trade[] }) {
  const colors = useThemeColors();
  const { size, onLayout } = useComponentSize();
  const width = size?.width ?? 0;
  const values = prices.map(([, price]) => price);
  const [least, most] = [Math.min(...values), Math.max(...values)];
  const places = values.map((price, index) => ({
    x: ROOM + (index / (values.length - 1)) * Math.max(0, width - 2 * ROOM),
    y: ROOM + (1 - (price - least) / (most - least || 1)) * (CHART_HEIGHT - 2 * ROOM),
  }));
  return (
    <View style={{ height: CHART_HEIGHT }} onLayout={onLayout} accessible accessibilityRole="image">
      {width > 0 ? (
        <Svg width={width} height={CHART_HEIGHT} fill="none" strokeLinejoin="round">
          <Path
            d={`M${places.map(({ x, y }) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L')}`}
            stroke={colors['primary-default']}
            strokeWidth={2}
          />
          {mapTradesToMarkers(trades, prices).map(({ index, intent, transactionHash }) => (
            <Circle
              key={`${transactionHash}-${index}`}
              cx={places[index]?.x}
              cy={places[index]?.y}
              r={4.5}
              fill={colors[intent === 'enter' ? 'success-default' : 'error-default']}
              stroke={colors['background-default']}
              strokeWidth={2}
            />
          ))}
        </Svg>
      ) : null}
    </View>
  );
}
