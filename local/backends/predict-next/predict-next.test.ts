/*
 * Reads each feed page by page over HTTP until no cursor is returned, then looks up the last event
 * by its ID.
 */
import { expect, it } from 'vitest';
import { startLocalWorld } from '../..';
import type { NextEvent, NextFeedPage } from '.';

it.each(['nfl-games', 'nfl-win-totals', 'ncaa-games', 'ncaa-win-totals'])(
  'gives the feed %s in pages',
  async (feed) => {
    const world = await startLocalWorld();
    const ask = async <Answer>(path: string) =>
      (await fetch(`${world.url}/predict-next/v1/venues/kalshi${path}`)).json() as Promise<Answer>;
    try {
      const seen: NextEvent[] = [];
      let cursor: string | undefined;
      do {
        const page = await ask<NextFeedPage>(`/feeds/sports-football-${feed}${cursor ? `?cursor=${cursor}` : ''}`);
        seen.push(...page.events);
        cursor = page.nextCursor;
      } while (cursor);
      // More than four events prove that the cursor was followed at least once, and the set shows
      // that no event came twice.
      expect(seen.length).toBeGreaterThan(4);
      expect(new Set(seen.map(({ id }) => id)).size).toBe(seen.length);
      expect(await ask(`/events/${seen.at(-1)!.id}`)).toEqual(seen.at(-1));
    } finally {
      await world.stop();
    }
  },
);
