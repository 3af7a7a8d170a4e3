import type { Candle } from '@nembra/api-platform-client';
import { Skeleton, TabEmptyState, useTailwind } from '@nembra/design-system';
import type { PerpsPosition } from '@nembra/perps-controller';
import { useEffect, useMemo, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TradingViewChart } from '~/components/UI/AdvancedChart';
import { strings } from '~/locales/i18n';
import { selectPerpsAdvancedChartEnabledFlag } from '~/selectors/featureFlagController/perps';
import { formatPerpsPrice } from '~/util/perps';
import { usePerpsStream } from '../providers/PerpsStreamProvider';
import { PerpsMarketDetailsViewSelectorsIDs as ids } from '../testIds';
import { type CrosshairBar, PerpsAdvancedChart } from './PerpsAdvancedChart';
import { mapTpslToPositionLines } from './positionLines';

export type PerpsMarketChartProps = {
  symbol: string;
  surface: string;
  candles: readonly Candle[];
  /** True once the exchange has answered, even with an empty list. */
  isAnswered: boolean;
  /** The reason why no candles will arrive. */
  error: Error | null;
  period: string;
  seriesKey: string;
  position?: PerpsPosition;
  height: number;
  onCrosshairDataChange?: (bar: CrosshairBar | null) => void;
};

/** A market's candles, or a placeholder or error. */
export function PerpsMarketChart({
  position,
  candles,
  isAnswered,
  error,
  period,
  seriesKey,
  ...props
}: PerpsMarketChartProps) {
  const tw = useTailwind();
  const { symbol, height } = props;
  const isAdvanced = useSelector(selectPerpsAdvancedChartEnabledFlag);
  const positionLines = useMemo(() => position && mapTpslToPositionLines(position, position.size), [position]);
  const candleData = useMemo(() => ({ symbol, interval: period, candles }), [symbol, period, candles]);

  const hasCandles = candles.length > 0;
  const [hasChart, setHasChart] = useState(hasCandles);
  if (hasCandles && !hasChart) setHasChart(true);
  const chart = isAdvanced ? (
    <PerpsAdvancedChart
      {...props}
      interval={period}
      ohlcvData={candles}
      ohlcvSeriesKey={seriesKey}
      positionLines={positionLines}
      testID={ids.CHART}
    />
  ) : (
    <TradingViewChart
      symbol={symbol}
      candleData={candleData}
      height={height}
      formatPrice={formatPerpsPrice}
      testID={ids.CHART}
    />
  );
  return (
    <View style={{ height }}>
      {/* Stays while the candles of another period load, since a new page takes longer than they do. */}
      {hasChart ? chart : null}
      {hasCandles ? null : (
        <View style={tw('absolute inset-0 bg-default')}>
          <NoCandles key={`${seriesKey}|${isAnswered}`} isAnswered={isAnswered} error={error} height={height} />
        </View>
      )}
    </View>
  );
}

/** How long to wait before showing an empty chart. After a reconnection, the first answer may be empty too. */
const PATIENCE_MS = { whenAnswered: 1_500, whenNot: 10_000 };

function NoCandles({ isAnswered, error, height }: Pick<PerpsMarketChartProps, 'isAnswered' | 'error' | 'height'>) {
  const tw = useTailwind();
  const { candles } = usePerpsStream();
  const [isPatient, setPatient] = useState(true);
  const [retriedError, setRetriedError] = useState<Error | null>(null);
  const hasFailed = error !== null && error !== retriedError;
  useEffect(() => {
    if (!isPatient) return;
    const timer = setTimeout(() => setPatient(false), PATIENCE_MS[isAnswered ? 'whenAnswered' : 'whenNot']);
    return () => clearTimeout(timer);
  }, [isPatient, isAnswered]);
  if (isPatient && !hasFailed) return <Skeleton height={height} />;

  const retry = () => {
    setPatient(true);
    setRetriedError(error);
    candles.resubscribe();
  };
  return (
    <View style={[tw('items-center justify-center'), { height }]} testID={ids.CHART_EMPTY}>
      {isAnswered && !hasFailed ? (
        <TabEmptyState description={strings('perps.chart.no_candles')} />
      ) : (
        <TabEmptyState
          description={strings('perps.chart.not_loaded')}
          actionButtonText={strings('perps.connection.retry')}
          onAction={retry}
        />
      )}
    </View>
  );
}
