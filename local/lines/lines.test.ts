import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { type Backend, connectToChain, controlWorld, type LocalWorld, startLocalWorld, testWallets } from '..';
import { eventStream } from '../backends/eventStream';
import { endpoints } from '../backends/route';
import { RequestError } from '../http';

/** Long enough for any message on this machine to arrive. */
const QUIET_MS = 300;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let heard: unknown[];
let ended: string[];
let nextQuote: (isLast: boolean) => void;

function createShop() {
  async function* quote(breaksOff: boolean) {
    for (let price = 1, isLast = false; !isLast; price++) {
      const next = new Promise<boolean>((resolve) => {
        nextQuote = resolve;
      });
      yield { event: 'quote', data: { price } };
      isLast = await next;
    }
    if (breaksOff) throw new Error('broken off');
  }
  const answer = (breaksOff: boolean) =>
    endpoints({
      'POST /orders/:id': ({ values }) => ({ body: heard.push(...values) }),
      'GET /orders': () => ({ body: heard }),
      'GET /quotes': ({ signal }) => {
        signal.addEventListener('abort', () => ended.push('stream'));
        return eventStream(quote(breaksOff));
      },
    });
  return {
    scenarios: { normal: answer(false), breaking: answer(true) },
    async onSocket(socket, { path, query }) {
      await wait(10);
      if (query.token !== 'good') throw new RequestError(401, 'Who is there?');
      socket.send({ welcome: path });
      socket.onMessage((message) => {
        heard.push(message);
        if (message === 'bye') socket.close(4001, 'As you wish');
        else socket.send(message);
      });
      socket.onClose(() => ended.push('socket'));
    },
  } satisfies Backend;
}

beforeEach(async () => {
  [heard, ended] = [[], []];
  world = await startLocalWorld({ blocks: 'instant', backends: { shop: async () => createShop } });
  control = controlWorld(world.url);
});
afterEach(() => world.stop());

describe('a socket', () => {
  it('sends and receives JSON, text and bytes, is recorded, and closes with a code', async () => {
    const { socket, received } = await openSocket();
    for (const message of ['{"id":1}', 'ping', Buffer.from([1, 2]), 'bye']) socket.send(message);
    expect((await once(socket, 'close'))[0]).toBe(4001);
    expect(heard).toEqual([{ id: 1 }, 'ping', Buffer.from([1, 2]), 'bye']);
    expect(received).toEqual(['{"id":1}', 'ping', Buffer.from([1, 2])]);
    expect((await control.readRequests('shop')).slice(0, 2)).toMatchObject([
      { method: 'GET', path: '/v1', query: { token: 'good' } },
      { method: 'MESSAGE', path: '/v1', body: { id: 1 } },
    ]);
    await expect.poll(() => ended).toEqual(['socket']);
  });

  it.each([
    { path: '/shop/v1?token=bad', status: 401 },
    { path: '/prices', status: 404 },
    { path: '/nobody', status: 404 },
  ])('to $path is refused with $status', async ({ path, status }) => {
    await expect(openSocket(path)).rejects.toThrow(`response: ${status}`);
  });

  it.each([
    { scenario: 'down', refusal: /hang up|ECONNRESET/ },
    { scenario: 'failing', refusal: /503/ },
  ])('is cut and refused while the connection is $scenario', async ({ scenario, refusal }) => {
    const closed = once((await openSocket()).socket, 'close');
    await control.setScenario('shop', scenario);
    expect((await closed)[0]).toBe(1006);
    await expect(openSocket()).rejects.toThrow(refusal);
    await control.setScenario('shop', 'normal');
    await openSocket();
  });

  it.each([
    { scenario: 'silent', isHeard: false },
    { scenario: 'answer-lost', isHeard: true },
  ])('stays open without messages while the connection is $scenario', async ({ scenario, isHeard }) => {
    const { socket, received } = await openSocket();
    socket.on('pong', () => received.push('pong'));
    await control.setScenario('shop', scenario);
    socket.ping();
    socket.send('first');
    await expect.poll(() => control.readRequests('shop')).toHaveLength(2);
    await control.setScenario('shop', 'normal');
    socket.send('second');
    socket.ping();
    await expect.poll(() => received.toSorted()).toEqual(['pong', 'second']);
    expect(heard).toEqual(isHeard ? ['first', 'second'] : ['second']);
  });

  it('is delayed on a slow connection, in the right order', async () => {
    const { socket, received } = await openSocket();
    await control.setScenario('shop', 'slow', { only: 'first' });
    const start = performance.now();
    socket.send('first');
    socket.send('second');
    await expect.poll(() => received).toEqual(['first', 'second']);
    expect(performance.now() - start).toBeGreaterThan(2900);
  });
});

