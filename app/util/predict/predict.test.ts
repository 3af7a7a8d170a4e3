import { expect, it, vi } from 'vitest';
import { estimateLineCount, formatGameStartTime, getCashoutInfoText, getSportLiveStatusText } from '.';

vi.mock('react-native', () => ({ default: { Dimensions: { get: () => ({ width: 411 }) } } }));

const live = { league: 'nfl', status: 'ongoing', period: null, elapsed: null } as const;

it.each([
  [{ ...live, period: 'HT', elapsed: '45' }, 'Halftime'],
  [{ ...live, period: 'End Q2', elapsed: '0:00' }, 'End Q2 • 0:00'],
  [{ ...live, league: 'epl', period: '2H', elapsed: '90+3' }, '90+3’'],
  [{ ...live, period: 'Q3' }, 'Q3'],
  [{ ...live, period: 'Q4', endTime: '2026-12-27T20:00:00Z' }, 'Final'],
  [{ ...live, period: 'VFT' }, 'Final'],
  [live, ''],
])('shows the game %o as "%s"', (game, text) => {
  expect(getSportLiveStatusText(game)).toBe(text);
});

it.each([
  [undefined, 1],
  ['x'.repeat(50), 1],
  [`${'x'.repeat(20)} ${'y'.repeat(10)}`, 1],
  [`${'x'.repeat(20)} ${'y'.repeat(11)}`, 2],
  [`${'x'.repeat(40)} y ${'z'.repeat(40)}`, 3],
])('the title %s takes %i lines', (title, lines) => {
  expect(estimateLineCount(title)).toBe(lines);
});

it('writes the start of a game and the cost of a position', () => {
  expect(formatGameStartTime('2026-12-29T16:30:00')).toEqual({
    date: 'Tue, Dec 29',
    time: expect.stringMatching(/^4:30\sPM$/),
  });
  for (const unknown of [undefined, '', 'not a date']) {
    expect(formatGameStartTime(unknown)).toEqual({ date: 'TBD', time: '' });
  }
  const position = { initialValue: 12.5, avgPrice: 0.415, outcomeSideText: 'Yes' };
  expect(getCashoutInfoText(position)).toBe('$12.50 on Yes at 41.5¢');
  expect(getCashoutInfoText({ ...position, outcomeGroupTitle: 'Bills' })).toBe('$12.50 on Bills, Yes, at 41.5¢');
  const team = { outcomeSideText: 'Arsenal', outcomeGroupTitle: 'Arsenal' };
  expect(getCashoutInfoText({ ...position, ...team })).toBe('$12.50 on Arsenal at 41.5¢');
});
