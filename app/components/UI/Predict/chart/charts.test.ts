import { expect, it } from 'vitest';
import { getTracked } from '../details/useChartData';
import { getSettlingDelay } from '../queries/settling';
import { getDefaultTimeframe, getGameRange } from '../sports/gameTimeframes';
import { placeLabels } from './layOutChart';
import { getTeamColors, toSeenColor } from './teamColors';

it('moves overlapping labels apart, leaves out empty ones, and keeps all inside the chart', () => {
  const label = (id: string, y: number, text = id) => ({ id, text, y, color: '' });
  const placed = placeLabels([label('low', 178), label('none', 90, ''), label('near', 92), label('mid', 90)], 180);
  expect(placed.map(({ id, adjustedY }) => [id, adjustedY])).toEqual([
    ['mid', 81],
    ['near', 99],
    ['low', 162],
  ]);
});

it.each([
  ['two that are seen', ['#aa0000', '#003399'], '#ffffff', true],
  ['one that is not known', ['#aa0000', undefined], '#ffffff', true],
  ['two that look the same', ['#aa0000', '#a80d10'], '#ffffff', false],
  ['a dark one at night', ['#aa0000', '#0b162a'], '#101114', false],
  ['one that is no colour', ['red', '#003399'], '#ffffff', false],
])('uses team colours only if they can be told apart: %s', (_, colors, background, isTaken) => {
  expect(getTeamColors(colors, background)).toEqual(isTaken ? colors : colors.map(() => undefined));
});

it.each([
  ['#0b162a', '#101114', '#6d737f'],
  ['#aa0000', '#ffffff', '#aa0000'],
  ['red', '#ffffff', 'red'],
])('shows the team colour %s on %s as %s', (color, background, mark) => {
  expect(toSeenColor(color, background)).toBe(mark);
});

it('polls soon after the end, and less often later', () => {
  const end = 1_000_000_000;
  const delays = [-60_000, -10_000, 0, 40_000, 3_600_000].map((after) => getSettlingDelay(end, end + after));
  expect(delays).toEqual([30_000, 10_500, 3000, 10_000, 30_000]);
  expect(getSettlingDelay(Number.NaN)).toBe(30_000);
});

it('selects the time range by the state of the game, and changes its query only once a minute', () => {
  expect(['ongoing', 'scheduled', 'ended', 'postponed'].map(getDefaultTimeframe)).toEqual(['live', '6h', 'max', '6h']);
  const startTime = '2026-12-27T15:00:30Z';
  const start = Date.parse('2026-12-27T15:00:00Z') / 1000;
  const at = (time: string, endTime?: string) => getGameRange({ startTime, endTime }, Date.parse(time));
  expect(at('2026-12-27T15:20:01Z')).toEqual({ startTs: start, endTs: start + 21 * 60 });
  expect(at('2026-12-27T15:20:59Z')).toEqual(at('2026-12-27T15:20:01Z'));
  expect(at('2026-12-27T19:00:00Z', '2026-12-27T18:00:00Z')).toEqual({ startTs: start, endTs: start + 181 * 60 });
});

it('draws the likeliest outcomes that are still open, in the order of the market', () => {
  const outcome = (id: string, price: number, status = 'open') => ({
    status,
    groupItemTitle: id,
    tokens: [{ id, price }],
  });
  const outcomes = [
    outcome('under 10', 0.01),
    outcome('10 to 19', 0.02),
    outcome('20 to 29', Number.NaN),
    outcome('30 to 39', 0.22),
    outcome('40 to 49', 0.7),
    outcome('50 or more', 1, 'resolved'),
  ];
  expect(getTracked(outcomes as never).map(({ label }) => label)).toEqual(['10 to 19', '30 to 39', '40 to 49']);
});
