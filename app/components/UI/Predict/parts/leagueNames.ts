/** Names that are the same in every language. */
export const LEAGUE_DISPLAY_NAMES: Readonly<Record<string, string>> = {
  nfl: 'NFL',
  nba: 'NBA',
  ucl: 'UCL',
  epl: 'Premier League',
  lal: 'La Liga',
  bun: 'Bundesliga',
  sea: 'Serie A',
  fl1: 'Ligue 1',
  mls: 'MLS',
  fifwc: 'FIFA World Cup',
  atp: 'ATP',
  wta: 'WTA',
  cs2: 'Counter-Strike 2',
  val: 'Valorant',
  lol: 'League of Legends',
  dota2: 'Dota 2',
};

/**
 * The lookup is case-sensitive, so 'epl' gives 'Premier League' but 'EPL' stays 'EPL'. The own-key
 * check keeps inherited names such as 'constructor' from returning a function.
 */
export const getLeagueName = (league: string) =>
  Object.hasOwn(LEAGUE_DISPLAY_NAMES, league) ? LEAGUE_DISPLAY_NAMES[league]! : league.toUpperCase();
