import type { Position } from '@nembra/social-controllers';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { AdvancedChartHandle, TimeMarker } from '~/components/UI/AdvancedChart';
import { tradeTimestampToMs } from '../utils/positions';
import {
  type ChartPeriod,
  type FocusRequest,
  findPeriodForMarkers,
  getMarkerTimeRange,
  getRecommendedTradeFocusPeriod,
  getTradeTimestampRange,
  planTradeFocus,
} from './chartRules';
import { usePositionCandles } from './usePositionCandles';

export const getTradeId = ({ transactionHash, timestamp }: Position['trades'][number]) =>
  `${transactionHash}-${timestamp}`;

/** The period of the chart: at first one that includes all trades, then the one that the user selects. */
export function usePositionPeriod(position: Position) {
  const [period, setPeriod] = useState<ChartPeriod>(() => {
    const range = getTradeTimestampRange(position.trades);
    return range ? getRecommendedTradeFocusPeriod(range.min) : '1D';
  });
  // Once the user has selected a period, it is no longer changed automatically.
  const [isChosen, setChosen] = useState(false);
  const { entries, prices, isLineLoading } = usePositionCandles(position, { period, isSearching: !isChosen });
  const timeMarkers = useMemo(
    (): TimeMarker[] =>
      position.trades.map((trade) => ({
        id: getTradeId(trade),
        time: tradeTimestampToMs(trade.timestamp),
        intent: trade.intent,
      })),
    [position.trades],
  );

  const fitting = isChosen ? undefined : findPeriodForMarkers(period, entries, getMarkerTimeRange(timeMarkers));
  useEffect(() => {
    if (fitting) setPeriod(fitting);
  }, [fitting]);

  const choose = useCallback((next: ChartPeriod) => {
    setChosen(true);
    setPeriod(next);
  }, []);
  const entry = entries[period];
  const candles = entry?.ohlcvData ?? NO_CANDLES;
  const { setChart, showTrade } = useTradeFocus({ candles, period, onRequestTimePeriod: choose });
  return {
    period,
    choose,
    candles,
    isLoading: entry?.isLoading ?? false,
    prices,
    isLineLoading,
    timeMarkers,
    setChart,
    showTrade,
  };
}
const NO_CANDLES: NonNullable<ReturnType<typeof usePositionCandles>['entries']['All']>['ohlcvData'] = [];

type FocusOptions = {
  candles: typeof NO_CANDLES;
  period: ChartPeriod;
  onRequestTimePeriod: (period: ChartPeriod) => void;
};

/**
 * Shows a trade on the chart, switching to longer periods if necessary. Each request ends once it succeeds or no period
 * fits.
 */
function useTradeFocus({ candles, period, onRequestTimePeriod }: FocusOptions) {
  const [chart, setChart] = useState<AdvancedChartHandle | null>(null);
  const [request, setRequest] = useState<FocusRequest>();
  const handledNonce = useRef<number>(undefined);

  useEffect(() => {
    if (!request || request.nonce === handledNonce.current) return;
    const step = planTradeFocus({ request, candles, period, hasChart: chart !== null });
    if (step.kind === 'wait') return;
    if (step.kind === 'move') {
      onRequestTimePeriod(step.period);
      return;
    }
    handledNonce.current = request.nonce;
    if (step.kind !== 'focus') return;
    chart?.focusTime(step.time, { spanMs: step.spanMs });
    chart?.pulseTradeMarker(request.id);
  }, [request, candles, period, chart, onRequestTimePeriod]);

  const showTrade = useCallback(
    (trade: Position['trades'][number]) => {
      onRequestTimePeriod(getRecommendedTradeFocusPeriod(trade.timestamp));
      setRequest((last) => ({ id: getTradeId(trade), timestamp: trade.timestamp, nonce: (last?.nonce ?? 0) + 1 }));
    },
    [onRequestTimePeriod],
  );
  return { setChart, showTrade };
}
