/*
 * Works out how a game is presented, which markets it offers and which outcome a final score
 * decides. Everything rests on one order of the two sides, set by the kind of league: titles,
 * outcome names, prices and score texts all use it. The market builder stores type, line and
 * threshold in each seed, and the winner lookup later reads these back, so the two have to change
 * together.
 */
import type { GameSeed } from './gameSeeds';
import { type League, leagues } from './leagues';
import type { MarketSeed } from './Market';

/** Whether titles, slugs and scores name the home side first: in soccer, tennis and esports. */
export function isHomeFirst({ kind }: League): boolean {
  return kind !== 'points';
}

/**
 * For `okc` at home to `den` the sides are `den`, `okc`, since leagues counted in points name the
 * away side first. The non-null assertions rely on seeds that name a known league and team.
 */
export function describeSides({ league: name, home, away }: GameSeed) {
  const league = leagues[name]!;
  const sides = isHomeFirst(league) ? [home, away] : [away, home];
  return {
    league,
    sides: sides as [string, string],
    names: sides.map((side) => league.teams[side]![0]) as [string, string],
  };
}

/** The markets of a game (`main`) and of its child event (`more`). */
export function listGameMarkets(seed: GameSeed, slug: string): { main: MarketSeed[]; more: MarketSeed[] } {
  const { league, sides, names } = describeSides(seed);
  // The seed holds the home side's price, so it is turned round when the away side comes first:
  // 0.61 for `bos` at home makes 0.39 for `nyk`.
  const firstChance = isHomeFirst(league) ? seed.homeChance : 1 - seed.homeChance;
  const title = names.join(' vs. ');
  // Shared by all calls of `market` below, so ids depend on the order of those calls. Inserting a
  // market in the middle renumbers the ones after it.
  let count = 0;
  const market = (more: Omit<MarketSeed, 'id' | 'slug' | 'volume'> & { step?: string }): MarketSeed => {
    // Without a step of its own, a market's slug ends in type and line, where each run of other
    // characters becomes one dash: `totals` with 2.5 gives `totals-2-5`. The step is taken out
    // here so that it doesn't end up in the seed.
    const { step = `${more.sportsMarketType}-${more.line ?? ''}`.replaceAll(/[^a-z\d]+/g, '-'), ...rest } = more;
    return { id: `${seed.id}${String(++count).padStart(2, '0')}`, slug: `${slug}-${step}`, volume: 0, ...rest };
  };
  const line = (type: string, label: string, value: number, outcomes: [string, string], price = 0.5) =>
    market({ question: `${title}: ${label}`, label, outcomes, price, sportsMarketType: type, line: value });

  if (league.kind === 'soccer') {
    const draw = 0.25;
    // With 0.55 for the first side the three prices are 0.55, 0.25 and 0.2. The floor keeps the
    // last one positive for a strong favourite; it applies once the first chance exceeds 0.7.
    const chances = [firstChance, draw, Math.max(0.05, 1 - firstChance - draw)];
    // Three separate markets, one per result. The index becomes the threshold, by which
    // `findWinner` tells them apart: 0 first side, 1 draw, 2 second side.
    const winners = [sides[0], 'draw', sides[1]].map((step, index) => {
      const label = step === 'draw' ? `Draw (${title})` : league.teams[step]![0];
      const question = step === 'draw' ? `Will ${title} end in a draw?` : `Will ${label} win?`;
      return market({
        question,
        label,
        price: chances[index]!,
        isNegRisk: true,
        threshold: index,
        sportsMarketType: 'moneyline',
        step,
      });
    });
    return {
      main: winners,
      more: [
        line('spreads', `${names[0]} (-1.5)`, -1.5, names, 0.28),
        line('totals', 'O/U 1.5', 1.5, ['Over', 'Under'], 0.74),
        line('totals', 'O/U 2.5', 2.5, ['Over', 'Under'], 0.52),
        market({
          question: `${title}: Both Teams to Score`,
          label: 'Both Teams to Score',
          price: 0.56,
          sportsMarketType: 'both_teams_to_score',
        }),
      ],
    };
  }

  // One market with both sides as outcomes. It has no threshold, which is how `findWinner` tells
  // it from a soccer market of the same type.
  const winner = market({
    question: title,
    outcomes: names,
    price: firstChance,
    sportsMarketType: 'moneyline',
    step: 'winner',
  });
  if (league.kind === 'esports') {
    const maps = [1, 2].map((map) =>
      market({
        question: `${title}: Map ${map} Winner`,
        label: `Map ${map} Winner`,
        outcomes: names,
        price: firstChance,
        sportsMarketType: 'child_moneyline',
        step: `map-${map}`,
      }),
    );
    return { main: [winner], more: [...maps, line('totals', 'Maps O/U 2.5', 2.5, ['Over', 'Under'])] };
  }
  if (league.kind === 'tennis') {
    const more = [line('tennis_match_totals', 'Match O/U 22.5', 22.5, ['Over', 'Under'])];
    return { main: [winner], more };
  }
  const total = seed.league === 'nba' ? 224.5 : 46.5;
  // Only leagues counted in points get this far, and they name the home side second.
  const home = names[1];
  // The spread lists the home side first, against the order of the title, because its line belongs
  // to the first outcome. The quarter added to half the total keeps the line between whole
  // numbers: 224.5 gives 112.5 and 46.5 gives 23.5.
  return {
    main: [winner, line('spreads', `Spread: ${home} (-3.5)`, -3.5, [home, names[0]]), ...totalsOf(total)],
    more: [
      market({
        question: `${title}: 1H Moneyline`,
        label: '1H Moneyline',
        outcomes: names,
        price: firstChance,
        sportsMarketType: 'first_half_moneyline',
      }),
      line('first_half_totals', `1H O/U ${total / 2 + 0.25}`, total / 2 + 0.25, ['Over', 'Under']),
    ],
  };

  // For 46.5 this offers 43.5 at 0.59 and 46.5 at 0.5; the lower line is easier to exceed, so
  // "Over" costs more.
  function totalsOf(middle: number) {
    return [middle - 3, middle].map((value, index) =>
      line('totals', `O/U ${value}`, value, ['Over', 'Under'], index === 0 ? 0.59 : 0.5),
    );
  }
}

