/*
 * Serves a predictions venue from data made up once, when the backend is created. For each
 * competition it builds a feed of games and a feed of season win totals, then indexes the same
 * event objects by ID, so a feed and a single lookup give equal answers. The endpoints close over
 * those maps and a status, and the scenarios choose between open, paused, empty and malformed
 * answers. Nothing changes the events afterwards.
 */
import { type Backend, notFound, type Respond, type Surroundings } from '../backend';
import { leagues } from '../polymarket/leagues';
import { endpoints } from '../route';

/** Prices and volumes are decimal texts, in dollars. */
export type NextEvent = {
  id: string;
  venueId: string;
  title: string;
  subtitle?: string;
  imageUrl?: string;
  volume: string;
  markets: NextMarket[];
  /**
   * Win totals belong to a competition but have no game.
   */
  sports?: { competition: { id: string; label: string }; game?: NextGame };
};

export type NextMarket = {
  id: string;
  label: string;
  status: 'open' | 'closed';
  /**
   * An outcome without `askPrice` can't be bought. In a game's first market the outcomes are the away and the home
   * side.
   */
  outcomes: { id: string; label: string; askPrice?: string }[];
};

export type NextGame = {
  status: 'scheduled' | 'in_progress' | 'final';
  startsAt: string;
  /**
   * Period and clock are given for a game in progress, and the score also for a final one. A
   * scheduled game has none of the three.
   */
  period?: string;
  clock?: string;
  score?: { away: number; home: number };
  awayTeam: NextTeam;
  homeTeam: NextTeam;
};

export type NextTeam = { id: string; name: string; abbreviation: string; logoUrl?: string; primaryColor?: string };

/** The last page has no `nextCursor`. */
export type NextFeedPage = { events: NextEvent[]; nextCursor?: string };
export type NextVenueStatus = { venueId: string; status: 'open' | 'paused' };

const VENUE = 'kalshi';
const PAGE = 4;
const HOUR_MS = 3_600_000;

/** Teams without a logo. */
const COLLEGES: Record<string, [name: string, color: string]> = {
  osu: ['Ohio State', '#bb0000'],
  mich: ['Michigan', '#00274c'],
  uga: ['Georgia', '#ba0c2f'],
  tex: ['Texas', '#bf5700'],
  ore: ['Oregon', '#154733'],
  ala: ['Alabama', '#9e1b32'],
};

/** The second predictions venue: its status, paged feeds and events. */
export function createPredictNext(world: Surroundings) {
  // Start times are counted from this one moment, so they stay the same between requests while the
  // world's clock moves on.
  const begun = world.now();
  const picturesUrl = `${world.worldUrl}/polymarket/pictures`;
  const competitions = [
    { id: 'nfl', label: 'NFL', teams: leagues.nfl!.teams, hasLogos: true },
    { id: 'ncaa', label: 'NCAAF', teams: COLLEGES, hasLogos: false },
  ];
  const feeds = new Map<string, NextEvent[]>();
  for (const competition of competitions) {
    const { id, label, hasLogos } = competition;
    const teams = Object.entries(competition.teams).map(([abbreviation, [name, primaryColor]]) => ({
      id: `${id}-${abbreviation}`,
      name,
      abbreviation: abbreviation.toUpperCase(),
      primaryColor,
      ...(hasLogos && { logoUrl: `${picturesUrl}/${id}-${abbreviation}.png` }),
    }));
    const common = { venueId: VENUE, sports: { competition: { id, label } } };
    const games = teams.flatMap((awayTeam, index) =>
      [1, 2].map((step) => {
        // Each team plays away against the next two in the list, wrapping round at the end: the
        // last of six, at index 5, visits those at 0 and 1. With three or more teams, no team
        // meets itself and no pairing repeats, which keeps the IDs unique.
        const homeTeam = teams[(index + step) % teams.length]!;
        return describeGame({ common, awayTeam, homeTeam, place: index * 2 + step - 1, begun });
      }),
    );
    feeds.set(`sports-football-${id}-games`, games);
    const totals = teams.map((team, index) => describeWinTotals({ common, team, index }));
    feeds.set(`sports-football-${id}-win-totals`, totals);
  }
  // The prefixes 'game-' and 'wins-' and the competition in the team ID keep events of different
  // feeds from overwriting one another here.
  const events = new Map([...feeds.values()].flat().map((event) => [event.id, event]));

  const answer = (status: NextVenueStatus['status']): Respond =>
    endpoints({
      'GET /v1/venues/:venue': ({ values: [venue] }) =>
        venue === VENUE ? { body: { venueId: VENUE, status } satisfies NextVenueStatus } : notFound,
      'GET /v1/venues/:venue/feeds/:feed': ({ values: [venue, feed = ''], query }) => {
        const all = feeds.get(feed);
        // The cursor is the ID of the last event already given, so the page starts just after it.
        // An unknown cursor gives -1 + 1 = 0, which the next line tells apart from a first page by
        // the cursor being present.
        const from = query.cursor ? (all?.findIndex(({ id }) => id === query.cursor) ?? -1) + 1 : 0;
        if (venue !== VENUE || !all || (query.cursor && from === 0)) return notFound;
        const page = all.slice(from, from + PAGE);
        // Twelve college games make pages from 0, 4 and 8. At 8 the sum 8 + 4 is no longer below
        // 12, so the last page gets no cursor, even though it is full.
        const nextCursor = from + PAGE < all.length ? page.at(-1)!.id : undefined;
        return { body: { events: page, nextCursor } satisfies NextFeedPage };
      },
      'GET /v1/venues/:venue/events/:id': ({ values: [venue, id = ''] }) => {
        const event = events.get(id);
        return venue === VENUE && event ? { body: event } : notFound;
      },
    });
  return {
    scenarios: {
      normal: answer('open'),
      /** Trading is paused. */
      paused: answer('paused'),
      // Empties just the feeds, whatever their name. The venue's status and its single events are
      // still answered as when open.
      empty: (request) => (request.path.includes('/feeds/') ? { body: { events: [] } } : answer('open')(request)),
      wrong: () => ({ body: { events: 'none', status: 7 } }),
    },
  } satisfies Backend;
}

