import type { RawEvent } from '../polymarket/rawEvents';
import type { PredictGame, PredictGameScore, PredictGameStatus, TeamLookup } from '../types/game';
import type { PredictOutcome, PredictOutcomeToken } from '../types/market';
import {
  getPolymarketTeamLeague,
  isAwayFirst,
  isEsportsLeague,
  isTennisLeague,
  leagues,
  WORLD_CUP_LEAGUE,
} from './leagues';
import { isTeamToAdvanceMarketType } from './marketTypes';
import { getTokenImage } from './teamNames';

const ENDED_PERIODS = new Set(['FT', 'VFT', 'FINAL', 'F/OT', 'POST']);
const PRE_GAME_PERIODS = new Set(['NS', 'PRE', 'TBD', 'SCHEDULED']);

type GameState = Pick<RawEvent, 'score' | 'period' | 'elapsed' | 'live' | 'ended'> & { closed?: boolean };

/** The league of an event that is a game. With extended leagues, events related to a game count too. */
export function getEventLeague(event: RawEvent, extendedLeagues: readonly string[] = []): string | null {
  if (!event.tags.some(({ slug }) => slug === 'games')) return null;
  for (const [league, { tagSlug = league }] of Object.entries(leagues)) {
    const hasItsTeams = event.teams.some((team) => team.league?.toLowerCase() === getPolymarketTeamLeague(league));
    const belongs =
      hasItsTeams ||
      event.tags.some(({ slug }) => slug === tagSlug) ||
      event.series.some(({ slug }) => slug === league || slug === tagSlug);
    if (belongs && readGameSlug(event.slug, league)?.rest === '') return league;
    if (hasItsTeams && event.slug.startsWith(`${league}-`) && extendedLeagues.includes(league)) return league;
  }
  return null;
}

export function isLiveSportsEvent(
  event: RawEvent,
  liveLeagues: readonly string[],
  extendedLeagues: readonly string[],
): boolean {
  const league = getEventLeague(event, extendedLeagues);
  return league !== null && liveLeagues.includes(league);
}

export function getGameStatus({ score = '', period = '', elapsed, live, ended, closed }: GameState): PredictGameStatus {
  const code = period.toUpperCase();
  if (ended || closed || ENDED_PERIODS.has(code)) return 'ended';
  if (live) return 'ongoing';
  const esports = readEsportsScore(score);
  if (esports && [...esports.map, ...esports.series].every((points) => points === 0) && /^0\/\d+$/.test(code)) {
    return 'scheduled';
  }
  return (score !== '' && score !== '0-0') || hasClock({ elapsed, period }) ? 'ongoing' : 'scheduled';
}

const hasClock = ({ elapsed, period = '' }: GameState) =>
  Boolean(elapsed) || (period !== '' && !PRE_GAME_PERIODS.has(period.toUpperCase()));

/** Before a game, the venue's "0-0" is no score. Once it has begun, it means that nobody has scored yet. */
export function readGameScore(state: GameState, league: string): PredictGameScore | null {
  const { score, live } = state;
  return score === '0-0' && (live || hasClock(state)) ? { away: 0, home: 0, raw: score } : parseScore(score, league);
}

export function parseScore(score: string | undefined | null, league: string): PredictGameScore | null {
  if (!score || score === '0-0') return null;
  if (isTennisLeague(league)) return parseTennisSetsWonScore(score);
  const pair = isEsportsLeague(league) ? readEsportsScore(score)?.series : readPair(score);
  if (!pair) return null;
  const [first, second] = pair;
  return isAwayFirst(league) ? { away: first, home: second, raw: score } : { away: second, home: first, raw: score };
}

/** Counts the sets that are finished. */
export function parseTennisSetsWonScore(score: string): PredictGameScore | null {
  const sets = score
    .split(',')
    .map((set) => readPair(set.replace(/\(\d+\)/g, '')))
    .filter((set) => set !== undefined);
  if (sets.length === 0) return null;
  const won = (isWon: (one: number, other: number) => boolean) =>
    sets.filter(([one, other]) => isCompletedSet(one, other) && isWon(one, other)).length;
  return { away: won((one, other) => other > one), home: won((one, other) => one > other), raw: score };
}