describe('a streamed answer', () => {
  it.each([
    { scenario: 'normal', end: 'whole' },
    { scenario: 'breaking', end: 'broken' },
  ])('arrives in pieces and ends $end', async ({ scenario, end }) => {
    await control.setScenario('shop', scenario);
    const read = await openStream();
    nextQuote(false);
    expect(await read()).toBe('event: quote\ndata: {"price":2}\n\n');
    nextQuote(true);
    expect(await read()).toBe(end);
  });

  it('loses its pieces while the connection is silent, and breaks when it is down', async () => {
    const read = await openStream();
    await control.setScenario('shop', 'silent');
    nextQuote(false);
    await control.setScenario('shop', 'normal');
    nextQuote(false);
    expect(await read()).toContain('{"price":3}');
    await control.setScenario('shop', 'down');
    expect(await read()).toBe('broken');
  });
});

it('drops the sockets and streams of one stand-in or of all, and accepts new ones', async () => {
  const [{ socket }, read] = await Promise.all([openSocket(), openStream()]);
  await control.run('world', 'dropSockets', { of: 'prices' });
  await wait(QUIET_MS);
  expect(ended).toEqual([]);

  const closed = once(socket, 'close');
  await control.run('world', 'dropSockets', {});
  expect([(await closed)[0], await read()]).toEqual([1006, 'broken']);
  await expect.poll(() => ended.toSorted()).toEqual(['socket', 'stream']);
  // This socket stays open until the server stops.
  await openSocket();
});

describe('a lost answer', () => {
  it('is only lost after the work is done, and only for the named requests', async () => {
    await control.setScenario('shop', 'answer-lost', { only: '/orders/' });
    await expect(fetch(`${world.url}/shop/orders/a%20b`, { method: 'POST' })).rejects.toThrow('fetch failed');
    expect(await (await fetch(`${world.url}/shop/orders`)).json()).toEqual(['a b']);
  });

  it('does not undo a payment on the chain', async () => {
    const [from] = testWallets.manyAccounts.addresses;
    const [to] = testWallets.new.addresses;
    const ask = (method: string, params: unknown[]) =>
      fetch(`${world.url}/chains/base-mainnet/v3/key`, {
        method: 'POST',
        body: JSON.stringify({ jsonrpc: '2.0', id: 1, method, params }),
      });
    await control.setChainScenario({ scenario: 'answer-lost', only: 'eth_sendTransaction' });
    expect((await ask('eth_chainId', [])).status).toBe(200);
    await expect(ask('eth_sendTransaction', [{ from, to, value: '0x7' }])).rejects.toThrow('fetch failed');
    const chain = connectToChain({ worldUrl: world.url, chainId: 8453 });
    await expect.poll(() => chain.getBalance({ address: to })).toBe(7n);
  });
});

/** Opens a socket and waits for the first message. */
async function openSocket(path = '/shop/v1?token=good') {
  const socket = new WebSocket(`${world.url}${path}`);
  expect(String((await once(socket, 'message'))[0])).toBe('{"welcome":"/v1"}');
  const received: unknown[] = [];
  socket.on('message', (bytes, isBinary) => received.push(isBinary ? bytes : String(bytes)));
  return { socket, received };
}

/** Opens a stream, waits for the first quote and returns a function that reads on. */
async function openStream() {
  const reader = (await fetch(`${world.url}/shop/quotes`)).body!.pipeThrough(new TextDecoderStream()).getReader();
  const read = () =>
    reader.read().then(
      ({ value }) => value ?? 'whole',
      () => 'broken',
    );
  expect(await read()).toBe('event: quote\ndata: {"price":1}\n\n');
  return read;
}
