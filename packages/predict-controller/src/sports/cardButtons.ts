import type { PredictGame } from '../types/game';
import type { PredictOutcome, PredictOutcomeToken } from '../types/market';
import { getPrimarySportsCardOutcomes } from './getPrimarySportsCardOutcomes';
import { isAwayFirst, isDrawCapableLeague } from './leagues';
import { isMoneylineMarketType } from './marketTypes';
import { findTeam } from './teamNames';

/** A token, and the question that it answers. */
export type PredictPick = { token: PredictOutcomeToken; outcome: PredictOutcome };
export type SportCardPicks = { home?: PredictPick; draw?: PredictPick; away?: PredictPick };

export const isDrawToken = ({ title }: PredictOutcomeToken) => title.trim().toLowerCase() === 'draw';

export const isDrawCapableMarket = (game: PredictGame, outcomes: readonly PredictOutcome[]) =>
  isDrawCapableLeague(game.league) && outcomes.some(({ tokens }) => tokens.some(isDrawToken));

/** The order in which a league names its sides. */
export const getLeagueTeamOrder = (league: string): 'home-away' | 'away-home' =>
  isAwayFirst(league) ? 'away-home' : 'home-away';

/** What is bought by betting on each result of a game. A side without a token of its own has none. */
export function resolvePredictSportCardButtons({
  outcomes,
  game,
  showDraw,
}: {
  outcomes: PredictOutcome[];
  game: PredictGame;
  showDraw: boolean;
}): SportCardPicks {
  // A button says no more than a team. On another question that team may have to win by two goals.
  const picks = getPrimarySportsCardOutcomes(outcomes, game.league)
    .filter(({ sportsMarketType }) => !sportsMarketType || isMoneylineMarketType(sportsMarketType))
    .flatMap((outcome) => outcome.tokens.map((token) => ({ token, outcome })));
  const find = (team: PredictGame['homeTeam']) =>
    picks.find(({ token }) => [token.title, token.shortTitle].some((name) => findTeam(game, name) === team));
  return {
    home: find(game.homeTeam),
    draw: showDraw ? picks.find(({ token }) => isDrawToken(token)) : undefined,
    away: find(game.awayTeam),
  };
}
