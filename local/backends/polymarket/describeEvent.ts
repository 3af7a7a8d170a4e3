/*
 * Turns the venue's events and markets into the JSON shapes of the market-data service. An event
 * is described together with its markets, its tags, and either its coin series or its league
 * posing as a series; games also get their score and teams. Prices are divided by `DOLLAR` on the
 * way out, and times become ISO text. Nothing here changes the venue, so each call reflects the
 * state at that moment.
 */
import { describeSides } from './games';
import { type GammaTeam, listTeams } from './leagues';
import { DOLLAR, type Market } from './Market';
import { isClosed, type VenueEvent } from './Venue';

/** An event as the market-data service describes it. Only games have the fields from `gameId` on. */
export type GammaEvent = {
  id: string;
  ticker: string;
  slug: string;
  title: string;
  description: string;
  image: string;
  icon: string;
  active: boolean;
  closed: boolean;
  archived: boolean;
  startDate: string;
  endDate: string;
  startTime?: string;
  volume: number;
  volume24hr: number;
  liquidity: number;
  negRisk: boolean;
  sortBy?: string;
  /**
   * A number here, although `id` is text; `describeEvent` converts it.
   */
  parentEventId?: number;
  tags: GammaTag[];
  series: { id: string; slug: string; title: string; recurrence: string }[];
  markets: GammaMarket[];
  gameId?: number;
  /** The first number belongs to the side that the title begins with. */
  score?: string;
  period?: string;
  elapsed?: string;
  live?: boolean;
  ended?: boolean;
  finishedTimestamp?: string;
  teams?: GammaTeam[];
};

export type GammaTag = { id: string; label: string; slug: string; activeEventsCount?: number };

export type GammaMarket = {
  id: string;
  question: string;
  conditionId: string;
  slug: string;
  description: string;
  image: string;
  icon: string;
  startDate: string;
  endDate: string;
  /** `outcomes`, `outcomePrices` and `clobTokenIds` are lists, written as JSON text. */
  outcomes: string;
  outcomePrices: string;
  clobTokenIds: string;
  active: boolean;
  closed: boolean;
  acceptingOrders: boolean;
  /**
   * Volume and liquidity are each sent twice, as text and as a number, and the two have to agree.
   */
  volume: string;
  volumeNum: number;
  liquidity: string;
  liquidityNum: number;
  groupItemTitle?: string;
  groupItemThreshold?: string;
  sportsMarketType?: string;
  line?: number;
  negRisk: boolean;
  orderPriceMinTickSize: number;
  orderMinSize: number;
  bestBid: number;
  bestAsk: number;
  lastTradePrice: number;
  resolvedBy: string;
  umaResolutionStatus?: 'resolved';
};

const RESOLVER = '0x65070BE91477460D8A7AeEb94ef92fe056C2f2A7';

export function describeEvent(event: VenueEvent, picturesUrl: string): GammaEvent {
  const { game, series } = event;
  // A child event shows its parent's picture and a series event its coin's; the rest use their own
  // id.
  const picture = `${picturesUrl}/${event.parentId ?? series?.coin ?? event.id}.png`;
  const closed = isClosed(event);
  const markets = event.markets.map((market) => describeMarket({ market, event, picturesUrl }));
  // Undefined for events without a game. The sides are looked up in this list by abbreviation,
  // which is why it is narrowed to one league first: two leagues may use the same letters.
  const teams = game && listTeams(picturesUrl).filter(({ league }) => league === game.seed.league);
  // Spreading `false` or `undefined` adds no key, so optional fields are left out rather than sent
  // empty. `event.volume` is the daily figure and the total is four times that: 1,000 a day gives
  // 4,000. A game's number is its seed id plus a million, 30001 becoming 1030001, so seed ids have
  // to be numeric. Its teams follow the order of `describeSides`, the same as the title and the
  // score.
  return {
    id: event.id,
    ticker: event.slug,
    slug: event.slug,
    title: event.title,
    description: event.description,
    image: picture,
    icon: picture,
    active: true,
    closed,
    archived: false,
    startDate: toIso(event.startedAt),
    endDate: toIso(event.endsAt),
    ...(event.beginsAt !== undefined && { startTime: toIso(event.beginsAt) }),
    volume: event.volume * 4,
    volume24hr: event.volume,
    liquidity: liquidityOf(event),
    negRisk: event.markets.some(({ isNegRisk }) => isNegRisk),
    ...(event.sortBy && { sortBy: event.sortBy }),
    ...(event.parentId && { parentEventId: Number(event.parentId) }),
    tags: event.tags.map(describeTag),
    series: series
      ? [{ id: series.id, slug: series.slug, title: series.title, recurrence: series.recurrence }]
      : game
        ? [
            {
              id: `1${describeTag(game.seed.league).id}`,
              slug: game.seed.league,
              title: game.seed.league.toUpperCase(),
              recurrence: 'daily',
            },
          ]
        : [],
    markets,
    ...(game && {
      gameId: Number(game.seed.id) + 1_000_000,
      score: game.state.score,
      period: game.state.period,
      elapsed: game.state.elapsed,
      live: game.state.live,
      ended: game.state.ended,
      ...(game.state.endedAt && { finishedTimestamp: toIso(game.state.endedAt) }),
      teams: describeSides(game.seed).sides.map((side) => teams!.find(({ abbreviation }) => abbreviation === side)!),
    }),
  };
}

