/*
 * Holds the events and their markets in memory, and tells listeners when prices, games or winners
 * change. The constructor loads the seeded events and games, while the intervals of the coin
 * series are opened on demand. The public lookups first bring those intervals up to date, so a
 * mere read can open events, resolve markets and call listeners. Markets are indexed by condition
 * id and by both token ids, and all these entries share one `Market` object. In a lively world a
 * timer also lets open markets drift.
 */
import type { Surroundings } from '../backend';
import { CryptoTicker, type TickedCoin } from './CryptoTicker';
import { eventSeeds } from './eventSeeds';
import { type GameSeed, gameSeeds } from './gameSeeds';
import { describeSides, findWinner, listGameMarkets } from './games';
import { Market, type MarketFee, type MarketSeed } from './Market';

const MINUTE_MS = 60_000;
const DAY_MS = 24 * 60 * MINUTE_MS;

/** Series with a new market for each interval. These markets resolve by themselves. */
export const seriesSeeds = [
  { id: '10684', slug: 'btc-up-or-down-5m', title: 'BTC Up or Down', recurrence: '5m', coin: 'BTC', minutes: 5 },
  { id: '10683', slug: 'eth-up-or-down-5m', title: 'ETH Up or Down', recurrence: '5m', coin: 'ETH', minutes: 5 },
  { id: '10192', slug: 'btc-up-or-down-15m', title: 'BTC Up or Down', recurrence: '15m', coin: 'BTC', minutes: 15 },
] as const;
export type Series = (typeof seriesSeeds)[number];

/**
 * How many intervals before and after the current one are opened, for each series.
 */
const PAST_STRETCHES = 8;
const COMING_STRETCHES = 12;

export type GameState = {
  score: string;
  period: string;
  elapsed: string;
  live: boolean;
  ended: boolean;
  endedAt?: number;
  /** The abbreviation of the team in possession. */
  turn?: string;
};

/** Times are in milliseconds. */
export type VenueEvent = {
  id: string;
  slug: string;
  title: string;
  description: string;
  tags: string[];
  markets: Market[];
  /** The trading volume of the last day, in dollars. */
  volume: number;
  startedAt: number;
  endsAt: number;
  /** The start of the game, or of the interval of a series. */
  beginsAt?: number;
  sortBy?: string;
  /**
   * Set on the "More Markets" event of a game, and names the game's main event.
   */
  parentId?: string;
  series?: Series;
  game?: { seed: GameSeed; state: GameState };
};

/** All events with their markets, and the listeners for changes. */
export class Venue {
  readonly crypto: CryptoTicker;
  readonly #events = new Map<string, VenueEvent>();
  readonly #markets = new Map<string, { market: Market; event: VenueEvent }>();
  readonly #priceListeners = new Set<(market: Market) => void>();
  readonly #gameListeners = new Set<(event: VenueEvent) => void>();
  readonly #resolveListeners = new Set<(market: Market) => void>();
  /**
   * Intervals of series that have not been settled yet. They leave this set when their end has
   * passed.
   */
  readonly #openStretches = new Set<VenueEvent>();
  readonly #crowd: Market[] = [];
  /**
   * Counts the moves made by `stir`, and so remembers which crowd market is next.
   */
  #stirred = 0;
  #marketCount = 500_000;

