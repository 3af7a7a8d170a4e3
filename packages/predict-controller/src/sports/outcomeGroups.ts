import type { PredictOutcome } from '../types/market';
import { isEsportsLeague, isLeagueOfMaps, isSoccerLeague } from './leagues';
import { isSpreadOutcomeType } from './marketTypes';

/** Markets of a game that are shown together. */
export type PredictOutcomeGroup = {
  key: string;
  /** Only set for groups within another. */
  title?: string;
  outcomes: PredictOutcome[];
  subgroups?: PredictOutcomeGroup[];
};

/** The group of all markets that belong to no other. */
export const DEFAULT_GROUP_KEY = 'game_lines';
const TEAM_TOTALS = 'soccer_team_totals';
const PLAYER_GOALS = 'soccer_player_goals';
export const GROUP_ORDER: readonly string[] = ['first_half', 'second_half', TEAM_TOTALS, PLAYER_GOALS];
const MOST_PLAYERS = 16;

/** Types about the whole match, even when their titles contain a number. */
const MATCH_TYPES = new Set(['moneyline', 'spreads', 'totals', 'map_handicap', 'game_handicap']);

const typeOf = ({ sportsMarketType }: PredictOutcome) => sportsMarketType?.toLowerCase() ?? '';

export const isEsportsRoundHandicapMarketType = (type: string) => /round.*handicap/.test(type);
export const isEsportsRoundOverUnderMarketType = (type: string) => /round.*(over_under|total)/.test(type);

/** Groups the markets of a game, in the order in which they are shown. */
export function buildOutcomeGroups(outcomes: readonly PredictOutcome[], league?: string): PredictOutcomeGroup[] {
  const groups = groupBy(outcomes, (outcome) => getEsportsGroupKey(outcome, league) ?? getGroupKey(outcome, league));
  return [...groups]
    .map(([key, members]) => ({ key, members, rank: getEsportsGroupSortRank(key) }))
    .sort(
      ({ rank: one }, { rank: other }) =>
        one.section - other.section ||
        one.index - other.index ||
        one.fallbackKey.localeCompare(other.fallbackKey, 'en-US'),
    )
    .map(({ key, members }) => {
      const subgroups = buildSubgroups(key, members);
      if (subgroups.length > 1 || GROUP_ORDER.includes(key)) return { key, outcomes: members, subgroups };
      return { key, outcomes: sortLineOutcomesForDisplay(members, typeOf(members[0]!)) };
    });
}

function getGroupKey(outcome: PredictOutcome, league: string | undefined): string {
  const type = typeOf(outcome);
  if (isSoccerLeague(league)) {
    if (type.includes('team_totals')) return TEAM_TOTALS;
    if (/player_goals|goalscorer/.test(type)) return PLAYER_GOALS;
  }
  return /^(first|second)_half/.exec(type)?.[0] ?? DEFAULT_GROUP_KEY;
}

function buildSubgroups(key: string, outcomes: readonly PredictOutcome[]): PredictOutcomeGroup[] {
  if (key === TEAM_TOTALS) return buildSoccerTeamTotalsSubgroups(outcomes);
  if (key === PLAYER_GOALS) return buildSoccerPlayerGoalsSubgroups(outcomes);
  return [...groupBy(outcomes, typeOf)].map(([type, members]) => ({
    key: type || 'other',
    outcomes: sortLineOutcomesForDisplay(members, type),
  }));
}

/** Keeps the outcomes with the given market types. A type of esports round market includes all similar ones. */
export function filterGroupableOutcomes(
  outcomes: readonly PredictOutcome[],
  marketTypes: readonly string[],
): PredictOutcome[] {
  const kinds = [isEsportsRoundHandicapMarketType, isEsportsRoundOverUnderMarketType].filter((is) =>
    marketTypes.some(is),
  );
  return outcomes.filter((outcome) => {
    const type = typeOf(outcome);
    return type !== '' && (marketTypes.includes(type) || kinds.some((is) => is(type)));
  });
}

/** "map_2" or "game_2" for a market about a part of an esports match. Undefined for other sports. */
export function getEsportsGroupKey(outcome: PredictOutcome, league: string | undefined): string | undefined {
  if (!isEsportsLeague(league)) return undefined;
  const type = typeOf(outcome);
  if (MATCH_TYPES.has(type)) return DEFAULT_GROUP_KEY;
  const number =
    /(?:map|game)_(\d+)/.exec(type)?.[1] ??
    /\b(?:map|game) ?#?(\d+)\b/i.exec(`${outcome.title} ${outcome.groupItemTitle}`)?.[1];
  if (!(Number(number) >= 1)) return DEFAULT_GROUP_KEY;
  return `${isLeagueOfMaps(league) ? 'map' : 'game'}_${Number(number)}`;
}

