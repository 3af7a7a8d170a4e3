/*
 * Runs the controller against a local world server and reads it through the root messenger, as
 * other parts of an app would. The calls build on each other: the first page supplies the cursor
 * for the second, whose first event is then read by id.
 */
import { TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { controlWorld, startLocalWorld } from 'local-world';
import { expect, it } from 'vitest';
import { KALSHI_VENUE_ID } from './marketDataQueries';
import { PredictNextController, type PredictNextControllerMessenger } from './PredictNextController';

it('reads the status, the pages of a feed and an event of the second venue', async () => {
  const world = await startLocalWorld();
  try {
    const root: TestRootMessengerOf<PredictNextControllerMessenger> = new TestRootMessenger();
    const messenger = root.createChild('PredictMarketDataService');
    await new PredictNextController({
      messenger,
      baseUrl: `${world.url}/predict-next`,
      clientVersion: '1',
      // Passes the operation straight through, so nothing is measured here.
      withTrace: (_options, operation) => operation(),
    }).initialize();
    const readFeed = (feed: string, cursor?: string) =>
      root.call('PredictMarketDataService:getFeed', KALSHI_VENUE_ID, feed, {}, cursor);

    const status = await root.call('PredictMarketDataService:getVenueStatus', KALSHI_VENUE_ID);
    expect(status).toEqual({ venueId: KALSHI_VENUE_ID, status: 'open' });
    const first = await readFeed('sports-football-nfl-games');
    const second = await readFeed('sports-football-nfl-games', first.nextCursor);
    // Different first events show that the cursor reached the request.
    expect(second.events[0]!.id).not.toBe(first.events[0]!.id);
    const event = await root.call('PredictMarketDataService:getEvent', KALSHI_VENUE_ID, second.events[0]!.id);
    expect(event).toEqual(second.events[0]);
    expect(event.sports?.game?.awayTeam.name).toBeTruthy();

    await controlWorld(world.url).setScenario('predict-next', 'wrong');
    // This feed was not read above, so no earlier page can stand in for the wrong answer.
    await expect(readFeed('sports-football-ncaa-games')).rejects.toThrow();
  } finally {
    // Stops the server even when an expectation fails.
    await world.stop();
  }
});
