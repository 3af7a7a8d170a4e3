import type { Candle } from '@nembra/api-platform-client';
import { useThemeColors } from '@nembra/design-system';
import { PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { AdvancedChart, type ChartMetrics, hexToRgba, TradingViewChart } from '~/components/UI/AdvancedChart';
import { ImpactMoment, playImpact } from '~/util/haptics';
import { formatPerpsPrice } from '~/util/perps';
import { endTrace, type TraceName, trace } from '~/util/trace';
import { getPerpsChartVisibilityTrace } from './chartAnalytics';
import { getPerpsPositionLineColors, type PositionLines, toPriceLines } from './positionLines';

/** A candle's formatted values, shown above the chart. */
export type CrosshairBar = Record<'open' | 'high' | 'low' | 'close', string> & { time: number; volume?: string };

export type PerpsAdvancedChartProps = {
  symbol: string;
  interval: string;
  /** The name of the chart's screen, for analytics. */
  surface: string;
  ohlcvData: readonly Candle[];
  /** The symbol and the period, joined by "|". */
  ohlcvSeriesKey: string;
  positionLines?: PositionLines;
  height: number;
  onCrosshairDataChange?: (bar: CrosshairBar | null) => void;
  onSkeletonHidden?: (metrics: ChartMetrics) => void;
  onError?: (message: string) => void;
  testID?: string;
};

const LONGEST_LOAD_MS = 15_000;
const COMPARED = ['open', 'high', 'low', 'close', 'volume'] as const;

type OpenTrace = { name: TraceName; id: string; startedAt: number; transition: string };

/** A market's candles with lines for the user's position. If it fails, a simpler chart is shown. */
export function PerpsAdvancedChart({
  symbol,
  interval,
  surface,
  ohlcvData,
  ohlcvSeriesKey,
  positionLines,
  height,
  onCrosshairDataChange,
  onSkeletonHidden,
  onError,
  testID,
}: PerpsAdvancedChartProps) {
  const theme = useThemeColors();
  const [hasFailed, setFailed] = useState(false);
  const [isShown, setShown] = useState(false);
  const running = useRef<OpenTrace>(undefined);
  const tracedKey = useRef<string>(undefined);
  const lastBar = useRef<CrosshairBar>(undefined);
  const priceLines = useMemo(() => toPriceLines(positionLines, theme), [positionLines, theme]);
  const candleData = useMemo(() => ({ symbol, interval, candles: ohlcvData }), [symbol, interval, ohlcvData]);
  const facts = { symbol, interval, surface, chart_library: PERPS_EVENT_VALUE.CHART_LIBRARY.ADVANCED };

  const close = (data: Record<string, unknown>) => {
    if (running.current) endTrace({ name: running.current.name, id: running.current.id, data });
    running.current = undefined;
  };
  const begin = useEffectEvent((key: string) => {
    close({ superseded: true });
    const { name, op, transition } = getPerpsChartVisibilityTrace(tracedKey.current, key, surface);
    tracedKey.current = key;
    running.current = { name, id: key, startedAt: performance.now(), transition };
    trace({ name, op, id: key, data: facts });
  });
  useEffect(() => begin(ohlcvSeriesKey), [ohlcvSeriesKey]);

  const fail = (message: string) => {
    setFailed(true);
    close({ ...facts, fallbackToLightweight: true, errorMessage: message.slice(0, 200) });
    onError?.(message);
  };
  const giveUp = useEffectEvent(() => fail('The chart did not load in time'));
  // A chart page that fails to load reports no error, so a timer ends the wait.
  const isWaiting = !isShown && !hasFailed && ohlcvData.length > 0;
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(() => giveUp(), LONGEST_LOAD_MS);
    return () => clearTimeout(timer);
  }, [isWaiting]);

  const showFirst = (metrics: ChartMetrics) => {
    setShown(true);
    if (running.current) {
      const { startedAt, transition } = running.current;
      const told = Object.entries(metrics).filter(([, value]) =>
        ['number', 'string', 'boolean'].includes(typeof value),
      );
      close({
        ...facts,
        transition,
        chart_load_latency_ms: performance.now() - startedAt,
        first_candle_rendered: ohlcvData.length > 0,
        ...Object.fromEntries(told),
      });
    }
    onSkeletonHidden?.(metrics);
  };

  const moveCrosshair = (candle: Candle | null) => {
    const bar = candle && toCrosshairBar(candle);
    if (bar) {
      if (COMPARED.some((field) => bar[field] !== lastBar.current?.[field])) playImpact(ImpactMoment.ChartCrosshair);
      lastBar.current = bar;
    }
    onCrosshairDataChange?.(bar);
  };

  if (hasFailed) {
    return (
      <TradingViewChart
        symbol={symbol}
        candleData={candleData}
        height={height}
        formatPrice={formatPerpsPrice}
        testID={testID}
      />
    );
  }
  return (
    <AdvancedChart
      ohlcvData={ohlcvData}
      ohlcvSeriesKey={ohlcvSeriesKey}
      priceLines={priceLines}
      height={height}
      currentPriceLineColorOverride={getPerpsPositionLineColors(theme).currentPrice}
      volumeSuccessColorOverride={hexToRgba(String(theme['success-default']), 0.3)}
      volumeErrorColorOverride={hexToRgba(String(theme['error-default']), 0.3)}
      onCrosshairMove={moveCrosshair}
      onFirstRender={showFirst}
      onError={fail}
      testID={testID}
    />
  );
}

export const toCrosshairBar = ({ time, open, high, low, close, volume }: Candle): CrosshairBar => ({
  time,
  open: String(open),
  high: String(high),
  low: String(low),
  close: String(close),
  volume: String(volume),
});
