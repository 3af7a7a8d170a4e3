export { AdvancedChart, DEFAULT_CHART_HEIGHT } from './AdvancedChart';
export { hexToRgba, resolveCurrentPriceColor } from './colors';
export { type AdvancedChartProps, advancedChartLineChromePresets, type ChartMetrics, ChartType } from './types';
