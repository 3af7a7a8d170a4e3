import * as v from 'valibot';
import { expect, it } from 'vitest';
import { parsePolymarketEvents } from '../polymarket/parseEvents';
import { RawEventsSchema } from '../polymarket/rawEvents';
import { getGameStatus, parseScore, readGameScore } from './gameParser';
import { sortGameMarkets } from './marketTypes';

it.each([
  { state: {}, status: 'scheduled' },
  { state: { score: '0-0' }, status: 'scheduled' },
  { state: { score: '3-0' }, status: 'ongoing' },
  { state: { ended: true, live: true }, status: 'ended' },
  { state: { period: 'vft', live: true }, status: 'ended' },
  { state: { score: '000-000|0-0|Bo3', period: '0/3' }, status: 'scheduled' },
  { state: { score: '000-000|0-0|Bo3', period: '1/3' }, status: 'ongoing' },
])('a game with $state is $status', ({ state, status }) => {
  expect(getGameStatus(state)).toBe(status);
});

it.each([
  { league: 'atp', score: '6-4, 3-6, 7-6(5)', sides: [1, 2] },
  { league: 'atp', score: '6-4, 5-3', sides: [0, 1] },
  { league: 'atp', score: 'soon', sides: undefined },
  { league: 'nfl', score: '14-17', sides: [14, 17] },
  { league: 'epl', score: '2-1', sides: [1, 2] },
  { league: 'epl', score: '0-0', sides: undefined },
  { league: 'lol', score: '012-009|1-0|Bo5', sides: [0, 1] },
])('reads $score in $league', ({ league, score, sides }) => {
  const parsed = parseScore(score, league);
  expect(parsed ? [parsed.away, parsed.home] : undefined).toEqual(sides);
});

it.each([
  { state: { live: true }, shown: [0, 0] },
  { state: { period: 'FT', ended: true }, shown: [0, 0] },
  { state: { period: 'NS' }, shown: undefined },
])('shows "0-0" as the score of a game with $state: $shown', ({ state, shown }) => {
  const score = readGameScore({ score: '0-0', ...state }, 'epl');
  expect(score ? [score.away, score.home] : undefined).toEqual(shown);
});

it('groups the markets of a game by type, and keeps the order of their lines', () => {
  const markets = [
    { sportsMarketType: 'totals', line: 2.5, liquidity: 1 },
    { sportsMarketType: 'zebra' },
    { sportsMarketType: 'totals', line: 1.5, liquidity: 9 },
    { sportsMarketType: 'Apple', liquidity: 1 },
    { sportsMarketType: 'Apple', liquidity: 2 },
    { sportsMarketType: 'moneyline' },
  ];
  expect(sortGameMarkets(markets).map((market) => markets.indexOf(market))).toEqual([5, 0, 2, 4, 3, 1]);
});

it('drops only the malformed event, market or price', () => {
  const market = { conditionId: '0x1', question: 'Will it rain?', outcomes: '["Yes","No"]', clobTokenIds: '["1","2"]' };
  const events = v.parse(RawEventsSchema, [
    { id: 7 },
    null,
    { id: 8, slug: 'rain', title: 'Rain', markets: [{ ...market, outcomePrices: '["0.4"]' }, { question: 5 }] },
    {
      id: 9,
      slug: 'snow',
      title: 'Snow',
      markets: [{ ...market, outcomes: '["\u202eYes","No"]', outcomePrices: '["40","-1"]' }],
    },
  ]);
  const parsed = parsePolymarketEvents(events, { category: 'trending' });
  expect(parsed.map(({ id, outcomes }) => [id, outcomes.length])).toEqual([
    ['8', 1],
    ['9', 1],
  ]);
  expect(parsed[0]!.outcomes[0]).toMatchObject({ tickSize: '0.01', tokens: [{ price: 0.4 }, { price: Number.NaN }] });
  expect(parsed[1]!.outcomes[0]!.tokens).toMatchObject([{ title: 'Yes', price: Number.NaN }, { price: Number.NaN }]);
});

it('names a market of a game after a team only if it is about the winner', () => {
  const market = (sportsMarketType: string, question: string, groupItemTitle: string) => ({
    ...{ conditionId: question, question, groupItemTitle, sportsMarketType, negRisk: true },
    ...{ outcomes: '["Yes","No"]', clobTokenIds: '["1","2"]', outcomePrices: '["0.4","0.6"]' },
  });
  const [event] = v.parse(RawEventsSchema, [
    {
      ...{ id: 1, slug: 'epl-ars-che-2026-12-31', title: 'Arsenal vs. Chelsea', gameId: 5 },
      ...{ startTime: '2026-12-31T16:00:00Z', tags: [{ slug: 'games' }, { slug: 'epl' }] },
      markets: [
        market('moneyline', 'Will Arsenal win?', 'Arsenal'),
        market('soccer_halftime_result', 'Arsenal leading at halftime?', 'Arsenal'),
        market('soccer_halftime_result', 'Draw at halftime?', 'Draw (Arsenal vs. Chelsea)'),
        market('both_teams_to_score', 'Arsenal vs. Chelsea: Both Teams to Score', 'Both Teams to Score'),
      ],
    },
  ]);
  const names = { ars: 'Arsenal', che: 'Chelsea' } as Record<string, string>;
  const teamLookup = (league: string, abbreviation: string) =>
    ({ id: abbreviation, league, abbreviation, name: names[abbreviation], alias: '', logo: '', color: '' }) as never;
  const options = { category: 'sports', teamLookup, extendedSportsMarketsLeagues: ['epl'] };
  const [game] = parsePolymarketEvents([event!], options);
  expect(game!.outcomes.map(({ groupItemTitle }) => groupItemTitle).sort()).toEqual([
    'Arsenal',
    'Arsenal leading at halftime?',
    'Both Teams to Score',
    'Draw at halftime?',
  ]);
});