export function getEsportsGroupSortRank(key: string): { section: number; index: number; fallbackKey: string } {
  if (key === DEFAULT_GROUP_KEY) return { section: 0, index: 0, fallbackKey: key };
  const [, part, number] = /^(map|game)_(\d+)$/.exec(key) ?? [];
  if (part) return { section: part === 'map' ? 1 : 2, index: Number(number), fallbackKey: key };
  const index = GROUP_ORDER.indexOf(key);
  return index >= 0
    ? { section: 3, index, fallbackKey: key }
    : { section: 4, index: GROUP_ORDER.length, fallbackKey: key };
}

/** Sorts by line. Spreads start with the smallest handicap on the side of the first outcome. */
export function sortLineOutcomesForDisplay(outcomes: readonly PredictOutcome[], groupKey: string): PredictOutcome[] {
  const first = outcomes.find(({ line }) => line !== undefined);
  if (!first) return [...outcomes];
  const isSpread =
    isSpreadOutcomeType(groupKey) &&
    outcomes.every((outcome) => outcome.line === undefined || getDisplayedSpreadLine(outcome) !== undefined);
  if (!isSpread) return [...outcomes].sort((one, other) => (one.line ?? 0) - (other.line ?? 0));
  const direction = getDisplayedSpreadLine(first)! > 0 ? 1 : -1;
  const read = (outcome: PredictOutcome) => getDisplayedSpreadLine(outcome) ?? 0;
  return [...outcomes].sort((one, other) => direction * (read(one) - read(other)));
}

/** The handicap as the first button shows it: -3.5 in "BUF -3.5". */
export function getDisplayedSpreadLine({ tokens, groupItemTitle }: PredictOutcome): number | undefined {
  const line = [tokens[0]?.shortTitle, groupItemTitle]
    .map((text) => /([+-]\d+(?:\.\d+)?)\)?$/.exec(text?.trim() ?? '')?.[1])
    .find((found) => found !== undefined);
  return line === undefined ? undefined : Number(line);
}

export function buildSoccerTeamTotalsSubgroups(outcomes: readonly PredictOutcome[]): PredictOutcomeGroup[] {
  return [...groupBy(outcomes, getOutcomeSubject)].map(([subject, members], index) => ({
    key: `${TEAM_TOTALS}-${index}`,
    title: `${subject} Totals`,
    outcomes: sortLineOutcomesForDisplay(members, TEAM_TOTALS),
  }));
}

/** The players with the highest volume come first; the rest are left out after a limit. */
export function buildSoccerPlayerGoalsSubgroups(outcomes: readonly PredictOutcome[]): PredictOutcomeGroup[] {
  const weigh = (members: readonly PredictOutcome[]) =>
    members.reduce((sum, { volume, liquidity = 0 }) => sum + volume + liquidity, 0);
  return [...groupBy(outcomes, (outcome) => getPlayerGoalSubgroupKey(getPlayerGoalSubject(outcome)))]
    .map(([key, members]) => ({ key, title: getPlayerGoalSubject(members[0]!), members, weight: weigh(members) }))
    .sort((one, other) => other.weight - one.weight || one.title.localeCompare(other.title))
    .slice(0, MOST_PLAYERS)
    .map(({ key, title, members }) => ({ key, title, outcomes: sortLineOutcomesForDisplay(members, PLAYER_GOALS) }));
}

/** The team of a total: "Arsenal" in "Arsenal Team Total: O/U 1.5". */
const getOutcomeSubject = ({ groupItemTitle, title }: PredictOutcome) =>
  (groupItemTitle || title)
    .split(/:|\bO\/U\b/, 1)[0]!
    .replace(/\bteam totals?\b/i, '')
    .trim();

/** The player of a goals market: "Bukayo Saka" in "Bukayo Saka: 2+ goals". */
const getPlayerGoalSubject = ({ groupItemTitle, title }: PredictOutcome) =>
  (groupItemTitle || title).split(/:|\bO\/U\b|\b\d+\+|\banytime\b/i, 1)[0]!.trim();

const getPlayerGoalSubgroupKey = (player: string) =>
  `${PLAYER_GOALS}-${player.toLowerCase().replaceAll(/[^\p{L}\d]+/gu, '_')}`;

function groupBy<Item>(items: readonly Item[], read: (item: Item) => string): Map<string, Item[]> {
  const groups = new Map<string, Item[]>();
  for (const item of items) {
    const key = read(item);
    const group = groups.get(key);
    if (group) group.push(item);
    else groups.set(key, [item]);
  }
  return groups;
}