  constructor(private readonly world: Surroundings) {
    this.crypto = new CryptoTicker(world);
    const now = world.now();
    for (const seed of eventSeeds) this.#addPlain(seed, now);
    for (const seed of gameSeeds) this.#addGame(seed, now);
    if (world.isLively) world.every(2_000, () => this.#drift());
  }

  list(): VenueEvent[] {
    this.#rollSeries();
    return [...this.#events.values()];
  }

  find(id: string): VenueEvent | undefined {
    this.#rollSeries();
    return this.#events.get(id);
  }

  /** Finds a market by its condition id or a token id. */
  findMarket(id: string): { market: Market; event: VenueEvent } | undefined {
    this.#rollSeries();
    // Condition ids are stored as lowercase hex, so lowercasing the query lets any letter case
    // match.
    return this.#markets.get(id.toLowerCase());
  }

  /** Opens `count` more events, with the highest volumes. */
  crowd(count: number): void {
    const now = this.world.now();
    // Starts at the number already open, so `count` acts as a total: after `crowd(5)`, `crowd(8)`
    // adds three events and `crowd(3)` adds none.
    for (let place = this.#crowd.length; place < count; place++) {
      const id = String(90_000 + place);
      const title = `Will crowd question ${place + 1} come true?`;
      // The volume falls by one dollar per place, which gives the crowd a fixed order when sorted
      // by volume.
      const common = { tags: ['crowd'], volume: 50_000_000 - place, startedDaysAgo: 40, endsInDays: 300 };
      this.#addPlain({ id, title, prices: 0.2 + (place % 60) / 100, ...common }, now);
      this.#crowd.push(this.#events.get(id)!.markets[0]!);
    }
  }

  /** Moves the prices of the next `count` of these events. */
  stir(count: number): void {
    for (let left = count; left > 0 && this.#crowd.length > 0; left--) {
      // Goes round the crowd and carries on across calls. With three markets, `stir(2)` moves
      // places 1 and 2, and the next `stir(2)` moves places 0 and 1.
      this.#stirred++;
      this.setPrice(this.#crowd[this.#stirred % this.#crowd.length]!, 0.2 + (this.#stirred % 61) / 100);
    }
  }

  setPrice(market: Market, dollars: number): void {
    market.price = market.toPrice(dollars);
    this.tellPrice(market);
  }

  resolve(market: Market, winner: 0 | 1): void {
    // The winner is set before any listener runs, so listeners already see `priceOf` give a full
    // dollar or zero. Price listeners hear of it before resolve listeners do.
    market.winner = winner;
    this.tellPrice(market);
    for (const listener of this.#resolveListeners) listener(market);
  }

  tellPrice(market: Market): void {
    for (const listener of this.#priceListeners) listener(market);
  }

  setGame(event: VenueEvent, change: Partial<GameState>): void {
    if (!event.game) return;
    Object.assign(event.game.state, change);
    // Comes after the merge, so an ended game is never live, whatever `change` says. The markets
    // stay open here; resolving them takes separate calls to `resolve`.
    if (change.ended) Object.assign(event.game.state, { live: false, endedAt: this.world.now() });
    for (const listener of this.#gameListeners) listener(event);
  }

  onPrice(listener: (market: Market) => void): () => void {
    this.#priceListeners.add(listener);
    return () => void this.#priceListeners.delete(listener);
  }

  onGame(listener: (event: VenueEvent) => void): () => void {
    this.#gameListeners.add(listener);
    return () => void this.#gameListeners.delete(listener);
  }

  onResolve(listener: (market: Market) => void): void {
    this.#resolveListeners.add(listener);
  }

  #add(event: Omit<VenueEvent, 'markets'>, seeds: MarketSeed[]): VenueEvent {
    // The fee found by tags is a default: a seed with its own `fee` overrides it.
    const added = { ...event, markets: seeds.map((seed) => new Market({ fee: findFee(event), ...seed })) };
    this.#events.set(event.id, added);
    for (const market of added.markets) {
      for (const id of [market.conditionId, ...market.tokenIds]) this.#markets.set(id, { market, event: added });
    }
    return added;
  }

  /**
   * Adds an event with a single market when `prices` is a number, or one Yes/No market per named
   * choice when it is an object. The volume is split evenly: 900 dollars over three choices gives
   * 300 each. Unless the seed sets a tick, a price below 0.04 dollars gets the finer tick of
   * 0.001.
   */
  #addPlain(seed: (typeof eventSeeds)[number], now: number): void {
    const slug = seed.slug ?? toSlug(seed.title);
    const isOneOfMany = typeof seed.prices !== 'number';
    const prices = typeof seed.prices === 'number' ? { [seed.title]: seed.prices } : seed.prices;
    const event = this.#add(
      {
        id: seed.id,
        slug,
        title: seed.title,
        description: `This market resolves by what the official source says on the day: ${seed.title}`,
        tags: seed.tags,
        volume: seed.volume,
        startedAt: now - seed.startedDaysAgo * DAY_MS,
        endsAt: now + seed.endsInDays * DAY_MS,
        sortBy: seed.sortBy,
      },
      Object.entries(prices).map(([name, price], threshold) => ({
        id: String(++this.#marketCount),
        slug: isOneOfMany ? `${slug}-${toSlug(name)}` : slug,
        question: isOneOfMany ? `${seed.title}: ${name}?` : name,
        price,
        tick: seed.tick ?? (price < 0.04 ? 0.001 : 0.01),
        volume: Math.round(seed.volume / Object.keys(prices).length),
        ...(isOneOfMany && { label: name, isNegRisk: true, threshold }),
      })),
    );
    if (!seed.winner) return;
    // With several choices, `seed.winner` is the label of the choice that came true, and the
    // others resolve to "No". A single market has no label, so "Yes" picks the first outcome and
    // other text the second.
    for (const market of event.markets) market.winner = [market.seed.label, 'Yes'].includes(seed.winner) ? 0 : 1;
  }

  /**
   * Adds two events for a game: the main one, and one for the further markets with the id of the
   * first plus a "9" and a tenth of its volume.
   */
  #addGame(seed: GameSeed, now: number): void {
    const { league, sides, names } = describeSides(seed);
    const beginsAt = now + seed.startsInMinutes * MINUTE_MS;
    const slug = [seed.league, ...sides, new Date(beginsAt).toISOString().slice(0, 10)].join('-');
    const { main, more } = listGameMarkets(seed, slug);
    const { ended = false, score = '', period = '', elapsed = '', turn } = seed.state ?? {};
    // A seed without a state has not begun; one with a state is live until it has ended.
    const state = { score, period, elapsed, ended, turn, live: seed.state !== undefined && !ended };
    // Both events get this same object, so `setGame` on either of them changes the state of both.
    // Listeners are told just of the event that was passed.
    const game = { seed, state: { ...state, ...(ended && { endedAt: beginsAt + 150 * MINUTE_MS }) } };
    const common = {
      title: names.join(' vs. '),
      description: 'This market resolves to the official result of the game.',
      tags: ['sports', 'games', 'hide-from-new', ...league.tags],
      startedAt: beginsAt - 7 * DAY_MS,
      endsAt: beginsAt + 4 * 60 * MINUTE_MS,
      beginsAt,
      game,
    };
    const withVolume = (markets: MarketSeed[], volume: number) =>
      markets.map((market) => ({ ...market, volume: Math.round(volume / markets.length) }));
    const events = [
      this.#add({ ...common, id: seed.id, slug, volume: seed.volume }, withVolume(main, seed.volume)),
      this.#add(
        {
          ...common,
          id: `${seed.id}9`,
          slug: `${slug}-more-markets`,
          title: `${common.title} - More Markets`,
          volume: Math.round(seed.volume / 10),
          parentId: seed.id,
        },
        withVolume(more, seed.volume / 10),
      ),
    ];
    if (!ended) return;
    for (const market of events.flatMap(({ markets }) => markets)) {
      // Where `findWinner` gives no answer, the second outcome wins. No listeners are told, since
      // this runs inside the constructor.
      market.winner = findWinner(seed, market.seed, score) ?? 1;
    }
  }

  /** Opens the current interval of each series, and resolves the past ones. */
  #rollSeries(): void {
    const now = this.world.now();
    for (const series of seriesSeeds) {
      const lengthMs = series.minutes * MINUTE_MS;
      // Intervals are numbered from the Unix epoch, which keeps ids stable between calls. With
      // five minutes (300_000 ms) and a clock at 3_100_000, the current number is 10 and the loop
      // covers 2 to 22.
      const current = Math.floor(now / lengthMs);
      for (let stretch = current - PAST_STRETCHES; stretch <= current + COMING_STRETCHES; stretch++) {
        const id = `${series.id}${stretch}`;
        // Opening is idempotent thanks to this check. Older events are not removed, so they can
        // still be found once they fall out of the range.
        if (!this.#events.has(id)) {
          this.#openStretches.add(this.#addStretch({ series, id, beginsAt: stretch * lengthMs }));
        }
      }
    }
    for (const event of this.#openStretches) {
      if (event.endsAt > now) continue;
      // Removed before resolving, because a resolve or price listener may call back into the venue
      // and would otherwise meet this event here again. Deleting from a set while iterating over
      // it is allowed.
      this.#openStretches.delete(event);
      const market = event.markets[0]!;
      // A market that was already resolved through `resolve` keeps its winner. Index 0 is "Up".
      if (market.winner === undefined) this.resolve(market, this.#hasRisen(event.series!.coin, event) ? 0 : 1);
    }
  }

  #addStretch({ series, id, beginsAt }: { series: Series; id: string; beginsAt: number }): VenueEvent {
    const endsAt = beginsAt + series.minutes * MINUTE_MS;
    // Intervals start on whole minutes, so the division gives whole seconds.
    const slug = `${series.coin.toLowerCase()}-updown-${series.recurrence}-${beginsAt / 1000}`;
    // Characters 11 to 15 of an ISO time are the hours and minutes, in UTC.
    const [from, to] = [beginsAt, endsAt].map((time) => new Date(time).toISOString().slice(11, 16));
    const title = `${series.title} - ${new Date(beginsAt).toISOString().slice(0, 10)}, ${from}-${to} UTC`;
    return this.#add(
      {
        id,
        slug,
        title,
        description: `This market resolves to "Up" if ${series.coin} costs as much or more at the end than at the start.`,
        tags: ['crypto', 'up-or-down', 'hide-from-new', series.recurrence],
        volume: 24_000,
        startedAt: beginsAt - DAY_MS,
        endsAt,
        beginsAt,
        series,
      },
      [
        {
          id: String(++this.#marketCount),
          slug,
          question: title,
          outcomes: ['Up', 'Down'],
          price: 0.5,
          volume: 24_000,
        },
      ],
    );
  }

  #hasRisen(coin: TickedCoin, { beginsAt = 0, endsAt }: VenueEvent): boolean {
    // Equal prices count as a rise. Both prices come from the ticker's history, so a late
    // settlement still uses the interval's own start and end, as far as that history reaches.
    return this.crypto.priceAt(coin, endsAt) >= this.crypto.priceAt(coin, beginsAt);
  }

