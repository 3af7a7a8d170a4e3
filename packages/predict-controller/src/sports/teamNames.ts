import type { PredictGame, PredictSportTeam } from '../types/game';

/** Finds a game's team by its name, alias or abbreviation. */
export function findTeam(game: PredictGame | undefined | null, text: string | undefined): PredictSportTeam | undefined {
  const wanted = text?.trim().toLowerCase();
  if (!game || !wanted) return undefined;
  return [game.awayTeam, game.homeTeam].find(({ name, alias, abbreviation }) =>
    [name, alias, abbreviation].some((one) => one?.toLowerCase() === wanted),
  );
}

/** The logo of the team that a token of a sports market stands for. */
export function getTokenImage({
  sportsMarketType,
  tokenTitle,
  game,
}: {
  sportsMarketType?: string;
  tokenTitle: string;
  game?: PredictGame | null;
}): string | undefined {
  return sportsMarketType ? findTeam(game, tokenTitle)?.logo : undefined;
}