type Common = Pick<NextEvent, 'venueId'> & { sports: { competition: { id: string; label: string } } };

function describeGame(given: {
  common: Common;
  awayTeam: NextTeam;
  homeTeam: NextTeam;
  place: number;
  begun: number;
}): NextEvent {
  const { common, awayTeam, homeTeam, place, begun } = given;
  const id = `game-${awayTeam.id}-${homeTeam.id}`;
  // The place decides the state: 0 is in progress, 1 is final, and later places fall off the list
  // and become scheduled. So a feed has one game of each of the first two kinds.
  const [status, state] = (
    [
      ['in_progress', { period: 'Q2', clock: '04:31', score: { away: 10, home: 14 } }],
      ['final', { score: { away: 24, home: 17 } }],
    ] as const
  )[place] ?? ['scheduled' as const, {}];
  // Gives 35 to 64 cents, so both sides stay well within a dollar. The home side costs 101 less
  // this: at place 2 the two are 0.49 and 0.52, one cent more than a dollar together.
  const away = 35 + ((place * 7) % 30);
  const sides = [
    { id: `${id}-away`, label: awayTeam.name, ...(status !== 'final' && { askPrice: toDollars(away) }) },
    { id: `${id}-home`, label: homeTeam.name, ...(status !== 'final' && { askPrice: toDollars(101 - away) }) },
  ];
  // A final game's market is closed, and its two sides above carry no price, which marks them as
  // impossible to buy.
  const marketStatus = status === 'final' ? 'closed' : 'open';
  // Games start five hours apart by place: place 2 starts five hours after the backend was
  // created, and place 3 ten hours after.
  const startsAt = new Date(begun + (place - 1) * 5 * HOUR_MS).toISOString();
  return {
    ...common,
    id,
    title: `${awayTeam.name} at ${homeTeam.name}`,
    volume: String(480_000 - place * 31_000),
    markets: [
      { id: `${id}-winner`, label: 'Winner', status: marketStatus, outcomes: sides },
      {
        id: `${id}-total`,
        label: 'Over 45.5 points',
        status: marketStatus,
        outcomes: [
          { id: `${id}-total-yes`, label: 'Yes', askPrice: '0.52' },
          { id: `${id}-total-no`, label: 'No', askPrice: '0.49' },
        ],
      },
    ],
    sports: { ...common.sports, game: { status, startsAt, ...state, awayTeam, homeTeam } },
  };
}

function describeWinTotals({ common, team, index }: { common: Common; team: NextTeam; index: number }): NextEvent {
  const id = `wins-${team.id}`;
  return {
    ...common,
    id,
    title: `${team.name}: wins this season`,
    subtitle: 'Regular season',
    ...(team.logoUrl && { imageUrl: team.logoUrl }),
    volume: String(90_000 - index * 9_500),
    markets: [7.5, 9.5, 11.5].map((line, step) => {
      // A higher line is less likely and so cheaper: the first team's Yes costs 82, 55 and 28
      // cents, and each later team's 2 cents less. The matching No is 101 less that, here 19, 46
      // and 73.
      const price = 82 - step * 27 - index * 2;
      return {
        id: `${id}-${line}`,
        label: `Over ${line}`,
        status: 'open',
        outcomes: [
          { id: `${id}-${line}-yes`, label: 'Yes', askPrice: toDollars(price) },
          { id: `${id}-${line}-no`, label: 'No', askPrice: toDollars(101 - price) },
        ],
      };
    }),
  };
}

/**
 * Two decimals are kept even for round prices, so 50 cents becomes '0.50'.
 */
const toDollars = (cents: number) => (cents / 100).toFixed(2);