  #drift(): void {
    // Going through `list` also settles ended intervals, so in a lively world this happens without
    // any request.
    for (const { markets } of this.list()) {
      for (const market of markets) {
        // Resolved markets stay put, and about one in ten of the others moves per round.
        if (market.winner !== undefined || Math.random() > 0.1) continue;
        // Moves one tick up or down. `toPrice` expects dollars, hence the division: 5_000 points
        // with a tick of 100 become 5_100, passed as 0.51. It also keeps the price away from 0 and
        // 1.
        market.price = market.toPrice((market.price + (Math.random() < 0.5 ? -1 : 1) * market.tick) / 10_000);
        this.tellPrice(market);
      }
    }
  }
}

export function isClosed({ markets }: VenueEvent): boolean {
  // An event without markets counts as closed, because `every` is true for an empty list.
  return markets.every(({ winner }) => winner !== undefined);
}

function findFee({ tags }: Pick<VenueEvent, 'tags'>): MarketFee | undefined {
  // By the formula at `MarketFee`, 100 shares at 0.5 dollars cost 0.25 x 100 x 0.25 ^ 2 = 1.5625
  // dollars here, and 0.03 x 100 x 0.25 = 0.75 dollars for games.
  if (tags.includes('crypto')) return { rate: 0.25, exponent: 2 };
  return tags.includes('games') ? { rate: 0.03, exponent: 1 } : undefined;
}

/**
 * Turns "Will it rain?" into "will-it-rain". Runs of other characters have already become one
 * dash, so trimming a single dash at each end is enough.
 */
function toSlug(text: string): string {
  return text
    .toLowerCase()
    .replaceAll(/[^a-z\d]+/g, '-')
    .replaceAll(/^-|-$/g, '');
}
