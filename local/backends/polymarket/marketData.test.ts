/*
 * Checks the market-data endpoints over HTTP against one running world. Each test reads events
 * through `/polymarket/gamma` or books through `/polymarket/clob`, and some first change the world
 * with control commands. The world is shared, so a moved clock or a set price stays in effect for
 * the tests that run later.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { controlWorld, type LocalWorld, startLocalWorld } from '../..';
import type { ClobBook } from './books';
import type { GammaEvent } from './describeEvent';
import type { KeysetPage } from './marketData';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
beforeAll(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
});
afterAll(() => world.stop());

/**
 * Checks the status here, so a refused request fails the test at once instead of surfacing later
 * as an odd body.
 */
async function ask<Answer>(path: string): Promise<Answer> {
  const response = await fetch(`${world.url}/polymarket${path}`);
  expect(response.status).toBe(200);
  return response.json() as Promise<Answer>;
}
const listEvents = async (query: string) => (await ask<KeysetPage>(`/gamma/events/keyset?${query}`)).events;
const idsOf = (events: GammaEvent[]) => events.map(({ id }) => id);

describe('events', () => {
  it('are paged, with each event on one page only', async () => {
    const query = 'active=true&archived=false&closed=false&order=volume24hr&ascending=false&limit=9';
    const seen: string[] = [];
    let cursor: string | undefined;
    // The first request carries no cursor; each later one passes on the cursor of the page before,
    // until a page comes without one.
    do {
      const page = await ask<KeysetPage>(`/gamma/events/keyset?${query}${cursor ? `&after_cursor=${cursor}` : ''}`);
      seen.push(...idsOf(page.events));
      cursor = page.next_cursor;
    } while (cursor);
    // With nine events to a page, more than 60 events means at least seven pages, so the cursor is
    // followed several times.
    expect(seen.length).toBeGreaterThan(60);
    expect(new Set(seen).size).toBe(seen.length);
    // The short limit has to be cut out, because the service reads the first `limit` in the query
    // and would otherwise return nine events again. The single large page must match the joined
    // small ones in order as well as content.
    expect(seen).toEqual(idsOf(await listEvents(`${query}&limit=500`.replace('limit=9&', ''))));
  });

  it.each<[query: string, holds: (event: GammaEvent) => boolean]>([
    ['closed=true', ({ closed }) => closed],
    ['tag_slug=crypto', ({ tags }) => tags.some(({ slug }) => slug === 'crypto')],
    ['exclude_tag_id=102169', ({ tags }) => tags.every(({ id }) => id !== '102169')],
    ['liquidity_min=10000&volume_min=10000', ({ liquidity, volume }) => liquidity >= 10_000 && volume >= 10_000],
    ['id=659518&id=478277', ({ id }) => ['659518', '478277'].includes(id)],
    ['live=true', ({ live }) => live === true],
    [
      'parent_event_id=30001&include_children=true',
      ({ id, parentEventId }) => id === '30001' || parentEventId === 30_001,
    ],
  ])('that %s asks for', async (query, holds) => {
    const found = await listEvents(`${query}&limit=500`);
    // Without this an empty answer would pass, as no event in it could break the condition.
    expect(found.length).toBeGreaterThan(1);
    expect(found.filter((event) => !holds(event))).toEqual([]);
  });
});

it('resolves an interval of a series by the prices at its start and end', async () => {
  const STRETCH_S = 300;
  // Move the clock to the start of an interval.
  const seconds = await ask<number>('/clob/time');
  // Lands ten seconds past the next boundary: at second 1000 the remainder is 100, so the clock
  // moves by 210 to 1210, and 1200 is a multiple of 300.
  await control.run('world', 'moveClock', { seconds: STRETCH_S - (seconds % STRETCH_S) + 10 });
  const now = new Date((await ask<number>('/clob/time')) * 1000).toISOString();
  // Of the events that have not ended yet, the one that ends soonest is the interval now running.
  const query = `series_id=10684&end_date_min=${now}&order=endDate&ascending=true&limit=1`;
  const [running] = await listEvents(query);
  await control.run('polymarket', 'setCoinPrice', { symbol: 'BTC', dollars: 50_000 });
  // The clock stood about ten seconds into the interval, so a full length carries it just beyond
  // the end, after the new price was set.
  await control.run('world', 'moveClock', { seconds: STRETCH_S });
  const { markets } = await ask<GammaEvent>(`/gamma/events/${running!.id}`);
  expect(markets[0]).toMatchObject({ closed: true, outcomePrices: '["0","1"]', outcomes: '["Up","Down"]' });
});

it('lists both sides of an order book, the best offers last', async () => {
  const [event] = await listEvents('id=20001');
  const [yes, no] = JSON.parse(event!.markets[0]!.clobTokenIds);
  // The offers are expected one cent to each side of the price: 0.31 and 0.29 here, and 0.71 and
  // 0.69 around the complement 0.7 for the other token.
  await control.run('polymarket', 'setPrice', { market: yes, price: 0.3 });
  const books = await Promise.all([yes, no].map((token) => ask<ClobBook>(`/clob/book?token_id=${token}`)));
  expect(books.map(({ asks, bids }) => [asks.at(-1)?.price, bids.at(-1)?.price])).toEqual([
    ['0.31', '0.29'],
    ['0.71', '0.69'],
  ]);
  await control.run('polymarket', 'thinBook', { market: yes, shares: 40 });
  expect((await ask<ClobBook>(`/clob/book?token_id=${yes}`)).asks).toEqual([{ price: '0.31', size: '40' }]);
});
