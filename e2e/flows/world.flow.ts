/*
 * These tests check the local world itself rather than the app: its sockets, streams, lost
 * answers, page origins, notes and controls. openWorld adds a small shop back end and puts a bare
 * page at the app server's origin, and ways holds the world's own address and the path through the
 * app. The describe block runs its tests once for each of the two. One browser is shared, while
 * worlds, servers and pages are made for each test and closed with it.
 */
import {
  type Backend,
  connectToChain,
  controlWorld,
  startLocalWorld,
  testWallets,
  VORN_ROOT_WALLET,
} from 'local-world';
import { type Browser, chromium } from 'playwright-core';
import { parseEther } from 'viem';
import { afterAll, beforeAll, describe, expect, inject, it, onTestFinished } from 'vitest';
import { CHROMIUM_ARGS, ensureChromium } from '../../tools/lib/chromium';
import { serveApp } from '../../tools/lib/serve';

let browser: Browser;
beforeAll(async () => {
  browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
});
afterAll(() => browser.close());

/** Starts back ends with a shop, and opens a browser at the wallet's origin without the app. */
async function openWorld() {
  const orders: unknown[] = [];
  // The policy allows inline scripts, so the shop itself does not stop them. Where one fails to
  // run, something on the way has prevented it.
  const html = (body: string) => ({
    headers: { 'content-type': 'text/html', 'content-security-policy': "script-src 'unsafe-inline'" },
    body,
  });
  const createShop = (): Backend => ({
    scenarios: {
      normal({ path, body, signal }) {
        if (path === '/page') return html('<script>document.title = "ran"</script>');
        // push returns the new length, so the first order is answered with 1, and the array keeps
        // each body that arrived.
        if (path === '/orders') return { body: orders.push(body) };
        async function* quotes() {
          yield 'first quote';
          // Holds the stream open after its first piece until the request is aborted.
          await new Promise((resolve) => signal.addEventListener('abort', resolve));
        }
        return { headers: { 'content-type': 'text/event-stream' }, body: quotes() };
      },
    },
    onSocket: (socket) => socket.onMessage((message) => socket.send(`${message} back`)),
    // The page tries to read its parent's address. Across origins that throws, so the wallet is
    // still reported as hidden.
    pages: ({ site = 'front', path }) =>
      html(`<script>
        let wallet = 'hidden';
        try { wallet = parent.location.href } catch {}
        parent.postMessage('${site} ${path}, wallet ' + wallet, '*');
      </script>`),
    notes: () => ({ 'A code': '<b>4711</b>' }),
  });
  const world = await startLocalWorld({ backends: { shop: async () => createShop } });
  const app = await serveApp({ folder: inject('appFolder'), worldUrl: world.url });
  const page = await browser.newPage();
  onTestFinished(async () => {
    // The app server passes requests on to the world, so it stops before the world does.
    await page.close();
    await app.stop();
    await world.stop();
  });
  await page.goto(`${app.url}/metadata.json`);
  const ways = { directly: world.url, 'through the app': `${app.url}/world` };
  return { world, page, ways, orders, control: controlWorld(world.url) };
}

