import { useTailwind } from '@nembra/design-system';
import type { PerpsPosition } from '@nembra/perps-controller';
import { useState } from 'react';
import { View } from 'react-native';
import { TraceName, TraceOperation } from '~/util/trace';
import { PerpsCandlePeriods } from '../chart/CandlePeriods';
import type { CrosshairBar } from '../chart/PerpsAdvancedChart';
import { PerpsMarketChart } from '../chart/PerpsMarketChart';
import { PerpsOHLCVBar } from '../chart/PerpsOHLCVBar';
import { useMarketCandles } from '../chart/useMarketCandles';
import { usePerpsScreenTrace } from '../frame/usePerpsScreenTrace';

const CHART_HEIGHT = 340;

/** The candle chart on a market's screen. */
export function ChartSection({ symbol, position }: { symbol: string; position?: PerpsPosition }) {
  const tw = useTailwind();
  const chart = useMarketCandles(symbol);
  const [held, setHeld] = useState<CrosshairBar | null>(null);
  usePerpsScreenTrace({
    traceName: TraceName.PerpsMarketDetailsView,
    op: TraceOperation.PerpsOperation,
    startCondition: true,
    endConditions: [!chart.isLoading],
    data: { symbol },
  });
  return (
    <View>
      <View style={tw('min-h-10 px-6')}>{held ? <PerpsOHLCVBar bar={held} /> : null}</View>
      {/* A swipe from the screen's edge goes back instead of moving the chart. */}
      <View style={tw('pl-4')}>
        <PerpsMarketChart
          {...chart}
          symbol={symbol}
          surface="market_details"
          position={position}
          height={CHART_HEIGHT}
          onCrosshairDataChange={setHeld}
        />
      </View>
      <PerpsCandlePeriods
        asset={symbol}
        selectedPeriod={chart.period}
        onChange={chart.setPeriod}
        style={tw('px-4 pt-2')}
      />
    </View>
  );
}
