import type { PredictGame } from '../types/game';
import type { PredictOutcome, PredictOutcomeToken } from '../types/market';
import { getPrimarySportsCardOutcomes } from './getPrimarySportsCardOutcomes';
import { isAwayFirst, isDrawCapableLeague } from './leagues';
import { isMoneylineMarketType } from './marketTypes';
import { findTeam } from './teamNames';

/** A token with its outcome. */
export type PredictPick = { token: PredictOutcomeToken; outcome: PredictOutcome };
export type SportCardPicks = { home?: PredictPick; draw?: PredictPick; away?: PredictPick };

export const isDrawToken = ({ title }: PredictOutcomeToken) => title.trim().toLowerCase() === 'draw';

export const isDrawCapableMarket = (game: PredictGame, outcomes: readonly PredictOutcome[]) =>
  isDrawCapableLeague(game.league) && outcomes.some(({ tokens }) => tokens.some(isDrawToken));

/** The order in which a league names its teams. */
export const getLeagueTeamOrder = (league: string): 'home-away' | 'away-home' =>
  isAwayFirst(league) ? 'away-home' : 'home-away';

/** The token that each button of a game's card buys. A team without a token of its own has none. */
export function resolvePredictSportCardButtons({
  outcomes,
  game,
  showDraw,
}: {
  outcomes: PredictOutcome[];
  game: PredictGame;
  showDraw: boolean;
}): SportCardPicks {
  // The button only names the team, so it must bet on who wins, not on winning by two goals.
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
