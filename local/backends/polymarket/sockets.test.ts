/*
 * Connects to the three web sockets of one running world, changes a game, a price and a coin
 * through control commands, and waits for the matching message on each socket. Messages pile up in
 * a list per socket, so a check also finds one that arrived before the check began. At the end it
 * closes the sockets and expects the server's counts to return to zero.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import WebSocket from 'ws';
import { controlWorld, type LocalWorld, startLocalWorld } from '../..';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
beforeAll(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
});
afterAll(() => world.stop());

/** Opens a socket, sends the given messages and records what it receives. */
async function listen(path: string, ...wishes: unknown[]) {
  // Replacing "http" also turns "https" into "wss", as the "s" stays in place.
  const socket = new WebSocket(`${world.url.replace('http', 'ws')}/polymarket${path}`);
  const heard: unknown[] = [];
  socket.on('message', (data) => {
    const text = String(data);
    // "PONG" is sent as bare text and would make `JSON.parse` throw.
    heard.push(text === 'PONG' ? text : JSON.parse(text));
  });
  await new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject));
  // "PING" goes last. Messages keep their order on a socket, so its answer shows that the server
  // has taken in the subscriptions before it, and the test can safely change the world.
  for (const wish of [...wishes, 'PING']) socket.send(typeof wish === 'string' ? wish : JSON.stringify(wish));
  await vi.waitFor(() => expect(heard).toContain('PONG'));
  return { socket, heard };
}
const hears = (heard: unknown[], message: object) =>
  vi.waitFor(() => expect(heard).toContainEqual(expect.objectContaining(message)));

it('sends changes of games, prices and coins while a socket is open', async () => {
  const { markets } = await (await fetch(`${world.url}/polymarket/gamma/events/20001`)).json();
  const [yes, no] = JSON.parse(markets[0].clobTokenIds);
  const sports = await listen('/sports/ws');
  const market = await listen('/subscriptions/ws/market', { type: 'market', assets_ids: [yes] });
  const subscriptions = [{ topic: 'crypto_prices', type: 'update' }];
  const coins = await listen('/live-data', { action: 'subscribe', subscriptions });

  await control.run('polymarket', 'setGame', { event: '30001', score: '21-17' });
  await hears(sports.heard, { gameId: 1_030_001, score: '21-17', live: true });

  // This first book answers the subscription itself, before any price has changed.
  await hears(market.heard, { event_type: 'book', asset_id: yes });
  await control.run('polymarket', 'setPrice', { market: no, price: 0.4 });
  const changes = [expect.objectContaining({ asset_id: yes, best_bid: '0.39', best_ask: '0.41' })];
  await hears(market.heard, { event_type: 'price_change', price_changes: changes });

  await control.run('polymarket', 'setCoinPrice', { symbol: 'BTC', dollars: 61_234 });
  await hears(coins.heard, { payload: { symbol: 'btcusdt', value: 61_234, timestamp: expect.any(Number) } });

  for (const { socket } of [sports, market, coins]) socket.close();
  // Closing takes a handshake, so the counts fall a little later and have to be polled.
  await vi.waitFor(async () =>
    expect(await control.run('polymarket', 'countSockets', {})).toEqual({ sports: 0, market: 0, liveData: 0 }),
  );
});
