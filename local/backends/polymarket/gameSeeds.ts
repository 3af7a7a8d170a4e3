/** `home` and `away` are abbreviations of the league; `homeChance` is the price of the home side. */
export type GameSeed = {
  /**
   * Digits only and unique: market ids append a two-digit count to it, and the event description
   * turns it into a number.
   */
  id: string;
  /**
   * Has to be a key of `leagues`, and both sides have to be keys of that league's teams, because
   * lookups assume a match.
   */
  league: string;
  home: string;
  away: string;
  /**
   * Between 0 and 1. The away side gets the rest, except in soccer, where a draw takes 0.25 first.
   */
  homeChance: number;
  volume: number;
  /** Negative for a game that has started. */
  startsInMinutes: number;
  /**
   * The score follows the order of the title, not that of `home` and `away`. In game 30101 the
   * title begins with the away side, so `48-55` means 48 for `nyk` and 55 for `bos`.
   */
  state?: { score: string; period: string; elapsed?: string; ended?: boolean; turn?: string };
};

const HOUR = 60;
const DAY = 24 * HOUR;

/**
 * Entries with a negative start carry a state and those still to come have none; keep the two in
 * step when adding games.
 */
export const gameSeeds: GameSeed[] = [
  game('30001', 'nfl', 'buf', 'kc', 0.56, 1_900_000, -95, {
    score: '14-17',
    period: 'Q3',
    elapsed: '08:42',
    turn: 'kc',
  }),
  game('30002', 'nfl', 'phi', 'dal', 0.68, 870_000, 5 * HOUR),
  game('30003', 'nfl', 'det', 'gb', 0.53, 640_000, DAY + 2 * HOUR),
  game('30004', 'nfl', 'gb', 'phi', 0.5, 420_000, -6 * HOUR, { score: '20-27', period: 'VFT', ended: true }),
  game('30101', 'nba', 'bos', 'nyk', 0.61, 730_000, -50, { score: '48-55', period: 'HT' }),
  game('30102', 'nba', 'okc', 'den', 0.66, 540_000, 3 * HOUR),
  game('30103', 'nba', 'lal', 'mia', 0.57, 380_000, DAY),
  game('30104', 'nba', 'mia', 'bos', 0.31, 290_000, -9 * HOUR, { score: '112-104', period: 'FT', ended: true }),
  game('30201', 'epl', 'ars', 'che', 0.55, 980_000, -40, { score: '1-0', period: '1H', elapsed: '38' }),
  game('30202', 'epl', 'liv', 'mun', 0.58, 610_000, 7 * HOUR),
  game('30203', 'epl', 'mci', 'tot', 0.64, 450_000, 2 * DAY),
  game('30204', 'epl', 'tot', 'ars', 0.24, 330_000, -DAY, { score: '1-1', period: 'FT', ended: true }),
  game('30301', 'fifwc', 'bra', 'fra', 0.36, 260_000, 3 * DAY),
  game('30302', 'fifwc', 'arg', 'ger', 0.44, 210_000, 4 * DAY),
  game('30401', 'atp', 'sinner', 'alcaraz', 0.51, 350_000, -100, { score: '6-4, 3-6, 2-1', period: 'S3' }),
  game('30402', 'atp', 'djokovi', 'zverev', 0.47, 140_000, 10 * HOUR),
  game('30403', 'atp', 'alcaraz', 'djokovi', 0.74, 115_000, -8 * HOUR, {
    score: '6-2, 7-5',
    period: 'FT',
    ended: true,
  }),
  game('30501', 'cs2', 'navi', 'faze', 0.54, 125_000, -70, { score: '000-000|1-0|Bo3', period: '2/3' }),
  game('30502', 'cs2', 'vit', 'spirit', 0.62, 98_000, 6 * HOUR),
  game('30601', 'lol', 't1', 'geng', 0.45, 175_000, 8 * HOUR),
  game('30602', 'lol', 'g2', 'fnc', 0.63, 66_000, -5 * HOUR, { score: '000-000|2-1|Bo3', period: '3/3', ended: true }),
];

function game(
  id: string,
  league: string,
  home: string,
  away: string,
  homeChance: number,
  volume: number,
  startsInMinutes: number,
  state?: GameSeed['state'],
): GameSeed {
  return { id, league, home, away, homeChance, volume, startsInMinutes, state };
}