/** Reads points, goals, sets or maps of both sides, in the order of the text. */
export function readScore({ kind }: League, score: string): [number, number] {
  if (kind === 'tennis') {
    // Counts sets by who is ahead in each, including one still being played: `6-4, 3-6, 2-1` gives
    // 2 and 1.
    const sets = score.split(',').map((set) => set.split('-').map(Number) as [number, number]);
    return [sets.filter(([one, other]) => one > other).length, sets.filter(([one, other]) => one < other).length];
  }
  // Esports texts hold the maps in their second part, so `000-000|2-1|Bo3` gives 2 and 1. Without
  // that part the result is 0 and 0.
  const pair = kind === 'esports' ? score.split('|')[1] : score;
  return (pair ?? '0-0').split('-').map(Number) as [number, number];
}

/** The outcome that a final score decides; undefined for markets that need more than the score. */
export function findWinner(seed: GameSeed, market: MarketSeed, score: string): 0 | 1 | undefined {
  const { league } = describeSides(seed);
  const [first, second] = readScore(league, score);
  const { sportsMarketType, line = 0, threshold } = market;
  // Matches this type alone; totals of a half or of a tennis match have other types and end up
  // undefined, as the score doesn't settle them.
  if (sportsMarketType === 'totals') return first + second > line ? 0 : 1;
  if (sportsMarketType === 'spreads') {
    // The lead is that of the side named in the first outcome, which may be second in the score.
    // With `112-104` for `bos` against `mia` at home, `mia` leads by -8; with the line of -3.5
    // that is -11.5, so outcome 1 wins.
    const lead = market.outcomes?.[0] === describeSides(seed).names[0] ? first - second : second - first;
    return lead + line > 0 ? 0 : 1;
  }
  if (sportsMarketType !== 'moneyline') return undefined;
  if (threshold === undefined) return first > second ? 0 : 1;
  // The threshold picks one of three tests. At 1-1 the draw market resolves to outcome 0 and the
  // two team markets to outcome 1.
  return [first > second, first === second, first < second][threshold] ? 0 : 1;
}
