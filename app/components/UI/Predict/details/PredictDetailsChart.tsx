import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { formatPercentage, type PredictMarketRecord, PredictPriceHistoryInterval } from '@nembra/predict-controller';
import { useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { ChanceChart, DetailsChartLegend, TimeframeChips } from '../chart/ChanceChart';
import { ChartStates } from '../chart/ChartStates';
import type { ChartSeries } from '../chart/layOutChart';
import { useLiveSeries } from '../chart/useLiveSeries';
import { CHART_TIMEFRAMES, useChartData } from './useChartData';

/** The history of a market's chances, with the latest values. */
export function PredictDetailsChart({ market }: { market: PredictMarketRecord }) {
  const tw = useTailwind();
  const [timeframe, setTimeframe] = useState<PredictPriceHistoryInterval>(PredictPriceHistoryInterval.ONE_MONTH);
  const data = useChartData(market, timeframe);
  const series = useLiveSeries(data.series);
  return (
    <View style={tw('gap-3')} testID="predict-details-chart">
      {series.length === 1 ? <SingleLegend series={series[0]!} /> : null}
      {series.length > 1 ? <DetailsChartLegend series={series} /> : null}
      {series.length > 0 ? (
        <ChanceChart series={series} />
      ) : (
        <ChartStates {...data} testID="predict-details-chart-nothing" />
      )}
      <TimeframeChips
        timeframes={CHART_TIMEFRAMES}
        labels={(value) => strings(`predict.chart.${value}`)}
        value={timeframe}
        onChange={setTimeframe}
        testID="predict-details-chart-timeframes"
      />
    </View>
  );
}

/** The current chance in large type. */
function SingleLegend({ series: { label, points } }: { series: ChartSeries }) {
  const tw = useTailwind();
  const now = points.at(-1)!.value;
  const change = Math.round(now - points[0]!.value);
  return (
    <View style={tw('flex-row flex-wrap items-baseline justify-between gap-x-3')}>
      <View style={tw('shrink flex-row flex-wrap items-baseline gap-x-2')}>
        <Text variant={TextVariant.DisplayMd}>{formatPercentage(now, { truncate: true })}</Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('predict.chart.chance_of', { outcome: label })}
        </Text>
      </View>
      {change === 0 ? null : (
        <Text variant={TextVariant.BodySm} color={change > 0 ? TextColor.SuccessDefault : TextColor.ErrorDefault}>
          {strings(Math.abs(change) === 1 ? 'predict.chart.one_point' : 'predict.chart.points', {
            change: `${change > 0 ? '+' : ''}${change}`,
          })}
        </Text>
      )}
    </View>
  );
}
