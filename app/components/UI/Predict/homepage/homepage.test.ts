/*
 * Checks the two pure helpers of the homepage section, the slot ordering and the state of the
 * profit row, without rendering a component.
 */
import { expect, it } from 'vitest';
import { HOMEPAGE_PREDICT_EVENT_QUERY, orderHomepagePredictEventMarkets } from './slots';
import { getPredictHomepageUnrealizedPnlRowState } from './unrealizedPnl';

it('keeps the fixed order of the home markets, and never replaces one with another', () => {
  const nba = { id: '478277', slug: 'nba-2027-champion' };
  const epl = { id: '659518', slug: 'epl-2027-champion-20260701200428749' };
  // The string is compared exactly, so reordering the slots or the filters fails here too.
  expect(HOMEPAGE_PREDICT_EVENT_QUERY).toBe('active=true&archived=false&closed=false&id=659518&id=478277');
  // The input has the two slots reversed with a stranger between them. The result follows the
  // slots and drops the stranger.
  expect(orderHomepagePredictEventMarkets([nba, { id: '1', slug: 'other' }, epl])).toEqual([epl, nba]);
  // A matching id is not enough: with another slug the market is left out, and its place is not
  // filled.
  expect(orderHomepagePredictEventMarkets([nba, { ...epl, slug: 'renamed' }])).toEqual([nba]);
});

it.each([
  { hasPositions: false, privacyMode: false, state: { show: false } },
  { hasPositions: true, privacyMode: true, state: { show: false } },
  { pnl: { cashUpnl: 0, percentUpnl: 0 }, state: { show: true, tone: 'neutral' } },
  {
    pnl: { cashUpnl: -2.5, percentUpnl: -10 },
    state: { tone: 'negative', valueText: expect.stringContaining('$2.50') },
  },
  { isPnlLoading: true, state: { show: true, isLoading: true, tone: 'neutral' } },
])('shows the profit or loss of positions: %j', ({ state, ...facts }) => {
  // The defaults describe a visible gain. Each case overrides some of them, so the spread must
  // come last.
  const row = getPredictHomepageUnrealizedPnlRowState({
    hasPositions: true,
    privacyMode: false,
    isPnlLoading: false,
    pnl: { cashUpnl: 1, percentUpnl: 1 },
    ...facts,
  });
  expect(row).toMatchObject(state);
});
