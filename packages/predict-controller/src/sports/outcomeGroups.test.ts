import { expect, it } from 'vitest';
import type { PredictOutcome } from '../types/market';
import { buildOutcomeGroups, filterGroupableOutcomes } from './outcomeGroups';

const outcome = (sportsMarketType: string, groupItemTitle: string, more: Partial<PredictOutcome> = {}) =>
  ({
    title: '',
    tokens: [],
    volume: 0,
    liquidity: 0,
    sportsMarketType,
    groupItemTitle,
    ...more,
  }) as unknown as PredictOutcome;

const summarize = (outcomes: PredictOutcome[], league: string) =>
  buildOutcomeGroups(outcomes, league).map(({ key, outcomes: members, subgroups }) => [
    key,
    subgroups
      ? subgroups.map((group) => [group.title ?? group.key, group.outcomes.map(({ groupItemTitle }) => groupItemTitle)])
      : members.map(({ groupItemTitle }) => groupItemTitle),
  ]);

it.each([
  {
    league: 'cs2',
    outcomes: [
      outcome('child_moneyline', 'Map 10 Winner'),
      outcome('kills_map_2', 'Kills'),
      outcome('child_moneyline', 'Map 0 Winner'),
      outcome('moneyline', 'Game 7'),
    ],
    groups: [
      [
        'game_lines',
        [
          ['child_moneyline', ['Map 0 Winner']],
          ['moneyline', ['Game 7']],
        ],
      ],
      ['map_2', ['Kills']],
      ['map_10', ['Map 10 Winner']],
    ],
  },
  { league: 'lol', outcomes: [outcome('child_moneyline', 'Map 1 Winner')], groups: [['game_1', ['Map 1 Winner']]] },
  {
    league: 'nfl',
    outcomes: [
      outcome('first_half_totals', '1H O/U 23.5', { line: 23.5 }),
      ...[-1.5, -0.5, -2.5].map((line) => outcome('spreads', `Bills (${line})`, { line })),
      ...[2.5, 0.5, 1.5].map((line) => outcome('totals', `O/U ${line}`, { line })),
    ],
    groups: [
      [
        'game_lines',
        [
          ['spreads', ['Bills (-0.5)', 'Bills (-1.5)', 'Bills (-2.5)']],
          ['totals', ['O/U 0.5', 'O/U 1.5', 'O/U 2.5']],
        ],
      ],
      ['first_half', [['first_half_totals', ['1H O/U 23.5']]]],
    ],
  },
  {
    league: 'epl',
    outcomes: [
      outcome('soccer_player_goals', 'Saka: 2+ goals', { line: 2 }),
      outcome('soccer_player_goals', 'Palmer: 1+ goals', { line: 1, volume: 900 }),
      outcome('soccer_player_goals', 'Saka: 1+ goals', { line: 1, liquidity: 100 }),
      outcome('soccer_team_totals', 'Arsenal O/U 1.5', { line: 1.5 }),
      outcome('soccer_team_totals', 'Chelsea O/U 0.5', { line: 0.5 }),
      outcome('soccer_team_totals', 'Arsenal O/U 0.5', { line: 0.5 }),
    ],
    groups: [
      [
        'soccer_team_totals',
        [
          ['Arsenal Totals', ['Arsenal O/U 0.5', 'Arsenal O/U 1.5']],
          ['Chelsea Totals', ['Chelsea O/U 0.5']],
        ],
      ],
      [
        'soccer_player_goals',
        [
          ['Palmer', ['Palmer: 1+ goals']],
          ['Saka', ['Saka: 1+ goals', 'Saka: 2+ goals']],
        ],
      ],
    ],
  },
])('groups the markets of a game of $league', ({ league, outcomes, groups }) => {
  expect(summarize(outcomes, league)).toEqual(groups);
});

it('a type of round market includes all similar ones, and types that were not asked for are left out', () => {
  const outcomes = ['MoneyLine', 'round_handicap_map_1', 'round_over_under_map_1', 'totals'].map((type) =>
    outcome(type, type),
  );
  const types = ['moneyline', 'round_handicap_match'];
  expect(filterGroupableOutcomes(outcomes, types).map(({ groupItemTitle }) => groupItemTitle)).toEqual([
    'MoneyLine',
    'round_handicap_map_1',
  ]);
});
