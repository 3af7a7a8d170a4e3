import { expect, it } from 'vitest';
import { TraceName } from '~/util/trace';
import { FULL_SCREEN_CHART, getPerpsChartVisibilityTrace } from './chartAnalytics';
import { mapTpslToPositionLines } from './positionLines';

it('draws no line for an invalid price', () => {
  const position = { entryPrice: '100', takeProfitPrice: '', stopLossPrice: '90', liquidationPrice: 'none' };
  expect(mapTpslToPositionLines(position, '-2')).toEqual({ side: 'short', entryPrice: 100, stopLossPrice: 90 });
  expect(mapTpslToPositionLines({ entryPrice: '' }, '1')).toBeUndefined();
});

it.each([
  [undefined, 'BTC|1h', 'market', TraceName.PerpsChartFirstCandle],
  [undefined, 'BTC|1h', FULL_SCREEN_CHART, TraceName.PerpsChartFullscreenOpen],
  ['BTC|1h', 'BTC|4h', 'market', TraceName.PerpsAdvancedChartIntervalVisible],
  ['BTC|1h', 'ETH|4h', 'market', TraceName.PerpsChartFirstCandle],
])('traces a change from %s to %s on %s as %s', (previous, next, surface, name) => {
  expect(getPerpsChartVisibilityTrace(previous, next, surface).name).toBe(name);
});
