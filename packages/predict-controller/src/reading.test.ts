/*
 * Runs the controller against a local world and checks what it reads over HTTP and hears over
 * sockets. One world serves all tests and nothing resets it between them, so prices set by one
 * test stay, and a test that changes the scenario has to change it back. The flags, the
 * `isAllowed` switch and the error spy are reset before each test. Controllers come from
 * `createController`, whose callbacks read these variables when called, so a test can still change
 * them after building a controller.
 */
import { TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { controlWorld, type LocalWorld, startLocalWorld } from 'local-world';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { PredictController, type PredictControllerMessenger, type PredictPlatform, WebSocketManager } from '.';

type RemoteFlags = Record<string, unknown>;

/**
 * Seven leagues count as live sports but only `nfl` is extended; the test on related markets
 * compares `nfl` with `epl` to see that difference.
 */
const games: RemoteFlags = {
  predictLiveSports: { enabled: true, leagues: ['nfl', 'nba', 'epl', 'fifwc', 'atp', 'cs2', 'lol'] },
  predictExtendedSportsMarkets: { enabled: true, leagues: ['nfl'] },
};

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
beforeAll(async () => {
  world = await startLocalWorld();
  // The url is known only once the world has started, so the order of these two steps matters.
  control = controlWorld(world.url);
});
afterAll(() => world.stop());

let isAllowed = true;
let remoteFeatureFlags: RemoteFlags = games;
const reportError = vi.fn<PredictPlatform['reportError']>();
beforeEach(() => {
  isAllowed = true;
  remoteFeatureFlags = games;
  // Forgets earlier calls, so that a test counts only the errors reported during its own run.
  reportError.mockClear();
});

/**
 * Reads `world.url`, so it can be called only inside tests, after `beforeAll` has run.
 */
function createController() {
  const root: TestRootMessengerOf<PredictControllerMessenger> = new TestRootMessenger();
  root.answer({
    'RemoteFeatureFlagController:getState': () => ({
      remoteFeatureFlags: remoteFeatureFlags as never,
      cacheTimestamp: 0,
    }),
  });
  const venue = `${world.url}/polymarket`;
  const sockets = venue.replace('http', 'ws');
  return new PredictController({
    messenger: root.createChild('PredictController', {
      actions: ['RemoteFeatureFlagController:getState'],
      events: ['TransactionController:transactionStatusUpdated'],
    }),
    platform: {
      endpoints: {
        GAMMA_API_ENDPOINT: `${venue}/gamma`,
        CLOB_ENDPOINT: `${venue}/clob`,
        CLOB_RELAYER: `${venue}/relayer-proxy`,
        DATA_API_ENDPOINT: `${venue}/data`,
        GEOBLOCK_API_ENDPOINT: `${venue}/geoblock`,
        CRYPTO_PRICE_ENDPOINT: `${venue}/crypto-price`,
        HOMEPAGE_CAROUSEL_ENDPOINT: `${venue}/carousel`,
        SPORTS_WS_ENDPOINT: `${sockets}/sports/ws`,
        MARKET_WS_ENDPOINT: `${sockets}/subscriptions/ws/market`,
        RTDS_WS_ENDPOINT: `${sockets}/live-data`,
      },
      // A function rather than a value, so that a controller notices when a test flips the switch.
      isAllowed: () => isAllowed,
      tracer: { trace: () => undefined, endTrace: () => undefined },
      trackEvent: () => undefined,
      reportError,
    },
    flush: async () => undefined,
  });
}

describe('games', () => {
  it.each([
    { marketId: '30001', league: 'nfl', away: 'Chiefs', home: 'Bills', status: 'ongoing', score: [14, 17] },
    { marketId: '30201', league: 'epl', away: 'Chelsea', home: 'Arsenal', status: 'ongoing', score: [0, 1] },
    { marketId: '30301', league: 'fifwc', away: 'France', home: 'Brazil', status: 'scheduled' },
    {
      marketId: '30403',
      league: 'atp',
      away: 'Novak Djokovic',
      home: 'Carlos Alcaraz',
      status: 'ended',
      score: [0, 2],
    },
    { marketId: '30501', league: 'cs2', away: 'FaZe', home: 'Natus Vincere', status: 'ongoing', score: [0, 1] },
  ])('of $league are read with their sides and score', async ({ marketId, league, away, home, status, score }) => {
    const { game } = await createController().getMarket({ marketId });
    expect(game).toMatchObject({ league, status, awayTeam: { name: away }, homeTeam: { name: home } });
    // Compares the score as [away, home]. A game without a score must hold null: a missing game or
    // an undefined score would fail here, because `toEqual` tells undefined from null at the top
    // level.
    expect(game?.score && [game.score.away, game.score.home]).toEqual(score ?? null);
  });

  it('include related markets in extended leagues only', async () => {
    const controller = createController();
    const nfl = await controller.getMarket({ marketId: '30001' });
    expect(nfl.childMarketIds).toHaveLength(2);
    // The whole list is compared in order, so an additional, missing or moved outcome fails the
    // test.
    expect(nfl.outcomes.map(({ sportsMarketType }) => sportsMarketType)).toEqual([
      'moneyline',
      'spreads',
      'totals',
      'totals',
      'first_half_moneyline',
      'first_half_totals',
    ]);
    const epl = await controller.getMarket({ marketId: '30201' });
    // `arrayContaining` accepts further outcomes and another order, since only the short titles of
    // the team and of the draw matter here.
    expect(epl.outcomes.map(({ tokens }) => tokens.map(({ title, shortTitle }) => [title, shortTitle]))).toEqual(
      expect.arrayContaining([
        [
          ['Arsenal', 'ARS'],
          ['No', undefined],
        ],
        [
          ['Draw', 'DRAW'],
          ['No', undefined],
        ],
      ]),
    );
  });

  it('are ordinary events while live sports are off', async () => {
    remoteFeatureFlags = {};
    expect((await createController().getMarket({ marketId: '30001' })).game).toBeUndefined();
  });
});

it('puts highlighted markets first, without duplicates, and leaves out hidden ones', async () => {
  // The order without highlights is read first, because the flags below are built from the ids
  // found in it.
  const plain = (await createController().getMarkets({ category: 'politics' })).markets.map(({ id }) => id);
  const [first, second, third] = plain as [string, string, string];
  // Highlights the third market, an id that matches nothing and a series, and hides the first
  // market. The expected start is therefore the third, then the market of the series, then the
  // second; the unknown id leaves no gap.
  remoteFeatureFlags = {
    predictMarketHighlights: {
      enabled: true,
      highlights: [{ category: 'politics', markets: [third, 'unknown'], series: ['10684'] }],
    },
    predictHiddenMarkets: { enabled: true, hidden: [{ category: 'politics', marketIds: [first] }] },
  };
  const { markets } = await createController().getMarkets({ category: 'politics' });
  expect(markets.slice(0, 3).map(({ id, isHighlighted }) => [id, isHighlighted])).toEqual([
    [third, true],
    [expect.stringMatching(/^10684/), true],
    [second, undefined],
  ]);
  // One match means that the third market isn't repeated at its usual place and that the hidden
  // first one is gone.
  expect(markets.filter(({ id }) => id === third || id === first)).toHaveLength(1);
});

it('swaps the quotes: users buy at the price at which others sell', async () => {
  const controller = createController();
  const { outcomes } = await controller.getMarket({ marketId: '20001' });
  const outcomeTokenId = outcomes[0]!.tokens[0]!.id;
  // A price of 0.3 puts the quotes one cent to either side, so a user buys at 0.31 and sells at
  // 0.29. Unswapped quotes would give the reverse.
  await control.run('polymarket', 'setPrice', { market: outcomeTokenId, price: 0.3 });
  const { results } = await controller.getPrices({ queries: [{ marketId: '20001', outcomeId: 'a', outcomeTokenId }] });
  expect(results[0]?.entry).toEqual({ buy: 0.31, sell: 0.29 });
});

it('reads lists, searches, series, the venue’s home page and histories', async () => {
  const controller = createController();
  const page = await controller.listMarkets({ tagSlugs: ['crypto'], status: 'open', limit: 2 });
  const next = await controller.listMarkets({ tagSlugs: ['crypto'], status: 'open', afterCursor: page.nextCursor! });
  expect(next.markets.map(({ id }) => id)).not.toContain(page.markets[0]!.id);
  // The spaces around the query must not keep it from finding markets.
  expect((await controller.searchMarkets({ q: ' bitcoin ' })).markets.length).toBeGreaterThan(0);
  expect((await controller.getCarouselMarkets()).length).toBeGreaterThan(3);
  // Despite its name, `marketId` holds the id of an outcome token here, which is what the price
  // history is asked for.
  const marketId = page.markets[0]!.outcomes[0]!.tokens[0]!.id;
  expect((await controller.getPriceHistory({ marketId, interval: '1d' })).length).toBeGreaterThan(1);
  const stretch = 300_000;
  // The start of the last five-minute period that is already over: at 12:07 the time is rounded
  // down to 12:05, and one period less gives 12:00, so the period ends at 12:05.
  const start = Math.floor(Date.now() / stretch) * stretch - stretch;
  const [eventStartTime, endDate] = [start, start + stretch].map((time) => new Date(time).toISOString()) as [
    string,
    string,
  ];
  const history = await controller.getCryptoPriceHistory({
    symbol: 'BTC',
    variant: 'fiveminute',
    eventStartTime,
    endDate,
  });
  // The history must reach up to the end of the period, with its last two points exactly at the
  // start and the end.
  expect(history.slice(-2).map(({ timestamp }) => timestamp)).toEqual([start, start + stretch]);
  expect(reportError).not.toHaveBeenCalled();
});

it('rejects a market with another id, and ends a list that links back to itself', async () => {
  // Kept before stubbing, because the stub forwards to it; calling the global `fetch` inside the
  // stub would call the stub itself.
  const send = globalThis.fetch;
  // Lets the world answer, but asks it for event 20002 when 20001 is wanted, and gives keyset
  // pages the cursor "again".
  vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
    const answer = await (await send(url.replace('/events/20001', '/events/20002'), init)).json();
    return Response.json(url.includes('/keyset') ? { ...answer, next_cursor: 'again' } : answer);
  });
  const controller = createController();
  await expect(controller.getMarket({ marketId: '20001' })).rejects.toThrow('Failed to parse market details');
  // This request carried no cursor, so "again" is new and is passed on.
  expect(await controller.listMarkets({ limit: 2 })).toMatchObject({ nextCursor: 'again' });
  // Now the page asked for with "again" names "again" as the next one. The cursor must become
  // null, or a caller that follows cursors would load the same page forever.
  vi.stubGlobal('fetch', async () =>
    Response.json({ events: [{ id: 1, slug: '', title: 'One' }], next_cursor: 'again' }),
  );
  expect(await controller.listMarkets({ afterCursor: 'again' })).toMatchObject({ nextCursor: null });
  expect(await controller.getMarkets({ category: 'crypto', afterCursor: 'again' })).toMatchObject({ nextCursor: null });
  // Later tests need the real `fetch` to reach the world.
  vi.unstubAllGlobals();
});

