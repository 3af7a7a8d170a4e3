import { PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { TraceName, TraceOperation } from '~/util/trace';

const { ASSET_TYPE, CHART_LIBRARY } = PERPS_EVENT_VALUE;

export type PerpsChartLibrary = (typeof CHART_LIBRARY)[keyof typeof CHART_LIBRARY];

export const getPerpsChartLibrary = (isAdvanced: boolean): PerpsChartLibrary =>
  isAdvanced ? CHART_LIBRARY.ADVANCED : CHART_LIBRARY.LIGHTWEIGHT;

export const getPerpsChartAnalyticsProperties = (chartLibrary: PerpsChartLibrary) => ({
  [PERPS_EVENT_PROPERTY.CHART_LIBRARY]: chartLibrary,
  [PERPS_EVENT_PROPERTY.ASSET_TYPE]: ASSET_TYPE.PERP,
});

/** The `surface` of the full-screen chart. */
export const FULL_SCREEN_CHART = 'full_screen_chart';

/** The trace for showing a new candle series. Keys are "<symbol>|<period>". */
export function getPerpsChartVisibilityTrace(previousKey: string | undefined, nextKey: string, surface: string) {
  const [symbol, interval] = previousKey?.split('|') ?? [];
  const [nextSymbol, nextInterval] = nextKey.split('|');
  if (symbol === nextSymbol && interval !== nextInterval) {
    return {
      name: TraceName.PerpsAdvancedChartIntervalVisible,
      op: TraceOperation.PerpsAdvancedChartInterval,
      transition: 'interval_change',
    } as const;
  }
  const name = surface === FULL_SCREEN_CHART ? TraceName.PerpsChartFullscreenOpen : TraceName.PerpsChartFirstCandle;
  return { name, op: TraceOperation.PerpsChart, transition: 'initial_load' } as const;
}
