import type { Candle } from '@nembra/api-platform-client';
import type { Ref } from 'react';

export const ChartType = { Candles: 'candles', Line: 'line' } as const;
export type ChartType = (typeof ChartType)[keyof typeof ChartType];

export type ChartMetrics = Record<string, unknown>;

/** A dotted line at a price that matters to the user, with a label in the margin. */
export type PriceLine = { label: string; price: number; color: string };

/** A trade on the time axis. */
export type TimeMarker = { id: string; time: number; intent: 'enter' | 'exit' };

/** Available once the chart has rendered. */
export type AdvancedChartHandle = {
  /** Scrolls to a time, with about `spanMs` visible around it. */
  focusTime(timeMs: number, options: { spanMs: number }): void;
  /** Highlights a marker for a moment. */
  pulseTradeMarker(id: string): void;
};

export type AdvancedChartProps = {
  ref?: Ref<AdvancedChartHandle | null>;
  /** Oldest first. */
  ohlcvData: readonly Candle[];
  /** Identifies the series. A new key replaces the series instead of continuing it. */
  ohlcvSeriesKey?: string;
  chartType?: ChartType;
  /** Periods of the moving averages, in candles. */
  movingAverages?: readonly number[];
  priceLines?: readonly PriceLine[];
  timeMarkers?: readonly TimeMarker[];
  /** Time span that is visible at first. */
  visibleSpanMs?: number;
  height?: number;
  /** Fraction of the height that the volume takes. */
  subPaneHeightRatio?: number;
  useSubscriptPriceFormat?: boolean;
  lineColorOverride?: string;
  successColorOverride?: string;
  errorColorOverride?: string;
  currentPriceLineColorOverride?: string;
  volumeSuccessColorOverride?: string;
  volumeErrorColorOverride?: string;
  labelStyleOverrides?: { lastValuePillColor?: string };
  /** Receives the touched candle, and null when the touch ends. */
  onCrosshairMove?: (candle: Candle | null) => void;
  onFirstRender?: (metrics: ChartMetrics) => void;
  onError?: (message: string) => void;
  testID?: string;
};

/** Messages that replace or continue the page's series. */
export type ChartMessage =
  | { type: 'RESET' }
  | { type: 'SET_OHLCV_DATA'; payload: { bars: readonly Candle[]; visibleCount?: number } }
  | { type: 'REALTIME_UPDATE'; payload: { bar: Candle } };

/** Settings of the charts by the place where they are used. */
export const advancedChartLineChromePresets = {
  tokenOverview: { subPaneHeightRatio: 0.2, useSubscriptPriceFormat: true },
  perps: {},
} as const;