it('rejects malformed answers, and sends nothing while basic functionality is off', async () => {
  await control.setScenario('polymarket', 'wrong');
  await expect(createController().getMarkets({ category: 'trending' })).rejects.toThrow('Malformed');
  expect(reportError).toHaveBeenCalledTimes(1);
  // The scenario belongs to the shared world, so it has to be put back before anything else reads
  // from it.
  await control.setScenario('polymarket', 'normal');
  isAllowed = false;
  // Drops the report of the malformed answer, so that the last check covers only the refused
  // calls: being switched off is an expected state and isn't reported as an error.
  reportError.mockClear();
  await expect(createController().getMarket({ marketId: '20001' })).rejects.toThrow('switched off');
  await expect(createController().getMarkets({ category: 'trending' })).rejects.toThrow('switched off');
  expect(reportError).not.toHaveBeenCalled();
});

describe('sockets', () => {
  // Asks the world how many connections it holds, so the tests see real closing and not just the
  // controller's own view.
  const countSockets = () => control.run('polymarket', 'countSockets', {});

  it('report prices, coins and games, close in the background, and close after the last listener', async () => {
    const controller = createController();
    const { outcomes, game } = await controller.getMarket({ marketId: '30001' });
    const tokenId = outcomes[0]!.tokens[0]!.id;
    const [onPrice, onCoin, onGame] = [vi.fn(), vi.fn(), vi.fn()];
    const ends = [
      controller.subscribeToMarketPrices([tokenId], onPrice),
      controller.subscribeToCryptoPrices(['BTC'], onCoin),
      controller.subscribeToGameUpdates(game!.id, onGame),
    ];
    // Waits until all three listeners have heard something, so the subscriptions are known to work
    // before the values change.
    await vi.waitFor(() => {
      for (const heard of [onPrice, onCoin, onGame]) expect(heard).toHaveBeenCalled();
    }, 30_000);
    await control.run('polymarket', 'setPrice', { market: tokenId, price: 0.4 });
    await control.run('polymarket', 'setGame', { event: '30001', score: '21-17' });
    // Looks at the last call, since earlier calls may carry older values.
    await vi.waitFor(() => {
      expect(onPrice.mock.lastCall?.[0]).toMatchObject([{ tokenId, bestBid: 0.39, bestAsk: 0.41 }]);
      expect(onGame.mock.lastCall?.[0]).toMatchObject({ score: '21-17' });
    }, 30_000);

    const manager = WebSocketManager.getInstance();
    manager.setInForeground(false);
    await vi.waitFor(async () => expect(await countSockets()).toEqual({ sports: 0, market: 0, liveData: 0 }), 30_000);
    // The price changes while no socket is open, so the ask of 0.61 can only arrive once the
    // sockets are open again in the foreground.
    await control.run('polymarket', 'setPrice', { market: tokenId, price: 0.6 });
    manager.setInForeground(true);
    await vi.waitFor(() => expect(onPrice.mock.lastCall?.[0]).toMatchObject([{ bestAsk: 0.61 }]), 30_000);

    // Here the world cuts the connections. The same listener must get the new ask of 0.71 without
    // subscribing again.
    await control.run('world', 'dropSockets', { of: 'polymarket' });
    await control.run('polymarket', 'setPrice', { market: tokenId, price: 0.7 });
    await vi.waitFor(() => expect(onPrice.mock.lastCall?.[0]).toMatchObject([{ bestAsk: 0.71 }]), 30_000);

    // Ends each subscription twice, as a repeated call must do no harm.
    for (const end of [...ends, ...ends]) end();
    await vi.waitFor(async () => expect(await countSockets()).toEqual({ sports: 0, market: 0, liveData: 0 }), 30_000);
  });

  it('open for a new wallet after they were closed for the previous one', async () => {
    const last = createController();
    await last.getMarket({ marketId: '30001' });
    // Leaves the first controller inactive and destroyed, the state from which the next one must
    // still be able to connect.
    last.setActive(false);
    last.destroy();
    const next = createController();
    const { game } = await next.getMarket({ marketId: '30001' });
    const end = next.subscribeToGameUpdates(game!.id, () => undefined);
    await vi.waitFor(() => expect(next.getConnectionStatus().sportsConnected).toBe(true), 10_000);
    // Ends the subscription so that this test leaves no listener behind.
    end();
  });
});