export function buildGameData(event: RawEvent, league: string, teamLookup: TeamLookup): PredictGame | null {
  const sides = readGameSlug(event.slug, league);
  if (!event.gameId || !sides) return null;
  const findTeam = (abbreviation: string) =>
    teamLookup(league, abbreviation) ??
    event.teams.find((team) => team.abbreviation.toLowerCase() === abbreviation.toLowerCase());
  const [awayTeam, homeTeam] = [findTeam(sides.away), findTeam(sides.home)];
  if (!awayTeam || !homeTeam) return null;
  return {
    id: event.gameId,
    startTime: event.startTime ?? event.endDate ?? `${sides.date}T00:00:00Z`,
    endTime: event.finishedTimestamp,
    status: getGameStatus(event),
    league,
    elapsed: event.elapsed || null,
    period: event.period || null,
    score: readGameScore(event, league),
    homeTeam,
    awayTeam,
  };
}

/** The teams named in events, by league. */
export function extractNeededTeamsFromEvents(
  events: readonly RawEvent[],
  wantedLeagues: readonly string[],
): Map<string, string[]> {
  const needed = new Map<string, string[]>();
  for (const event of events) {
    const league = getEventLeague(event);
    const sides = league !== null && wantedLeagues.includes(league) ? readGameSlug(event.slug, league) : undefined;
    if (!league || !sides) continue;
    needed.set(league, [...new Set([...(needed.get(league) ?? []), sides.away, sides.home])]);
  }
  return needed;
}

const PERIOD_TEXTS: Readonly<Record<string, string>> = {
  HT: 'Halftime',
  OT: 'Overtime',
  FT: 'Final',
  VFT: 'Final',
  '1H': '1st Half',
  '2H': '2nd Half',
  ET: 'Extra Time',
  PK: 'Penalties',
};

export function formatPeriodDisplay(period: string): string {
  const code = period.trim().toUpperCase();
  return Object.hasOwn(PERIOD_TEXTS, code) ? PERIOD_TEXTS[code]! : period;
}

export function getBuyOutcomeImage({
  outcome,
  outcomeToken,
  game,
}: {
  outcome: PredictOutcome;
  outcomeToken: PredictOutcomeToken;
  game?: PredictGame;
}): string | undefined {
  const { sportsMarketType, image } = outcome;
  if (game?.league !== WORLD_CUP_LEAGUE || !isTeamToAdvanceMarketType(sportsMarketType)) return image;
  return outcomeToken.image ?? getTokenImage({ sportsMarketType, tokenTitle: outcomeToken.title, game }) ?? image;
}

/** Parses "nfl-kc-buf-2026-12-27"; events related to a game have a suffix after the date. */
function readGameSlug(slug: string, league: string) {
  if (!slug.startsWith(`${league}-`)) return undefined;
  const match = /^([a-z\d]+)-([a-z\d]+)-(\d{4}-\d{2}-\d{2})(|-.+)$/i.exec(slug.slice(league.length + 1));
  if (!match) return undefined;
  const [, first, second, date, rest] = match as unknown as [string, string, string, string, string];
  return isAwayFirst(league) ? { away: first, home: second, date, rest } : { away: second, home: first, date, rest };
}

function readPair(text: string): [number, number] | undefined {
  const match = /^\s*(\d{1,4})\s*-\s*(\d{1,4})\s*$/.exec(text);
  return match ? [Number(match[1]), Number(match[2])] : undefined;
}

/** Parses "000-000|1-0|Bo3": the score of the current map, the maps won, and how many are played. */
function readEsportsScore(score: string) {
  const [map = '', series = ''] = score.split('|');
  const [mapScore, seriesScore] = [readPair(map), readPair(series)];
  return mapScore && seriesScore && { map: mapScore, series: seriesScore };
}

const isCompletedSet = (one: number, other: number) =>
  Math.max(one, other) >= 6 && (Math.abs(one - other) >= 2 || Math.max(one, other) === 7);