describe.each(['directly', 'through the app'] as const)('reached %s', (way) => {
  it('a socket and a stream stay open until they are dropped', async () => {
    const { page, ways, control } = await openWorld();
    // A handle keeps pointing at the array inside the page, so events added later are seen at the
    // next read. evaluate would return a copy made at once.
    const told = await page.evaluateHandle((url) => {
      const events: string[] = [];
      const socket = new WebSocket(`${url.replace('http', 'ws')}/shop/v1`);
      socket.onopen = () => socket.send('hello');
      socket.onmessage = ({ data }) => events.push(data);
      socket.onclose = ({ code }) => events.push(`socket ended with ${code}`);
      const write = (piece: string) => void events.push(piece);
      fetch(`${url}/shop/quotes`)
        .then(({ body }) => body?.pipeThrough(new TextDecoderStream()).pipeTo(new WritableStream({ write })))
        .catch(() => events.push('stream broken'));
      return events;
    }, ways[way]);
    // Socket and stream run side by side, so the order of their events is not fixed, and sorting
    // takes it out of the comparison.
    const read = async () => (await told.jsonValue()).sort();
    await expect.poll(read).toEqual(['first quote', 'hello back']);
    await control.run('world', 'dropSockets', {});
    // 1006 is what a browser reports when a connection ends without a close frame. The stream's
    // entry comes only from an error; a regular end would add nothing.
    await expect.poll(read).toEqual(['first quote', 'hello back', 'socket ended with 1006', 'stream broken']);
  });

  it('a lost answer is an error for the page, and the browser does not order again by itself', async () => {
    const { page, ways, control, orders } = await openWorld();
    const order = (body: string) =>
      page.evaluate(
        (sent) => fetch(sent.url, { method: 'POST', body: sent.body }).then((answer) => answer.text(), String),
        { url: `${ways[way]}/shop/orders`, body },
      );
    expect(await order('tea')).toBe('1');
    await control.setScenario('shop', 'answer-lost');
    expect(await order('cake')).toContain('Failed to fetch');
    // The cake did arrive although its answer was lost. A repeated request would put a second cake
    // in the list.
    expect(orders).toEqual(['tea', 'cake']);
  });

  it('pages have origins of their own and cannot see the wallet', async () => {
    const { page, ways } = await openWorld();
    const { port } = new URL(ways[way]);
    const show = (src: string) =>
      page.evaluate(
        (address) =>
          new Promise((resolve) => {
            // The listener is there before the frame, so the message cannot be missed. The browser
            // fills in origin, so the page cannot claim another one.
            addEventListener('message', ({ origin, data }) => resolve([origin, data]));
            document.body.append(Object.assign(document.createElement('iframe'), { src: address }));
          }),
        src,
      );
    const [front, hostile] = [`http://shop.localhost:${port}`, `http://hostile.shop.localhost:${port}`];
    expect(await show(`${front}/control`)).toEqual([front, 'front /control, wallet hidden']);
    expect(await show(hostile)).toEqual([hostile, 'hostile /, wallet hidden']);
  });
});

it("nothing that a stand-in answers runs with the wallet's origin", async () => {
  const { page, ways } = await openWorld();
  const titleAt = (url: string) => page.goto(`${url}/shop/page`).then(() => page.title());
  // Reached directly, the page has the world's own origin and its script may set the title.
  // Through the app it would share the wallet's origin, so the script must not run and the title
  // stays empty.
  expect([await titleAt(ways.directly), await titleAt(ways['through the app'])]).toEqual(['ran', '']);
});

it("the world's page shows the notes, pays an address, sets a price and switches a scenario", async () => {
  const { world, page } = await openWorld();
  const [address] = testWallets.new.addresses;
  await page.goto(world.url);
  // The last note must be found with its tags as text. Inserted as markup, only 4711 would be
  // visible.
  for (const note of [VORN_ROOT_WALLET, testWallets.funded.recoveryPhrase, '<b>4711</b>'])
    await page.getByText(note).waitFor();

  await page.locator('form', { hasText: 'Pay it' }).getByLabel('address').fill(address);
  await page.getByRole('button', { name: 'Pay it' }).click();
  await page.getByText('5 ETH and 1000 LUSD').waitFor();
  expect(await connectToChain({ worldUrl: world.url, chainId: 1 }).getBalance({ address })).toBe(parseEther('5'));

  const askPrice = () => fetch(`${world.url}/prices/v3/spot-prices?assetIds=eip155:1/slip44:60`);
  const setPrice = page.getByRole('button', { name: 'Set the price', exact: true });
  await page.locator('form').filter({ has: setPrice }).getByLabel('dollars').fill('1999');
  await setPrice.click();
  // The comma after the number keeps 19990 or 1999.5 from matching.
  await expect.poll(async () => (await askPrice()).text()).toContain('"price":1999,');
  await page.getByRole('combobox', { name: 'prices' }).selectOption('failing');
  await expect.poll(async () => (await askPrice()).status).toBe(503);
});
