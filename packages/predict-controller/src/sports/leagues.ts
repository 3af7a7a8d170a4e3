export type LeagueKind = 'points' | 'soccer' | 'tennis' | 'maps' | 'games';

export type League = {
  kind: LeagueKind;
  /** The tag of the league's events, if it differs from its id. */
  tagSlug?: string;
  /** The league's name in the venue's list of teams, if it differs from its id. */
  teamLeague?: string;
};

export const WORLD_CUP_LEAGUE = 'fifwc';

/** In order of priority: the first league that matches an event is used. */
export const leagues: Readonly<Record<string, League>> = {
  nfl: { kind: 'points' },
  nba: { kind: 'points' },
  [WORLD_CUP_LEAGUE]: { kind: 'soccer', tagSlug: 'fifa-world-cup' },
  epl: { kind: 'soccer' },
  lal: { kind: 'soccer', tagSlug: 'la-liga' },
  bun: { kind: 'soccer', tagSlug: 'bundesliga' },
  sea: { kind: 'soccer', tagSlug: 'serie-a' },
  fl1: { kind: 'soccer', tagSlug: 'ligue-1' },
  ucl: { kind: 'soccer' },
  mls: { kind: 'soccer' },
  atp: { kind: 'tennis' },
  wta: { kind: 'tennis' },
  cs2: { kind: 'maps', tagSlug: 'counter-strike-2' },
  val: { kind: 'maps', tagSlug: 'valorant' },
  lol: { kind: 'games', tagSlug: 'league-of-legends' },
  dota2: { kind: 'games', tagSlug: 'dota-2' },
};

const kindOf = (league: string | undefined) =>
  league !== undefined && Object.hasOwn(leagues, league) ? leagues[league]!.kind : undefined;

export const isSoccerLeague = (league: string | undefined) => kindOf(league) === 'soccer';
export const isTennisLeague = (league: string | undefined) => kindOf(league) === 'tennis';
export const isLeagueOfMaps = (league: string | undefined) => kindOf(league) === 'maps';
export const isLeagueOfGames = (league: string | undefined) => kindOf(league) === 'games';
export const isEsportsLeague = (league: string | undefined) => isLeagueOfMaps(league) || isLeagueOfGames(league);
/** Leagues that count points name the away team first, in slugs and in scores. */
export const isAwayFirst = (league: string | undefined) => kindOf(league) === 'points';

export const getPolymarketTeamLeague = (league: string): string =>
  (Object.hasOwn(leagues, league) && leagues[league]!.teamLeague) || league;

export function getPredictSportsLeagueFromTeamApi(teamLeague: string): string | undefined {
  const wanted = teamLeague.toLowerCase();
  return Object.keys(leagues).find((league) => getPolymarketTeamLeague(league).toLowerCase() === wanted);
}

export const SUPPORTED_SPORTS_LEAGUES: readonly string[] = Object.keys(leagues);
/** A game can end in a draw, which is then an outcome of its own. */
export const isDrawCapableLeague = isSoccerLeague;
