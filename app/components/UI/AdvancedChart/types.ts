import type { Candle } from '@nembra/api-platform-client';
import type { Ref } from 'react';

export const ChartType = { Candles: 'candles', Line: 'line' } as const;
export type ChartType = (typeof ChartType)[keyof typeof ChartType];

export type ChartMetrics = Record<string, unknown>;

/** A price that matters to the user. It is dotted, and named in the margin. */
export type PriceLine = { label: string; price: number; color: string };

/** Something that somebody did in the market. */
export type TimeMarker = { id: string; time: number; intent: 'enter' | 'exit' };

/** There once the chart is drawn. */
export type AdvancedChartHandle = {
  /** Brings a time into sight, with about so much around it. */
  focusTime(timeMs: number, options: { spanMs: number }): void;
  /** Makes a marker stand out for a moment. */
  pulseTradeMarker(id: string): void;
};

export type AdvancedChartProps = {
  ref?: Ref<AdvancedChartHandle | null>;
  /** In the order of their times. */
  ohlcvData: readonly Candle[];
  /** Names the series: another name is another series, which never continues this one. */
  ohlcvSeriesKey?: string;
  chartType?: ChartType;
  /** The lengths of the moving averages, in candles. */
  movingAverages?: readonly number[];
  priceLines?: readonly PriceLine[];
  timeMarkers?: readonly TimeMarker[];
  /** How much of the series is in sight at first. */
  visibleSpanMs?: number;
  height?: number;
  /** The share of the height that the volume takes. */
  subPaneHeightRatio?: number;
  useSubscriptPriceFormat?: boolean;
  lineColorOverride?: string;
  successColorOverride?: string;
  errorColorOverride?: string;
  currentPriceLineColorOverride?: string;
  volumeSuccessColorOverride?: string;
  volumeErrorColorOverride?: string;
  labelStyleOverrides?: { lastValuePillColor?: string };
  /** Hears the candle under a finger, and nothing once it is lifted. */
  onCrosshairMove?: (candle: Candle | null) => void;
  onFirstRender?: (metrics: ChartMetrics) => void;
  onError?: (message: string) => void;
  testID?: string;
};

/** What a series needs to be drawn anew, or to go on. */
export type ChartMessage =
  | { type: 'RESET' }
  | { type: 'SET_OHLCV_DATA'; payload: { bars: readonly Candle[]; visibleCount?: number } }
  | { type: 'REALTIME_UPDATE'; payload: { bar: Candle } };

/** Where charts stand, and what differs there. */
export const advancedChartLineChromePresets = {
  tokenOverview: { subPaneHeightRatio: 0.2, useSubscriptPriceFormat: true },
  perps: {},
} as const;
