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
import { PerpsMarketDetailsViewSelectorsIDs as ids } from '../testIds';
import { type CrosshairBar, PerpsAdvancedChart } from './PerpsAdvancedChart';
import { mapTpslToPositionLines } from './positionLines';

export type PerpsMarketChartProps = {
  symbol: string;
  surface: string;
  candles: readonly Candle[];
  isLoading: boolean;
  period: string;
  seriesKey: string;
  position?: PerpsPosition;
  height: number;
  onCrosshairDataChange?: (bar: CrosshairBar | null) => void;
};

/** A market's candles, or what stands in their place. */
export function PerpsMarketChart({ position, candles, isLoading, period, seriesKey, ...props }: PerpsMarketChartProps) {
  const { symbol, height } = props;
  const isAdvanced = useSelector(selectPerpsAdvancedChartEnabledFlag);
  const positionLines = useMemo(() => position && mapTpslToPositionLines(position, position.size), [position]);
  const candleData = useMemo(() => ({ symbol, interval: period, candles }), [symbol, period, candles]);

  if (candles.length === 0) {
    return <NoCandles key={seriesKey} isLoading={isLoading} height={height} />;
  }
  if (!isAdvanced) {
    return (
      <TradingViewChart
        symbol={symbol}
        candleData={candleData}
        height={height}
        formatPrice={formatPerpsPrice}
        testID={ids.CHART}
      />
    );
  }
  return (
    <PerpsAdvancedChart
      {...props}
      interval={period}
      ohlcvData={candles}
      ohlcvSeriesKey={seriesKey}
      positionLines={positionLines}
      testID={ids.CHART}
    />
  );
}

const LONGEST_WAIT_MS = 10_000;

/** They may still come. A market that has none is not told apart from one that is slow, so it gets some time. */
function NoCandles({ isLoading, height }: { isLoading: boolean; height: number }) {
  const tw = useTailwind();
  const [isPatient, setPatient] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setPatient(false), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, []);
  if (isLoading && isPatient) return <Skeleton height={height} />;
  return (
    <View style={[tw('items-center justify-center'), { height }]} testID={ids.CHART_EMPTY}>
      <TabEmptyState description={strings('perps.chart.no_candles')} />
    </View>
  );
}