function describeMarket(given: { market: Market; event: VenueEvent; picturesUrl: string }): GammaMarket {
  const { market, event, picturesUrl } = given;
  const { seed, winner } = market;
  // Unlike the event's picture, a game's markets all use that of the league, and a market outside
  // games and series uses its own id.
  const picture = `${picturesUrl}/${event.game ? event.game.seed.league : (event.series?.coin ?? seed.id)}.png`;
  const liquidity = sharesOf(market);
  // `closed` and `acceptingOrders` both follow from whether there is a winner. The winner may be
  // 0, so it is compared with undefined and not tested for truth; labels, thresholds and lines are
  // treated likewise, since the first threshold is 0. Best bid, best ask and last price concern
  // outcome 0. The first offer of each side is taken as the best one, and an empty side reads as
  // 0.
  return {
    id: seed.id,
    question: seed.question,
    conditionId: market.conditionId,
    slug: seed.slug,
    description: event.description,
    image: picture,
    icon: picture,
    startDate: toIso(event.startedAt),
    endDate: toIso(event.endsAt),
    outcomes: JSON.stringify(market.outcomes),
    outcomePrices: JSON.stringify([0, 1].map((index) => String(market.priceOf(index) / DOLLAR))),
    clobTokenIds: JSON.stringify(market.tokenIds),
    active: true,
    closed: winner !== undefined,
    acceptingOrders: winner === undefined,
    volume: String(seed.volume * 4),
    volumeNum: seed.volume * 4,
    liquidity: String(liquidity),
    liquidityNum: liquidity,
    ...(seed.label !== undefined && { groupItemTitle: seed.label }),
    ...(seed.threshold !== undefined && { groupItemThreshold: String(seed.threshold) }),
    ...(seed.sportsMarketType && { sportsMarketType: seed.sportsMarketType }),
    ...(seed.line !== undefined && { line: seed.line }),
    negRisk: market.isNegRisk,
    orderPriceMinTickSize: market.tick / DOLLAR,
    orderMinSize: MIN_ORDER_SHARES,
    bestBid: (market.offers(0, 'bids')[0]?.price ?? 0) / DOLLAR,
    bestAsk: (market.offers(0, 'asks')[0]?.price ?? 0) / DOLLAR,
    lastTradePrice: market.priceOf(0) / DOLLAR,
    resolvedBy: RESOLVER,
    ...(winner !== undefined && { umaResolutionStatus: 'resolved' }),
  };
}

export const MIN_ORDER_SHARES = 5;

/** The liquidity in the order books. Events with little volume have almost none. */
export function liquidityOf({ volume, markets }: VenueEvent): number {
  // Below 1,000 the volume itself is the answer, whatever the books hold: a volume of 300 gives
  // 300. From 1,000 on, the books of all markets are added up.
  return volume < 1_000 ? volume : markets.reduce((sum, market) => sum + sharesOf(market), 0);
}

function sharesOf(market: Market): number {
  // Counts just the asks of outcome 0, in shares and not in dollars; an empty book gives 0.
  return market.offers(0, 'asks').reduce((sum, { shares }) => sum + shares, 0);
}

/** Fixed ids that clients filter by. Other tags get an id derived from their letters. */
const TAG_IDS: Record<string, string> = {
  sports: '1',
  politics: '2',
  crypto: '21',
  games: '100639',
  'hide-from-new': '102169',
};

/**
 * The running value stays below 90,000, so derived ids lie between 1,000 and 90,999 and can't meet
 * the fixed ones, which are all lower or higher. For `nfl` it goes 7, 327, 10239, 47517, which
 * gives the id 48517. The same letters give the same id in every run, so clients can keep it.
 */
export function describeTag(slug: string): GammaTag {
  const byLetters = [...slug].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 90_000, 7);
  // Slugs of up to three letters are taken for abbreviations: `nfl` becomes `NFL`, while
  // `hide-from-new` becomes `Hide from new`.
  const label = slug.length < 4 ? slug.toUpperCase() : slug[0]!.toUpperCase() + slug.slice(1).replaceAll('-', ' ');
  return { id: TAG_IDS[slug] ?? String(1_000 + byLetters), label, slug };
}

/**
 * Takes milliseconds; `toISOString` throws a RangeError when the time is NaN.
 */
const toIso = (time: number) => new Date(time).toISOString();
