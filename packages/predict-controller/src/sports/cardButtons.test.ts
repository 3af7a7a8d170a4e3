import { expect, it } from 'vitest';
import type { PredictGame } from '../types/game';
import type { PredictOutcome } from '../types/market';
import { resolvePredictSportCardButtons } from './cardButtons';

const game = {
  league: 'epl',
  homeTeam: { name: 'Arsenal', abbreviation: 'ars' },
  awayTeam: { name: 'Chelsea', abbreviation: 'che' },
} as PredictGame;

it.each([
  { type: undefined, bought: ['1', '2'] },
  { type: 'moneyline', bought: ['1', '2'] },
  { type: 'spreads', bought: [undefined, undefined] },
  { type: 'first_half_moneyline', bought: [undefined, undefined] },
])('a button that only names a team bets on the winner of the game: $type', ({ type, bought }) => {
  const tokens = [
    { id: '1', title: 'Arsenal' },
    { id: '2', title: 'Chelsea' },
  ];
  const outcomes = [{ sportsMarketType: type, tokens }] as unknown as PredictOutcome[];
  const { home, away } = resolvePredictSportCardButtons({ outcomes, game, showDraw: false });
  expect([home?.token.id, away?.token.id]).toEqual(bought);
});
