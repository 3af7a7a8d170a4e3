/** All leagues, by the name that `/teams` uses. */
export const leagues: Readonly<Record<string, League>> = {
  nfl: {
    kind: 'points',
    tags: ['nfl', 'football'],
    teams: {
      kc: ['Chiefs', '#e31837'],
      buf: ['Bills', '#00338d'],
      phi: ['Eagles', '#004c54'],
      dal: ['Cowboys', '#003594'],
      det: ['Lions', '#0076b6'],
      gb: ['Packers', '#203731'],
    },
  },
  nba: {
    kind: 'points',
    tags: ['nba', 'basketball'],
    teams: {
      bos: ['Celtics', '#007a33'],
      lal: ['Lakers', '#552583'],
      okc: ['Thunder', '#007ac1'],
      nyk: ['Knicks', '#f58426'],
      den: ['Nuggets', '#0e2240'],
      mia: ['Heat', '#98002e'],
    },
  },
  epl: {
    kind: 'soccer',
    tags: ['epl', 'soccer'],
    teams: {
      ars: ['Arsenal', '#ef0107'],
      che: ['Chelsea', '#034694'],
      liv: ['Liverpool', '#c8102e'],
      mun: ['Manchester United', '#da291c'],
      mci: ['Manchester City', '#6cabdd'],
      tot: ['Tottenham', '#132257'],
    },
  },
  fifwc: {
    kind: 'soccer',
    tags: ['fifa-world-cup', 'soccer'],
    teams: {
      bra: ['Brazil', '#009c3b'],
      fra: ['France', '#002654'],
      arg: ['Argentina', '#75aadb'],
      ger: ['Germany', '#000000'],
    },
  },
  atp: {
    kind: 'tennis',
    tags: ['atp', 'tennis'],
    teams: {
      sinner: ['Jannik Sinner', '#d35400'],
      alcaraz: ['Carlos Alcaraz', '#c0392b'],
      djokovi: ['Novak Djokovic', '#1f618d'],
      zverev: ['Alexander Zverev', '#b7950b'],
    },
  },
  cs2: {
    kind: 'esports',
    tags: ['counter-strike-2', 'esports'],
    teams: {
      navi: ['Natus Vincere', '#f4d000'],
      faze: ['FaZe', '#e43d30'],
      vit: ['Vitality', '#c9b037'],
      spirit: ['Spirit', '#5a6b7b'],
    },
  },
  lol: {
    kind: 'esports',
    tags: ['league-of-legends', 'esports'],
    teams: {
      t1: ['T1', '#e2012d'],
      geng: ['Gen.G', '#aa8a00'],
      g2: ['G2 Esports', '#444444'],
      fnc: ['Fnatic', '#ff5900'],
    },
  },
};

/** Soccer games have three markets, one of them for a draw. */
export type League = {
  kind: 'points' | 'soccer' | 'tennis' | 'esports';
  tags: string[];
  /**
   * Each key doubles as the team's abbreviation and as part of its logo path, so `kc` under `nfl`
   * gives `nfl-kc.png`. Renaming a key therefore changes both the `/teams` filter value and the
   * picture that is requested.
   */
  teams: Record<string, [name: string, color: string]>;
};

/** A team in the format of `/teams` and of a game's events. */
export type GammaTeam = {
  /**
   * Built from the league's place and the team's index, both counted from zero: `lal` is index 1
   * in the second league, so 100 * 2 + 1 = 201. Ids stay unique while no league has more than 100
   * teams.
   */
  id: number;
  name: string;
  league: string;
  /**
   * Derived from the index alone: the first team gets "9-2", the second "8-3". The left number
   * would turn negative from the eleventh team of a league.
   */
  record: string;
  logo: string;
  abbreviation: string;
  alias: string;
  color: string;
};

/**
 * Flattens the nested table into one list, league by league. Ids and records follow from the order
 * of the keys, so inserting a league or team ahead of others changes the values of those behind
 * it; append new ones instead.
 */
export function listTeams(picturesUrl: string): GammaTeam[] {
  return Object.entries(leagues).flatMap(([league, { teams }], place) =>
    Object.entries(teams).map(([abbreviation, [name, color]], index) => ({
      id: 100 * (place + 1) + index,
      name,
      league,
      record: `${9 - index}-${index + 2}`,
      logo: `${picturesUrl}/${league}-${abbreviation}.png`,
      abbreviation,
      alias: name,
      color,
    })),
  );
}
