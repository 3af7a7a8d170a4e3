export { AdvancedChart, DEFAULT_CHART_HEIGHT } from './AdvancedChart';
export { hexToRgba, resolveCurrentPriceColor } from './colors';
export { createChartPage } from './page/createAdvancedChartTemplate';
export { TradingViewChart, type TradingViewChartProps } from './TradingViewChart';
export {
  type AdvancedChartHandle,
  type AdvancedChartProps,
  advancedChartLineChromePresets,
  type ChartMetrics,
  ChartType,
  type PriceLine,
  type TimeMarker,
} from './types';
